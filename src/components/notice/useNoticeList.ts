import { computed, reactive, shallowRef } from 'vue'
import { asReply } from '@/components/chat/asReply'
import { usePagedList } from '@/components/list/usePagedList'
import { kits, type IMMessage, type TeamNotice } from '@/platform/im'
import type { Reply } from '@/serve/operation'
import { refreshUnreadBadges } from '@/services/badges'
import { useSessionStore } from '@/store/session'
import { ownKey } from '@/utils/account'
import { platformAccounts, type PlatformAccount } from './readNotice'

const isPending = ({ type, state }: TeamNotice) => state === 'none' && (type === 'applyTeam' || type === 'teamInvite')
const isSame = (one: TeamNotice, other: TeamNotice) => one.type === other.type && one.from === other.from && one.to === other.to

/** What a platform account has written, newest first; among the system's own notices also what groups ask. Opening it reads it. */
export function useNoticeList(account: PlatformAccount) {
  const { sessionId } = platformAccounts[account]
  const session = useSessionStore()
  const kept = () => Object.values(session.applyList[ownKey()] ?? {})
  /** Open when the list was loaded. They stay, with what became of them, until it is loaded anew. */
  const asked = shallowRef<TeamNotice[]>([])
  let oldest: IMMessage | undefined

  async function load(page: number, limit: number): Reply<IMMessage[]> {
    if (page === 1) {
      oldest = undefined
      asked.value = account === '10' ? kept().filter(isPending) : []
    }
    const reply = await asReply(kits.$UIKitStore?.msgStore.getHistoryMsgActive({ sessionId, endTime: oldest?.time ?? Date.now(), lastMsgId: oldest?.idServer, limit }))
    oldest = reply?.data?.at(-1) ?? oldest
    return reply
  }

  kits.$UIKitNIM?.session.resetMultiSessionUnreadCount({ ids: [sessionId] }).catch(() => undefined)
  session.markRead([sessionId])
  refreshUnreadBadges()

  return reactive({
    list: usePagedList({ size: 20, load, keyOf: ({ idClient }) => idClient }),
    groupNotices: computed(() => asked.value.map((notice) => kept().find((one) => isSame(one, notice)) ?? notice)),
  })
}
