import { watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { usePage, type Moves, type Query } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

/**
 * Opens the chat with a user, or one that is named whole: "team-5000001". It is selected first, and named for a page
 * that comes back with a restarted app. False when there is no way to it, which the user has been told.
 */
export const openChat = createSingleFlight(async (page: Moves, chat: number | string, query?: Query, by: 'open' | 'replace' = 'open'): Promise<boolean> => {
  if (!isSignedIn()) {
    toast('请先登录')
    void page.open('/pages/login/index')
    return false
  }
  const store = kits.$UIKitStore
  if (!store) {
    toast('聊天还没有连接上，请稍后再试')
    return false
  }
  const sessionId = /^(p2p|team)-/.test(String(chat)) ? String(chat) : `p2p-${chat}`
  await store.uiStore.selectSession(sessionId)
  // Not awaited: it may wait for a page that is covered, and other pages open chats too.
  void page[by]('/pages/message/chat/index', { ...query, sessionId })
  return true
})

/** For a chat's page: its messages count as read while it is on top, and no longer once another page covers it. */
export function useSelectedChat(chat: string) {
  const page = usePage()
  const ui = () => kits.$UIKitStore?.uiStore
  const select = () => void ui()?.selectSession(chat)
  page.onShow(select)
  // A restarted app shows the page before its chats run.
  watch(() => kits.$UIKitStore, () => page.onTop.value && select())
  // The next chat has been selected already when its page goes over this one.
  page.onHide(() => void (ui()?.selectedSession === chat && ui()?.selectSession('')))
}
