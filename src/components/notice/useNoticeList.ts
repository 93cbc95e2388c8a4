import { computed, reactive, shallowRef, watch } from 'vue'
import { asReply } from '@/components/chat/asReply'
import { usePagedList } from '@/components/list/usePagedList'
import { useEvent } from '@/platform/events'
import { kits, whenConnected, type IMMessage, type TeamNotice } from '@/platform/im'
import { usePage } from '@/platform/pages'
import type { Loaded } from '@/serve/operation'
import { refreshUnreadBadges } from '@/services/badges'
import { isOpenNotice, isSameNotice, useSessionStore } from '@/store/session'
import { ownKey } from '@/utils/account'
import { noticeNow } from './answerGroupNotice'
import { platformAccounts, type PlatformAccount } from './readNotice'

/** What a platform account has written, newest first; among the system's own notices also what groups ask. To see it is to read it. */
export function useNoticeList(account: PlatformAccount) {
  const { sessionId } = platformAccounts[account]
  const session = useSessionStore()
  const { onTop } = usePage()
  /** They stay, with what became of them, until the list is loaded anew. */
  const asked = shallowRef<TeamNotice[]>([])
  const open = () => (account === '10' ? Object.values(session.applyList[ownKey()] ?? {}).filter(isOpenNotice) : [])
  /** The last message of each page, from which the next one goes on. */
  const ends: (IMMessage | undefined)[] = []

  async function load(page: number, limit: number): Loaded<IMMessage[]> {
    const isConnected = await whenConnected()
    // Not when the list only looks again.
    if (page === 1 && list.state === 'first') asked.value = open()
    if (!isConnected) return undefined
    const before = ends[page - 1]
    const reply = await asReply(
      kits.$UIKitStore?.msgStore.getHistoryMsgActive({
        sessionId,
        endTime: before?.time ?? Date.now(),
        lastMsgId: before?.idServer,
        limit,
      }),
    )
    if (reply) ends[page] = reply.data?.at(-1) ?? before
    return reply
  }

  const list = usePagedList({ size: 20, load, keyOf: ({ idClient }) => idClient, ownBusiness: true })

  function read() {
    kits.$UIKitNIM?.session.resetMultiSessionUnreadCount({ ids: [sessionId] }).catch(() => undefined)
    session.markRead([sessionId])
    refreshUnreadBadges()
  }
  read()
  watch(
    () => kits.$UIKitNIM?.connectState.value === 'connected',
    (isConnected) => {
      if (!isConnected) return
      read()
      if (list.state === 'failed') void list.loadMore()
    },
  )
  // What comes meanwhile stands behind the others, so that these keep their place under the finger.
  watch(open, (now) => {
    const fresh = now.filter((notice) => !asked.value.some((one) => isSameNotice(one, notice)))
    if (fresh.length > 0) asked.value = [...asked.value, ...fresh]
  })
  useEvent('news', (message) => {
    if (message?.sessionId === sessionId && onTop.value) read()
  })

  return reactive({
    list,
    groupNotices: computed(() => asked.value.map(noticeNow)),
  })
}
