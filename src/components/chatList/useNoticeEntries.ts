/*
 * Keeps the notice rows in step with the stores by passing the session maps and the current
 * account's open group requests to `noticeEntries`. While disconnected, rows with a count keep
 * their text and the others go blank.
 */
import { computed } from 'vue'
import { kits } from '@/platform/im'
import { isOpenNotice, useSessionStore } from '@/store/session'
import { accountKey } from '@/utils/account'
import { noticeEntries } from './noticeEntries'

export function useNoticeEntries() {
  const store = useSessionStore()
  return computed(() => {
    const known = Object.values(store.applyList[accountKey()] ?? {})
    const entries = noticeEntries(store, known.filter(isOpenNotice))
    // Until the chats are connected, it is unknown whether there are new messages.
    const isConnected = kits.$UIKitStore?.connectStore.connectState === 'connected'
    return isConnected ? entries : entries.map((entry) => (entry.count ? entry : { ...entry, line: '' }))
  })
}
