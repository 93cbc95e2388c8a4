import { shallowRef } from 'vue'
import { loadPlan, userIdOf } from '@/components/chat/trade/planRequests'
import { isProposal } from '@/components/chat/trade/tradePlan'
import type { Scene } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { showIconBadge } from '@/platform/phone'
import { isUnanswered } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { countUnread, refreshUnreadBadges } from '@/services/badges'
import { tellCall } from '@/services/chatCall'
import { openChat } from '@/services/openChat'
import { showTabBadge, useSessionStore } from '@/store/session'
import type { KeptSession } from '@/store/sessionOrder'
import { useTeamSessionStore } from '@/store/teamSession'
import { accountKey } from '@/utils/account'
import { globalData } from '@/utils/globalData'
import { createSingleFlight } from '@/utils/timing'
import { loadChatDetails } from './useChats'

const isUnread = ({ unread }: KeptSession) => Number(unread) > 0

/**
 * Withdraws the open trade plan with this person. Needed before their chat is deleted: a plan that ends later would bring the chat back.
 * Returns false when the backend doesn't respond.
 */
async function withdrawPlan(account: string): Promise<boolean> {
  const userId = userIdOf(account)
  const plan = await loadPlan(userId)
  if (!plan || !isProposal(plan)) return plan !== undefined
  return !isUnanswered(await orderApi.delNegociation({ userId }))
}

interface Options {
  scene?: Scene
  /** Also deletes the messages on the server, so that the chat starts empty if it comes back. */
  clearsHistory?: boolean
}

/** Actions of a chat list: open, pin, delete, mark all as read. */
export function useChatActions({ scene = 'p2p', clearsHistory = false }: Options = {}) {
  const page = usePage()
  const store = useSessionStore()
  const groups = useTeamSessionStore()
  const isOfGroups = scene === 'team'
  /** The chat that is being opened. It keeps its position and unread count until its page covers the list. */
  const opened = shallowRef<KeptSession>()

  page.onHide(() => {
    if (!opened.value) return
    ;(isOfGroups ? groups : store).markRead([opened.value.id])
    refreshUnreadBadges()
    void loadChatDetails([opened.value])
    opened.value = undefined
  })

  return {
    opened,
    async open(session: KeptSession) {
      if (opened.value) return
      opened.value = session
      if (isUnread(session)) globalData.$ISClickSESSION = true
      if (!(await openChat(page, session.id))) opened.value = undefined
    },
    stick: createSingleFlight(({ id, stickTopInfo }: KeptSession) =>
      stickTopInfo?.isStickOnTop
        ? tellCall({
            name: '取消置顶',
            call: ({ store: { sessionStore } }) => sessionStore.deleteStickTopSessionActive(id),
            failureText: '取消置顶失败',
          })
        : tellCall({
            name: '置顶',
            call: ({ store: { sessionStore } }) => sessionStore.addStickTopSessionActive(id),
            failureText: '置顶会话失败',
          }),
    ),
    remove: createSingleFlight(async (session: KeptSession) => {
      const { id, to } = session
      const isDone = await tellCall({
        name: '删除',
        async call({ store: chats, client }) {
          if (!(await withdrawPlan(to))) throw new Error('The backend is out of reach')
          if (clearsHistory) await client.msgLog.clearHistoryMsgsFromServer({ scene, to })
          await chats.sessionStore.deleteSessionActive(id)
        },
        // Without this check, a retry would also delete messages that arrived meanwhile.
        hasHappened: ({ store: chats }) => !chats.sessionStore.sessions.has(id),
        failureText: '删除会话失败',
      })
      if (!isDone) return
      store.delSessionCount(session)
      refreshUnreadBadges()
    }),
    /** Marks all chats as read, except those with the platform's accounts. */
    readAll: createSingleFlight(async () => {
      const sessions = isOfGroups
        ? groups.allSession[accountKey()]?.orderedTeamSessions
        : store.allSession[accountKey()]?.orderedP2PSessions
      const ids = (sessions ?? []).map(({ id }) => id)
      const isDone = await tellCall({
        name: '清除',
        call: ({ client }) => client.session.resetMultiSessionUnreadCount({ ids }),
        // Without this check, a retry would also mark messages that arrived meanwhile.
        hasHappened: ({ store: { sessionStore } }) => ids.every((id) => !sessionStore.sessions.get(id)?.unread),
        failureText: '清除失败，请重试',
      })
      if (!isDone) return false
      if (isOfGroups) {
        groups.markRead(ids)
        refreshUnreadBadges()
        return true
      }
      store.markRead(ids)
      store.setSessionUnread('p2p', 0)
      showTabBadge(2, countUnread(Object.values(store.sysMsgList)) + countUnread(Object.values(store.subPushMsgList)))
      showIconBadge(useTeamSessionStore().unReadCount.team)
      return true
    }),
  }
}
