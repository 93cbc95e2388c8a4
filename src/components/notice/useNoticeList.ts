import { computed, reactive, shallowRef, watch } from 'vue'
import { asReply } from '@/components/chat/asReply'
import { usePagedList } from '@/components/list/usePagedList'
import { useEvent } from '@/platform/events'
import { kits, whenConnected, type IMMessage, type TeamNotice } from '@/platform/im'
import { usePage } from '@/platform/pages'
import type { Loaded } from '@/serve/operation'
import { refreshUnreadBadges } from '@/services/badges'
import { isOpenNotice, isSameNotice, useSessionStore } from '@/store/session'
import { accountKey } from '@/utils/account'
import { currentNotice } from './answerGroupNotice'
import { platformAccounts, type PlatformAccount } from './readNotice'

/** Notices of a platform account, newest first; system messages include open group requests. Opening the list marks it as read. */
export function useNoticeList(account: PlatformAccount) {
  const { sessionId } = platformAccounts[account]
  const session = useSessionStore()
  const { onTop } = usePage()
  /** Group notices that were open when the list was loaded. They stay, with their answers, until the list is reloaded. */
  const shownNotices = shallowRef<TeamNotice[]>([])
  const openNotices = () => (account === '10' ? Object.values(session.applyList[accountKey()] ?? {}).filter(isOpenNotice) : [])
  /** The last message of each page, after which the next page starts. */
  const lastMessages: (IMMessage | undefined)[] = []

  async function load(page: number, limit: number): Loaded<IMMessage[]> {
    const isConnected = await whenConnected()
    // Background refreshes keep the answered notices.
    if (page === 1 && list.state === 'first') shownNotices.value = openNotices()
    if (!isConnected) return undefined
    const before = lastMessages[page - 1]
    const reply = await asReply(
      kits.$UIKitStore?.msgStore.getHistoryMsgActive({
        sessionId,
        endTime: before?.time ?? Date.now(),
        lastMsgId: before?.idServer,
        limit,
      }),
    )
    if (reply) lastMessages[page] = reply.data?.at(-1) ?? before
    return reply
  }

  const list = usePagedList({ size: 20, load, keyOf: ({ idClient }) => idClient, ownRecords: true })

  function markRead() {
    kits.$UIKitNIM?.session.resetMultiSessionUnreadCount({ ids: [sessionId] }).catch(() => undefined)
    session.markRead([sessionId])
    refreshUnreadBadges()
  }
  markRead()
  watch(
    () => kits.$UIKitNIM?.connectState.value === 'connected',
    (isConnected) => {
      if (!isConnected) return
      markRead()
      if (list.state === 'failed') void list.loadMore()
    },
  )
  // New requests are added at the end, so that the others don't move under the finger.
  watch(openNotices, (now) => {
    const fresh = now.filter((notice) => !shownNotices.value.some((one) => isSameNotice(one, notice)))
    if (fresh.length > 0) shownNotices.value = [...shownNotices.value, ...fresh]
  })
  useEvent('news', (message) => {
    if (message?.sessionId === sessionId && onTop.value) markRead()
  })

  return reactive({
    list,
    groupNotices: computed(() => shownNotices.value.map(currentNotice)),
  })
}
