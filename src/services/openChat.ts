import { toast } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import type { Moves, Query } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

/**
 * Opens the chat with a user, or one that is named whole: "team-5000001". It is selected first, and named for a page
 * that comes back with a restarted app. False when nobody is signed in, which the user has been told.
 */
export const openChat = createSingleFlight(
  async (page: Moves, chat: number | string, query?: Query, by: 'open' | 'replace' = 'open'): Promise<boolean> => {
    if (!isSignedIn()) {
      toast('请先登录')
      void page.open('/pages/login/index')
      return false
    }
    const sessionId = /^(p2p|team)-/.test(String(chat)) ? String(chat) : `p2p-${chat}`
    // Right after a start the page selects it, when the chats stand.
    await kits.$UIKitStore?.uiStore.selectSession(sessionId)
    // Not awaited: it may wait for a page that is covered, and other pages open chats too.
    void page[by]('/pages/message/chat/index', { ...query, sessionId })
    return true
  },
)
