import { toast } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import type { Moves, Query } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

/**
 * Opens the chat with a user (by id) or any chat by its session id, such as "team-5000001". The session id is also in the page's
 * query, for a restart of the app. Returns false when nobody is signed in, and shows a toast.
 */
export const openChat = createSingleFlight(
  async (page: Moves, chat: number | string, query?: Query, by: 'open' | 'replace' = 'open'): Promise<boolean> => {
    if (!isSignedIn()) {
      toast('请先登录')
      void page.open('/pages/login/index')
      return false
    }
    const sessionId = /^(p2p|team)-/.test(String(chat)) ? String(chat) : `p2p-${chat}`
    // Right after a start there is no store yet. The chat's page then selects the chat itself.
    await kits.$UIKitStore?.uiStore.selectSession(sessionId)
    // Not awaited: it may wait until this page is on top again, and would block other calls of `openChat`.
    void page[by]('/pages/message/chat/index', { ...query, sessionId })
    return true
  },
)
