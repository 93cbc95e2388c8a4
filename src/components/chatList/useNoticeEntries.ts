import { computed } from 'vue'
import { useSessionStore } from '@/store/session'
import { ownKey } from '@/utils/account'
import { noticeEntries } from './noticeEntries'

export function useNoticeEntries() {
  const store = useSessionStore()
  return computed(() => {
    const known = Object.values(store.applyList[ownKey()] ?? {})
    return noticeEntries(store, known.filter(({ type, state }) => state === 'none' && (type === 'applyTeam' || type === 'teamInvite')))
  })
}
