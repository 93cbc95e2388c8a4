import { watch } from 'vue'
import { kits, prepareChats } from '@/platform/im'
import * as kit from '@/platform/im/kit'
import { usePage } from '@/platform/pages'
import { currentUserId } from '@/utils/account'
import { chatOptions } from './chat'

/**
 * Selects the chat while its page is on top, so that its messages count as read. Creates the chat store if needed, so that the user
 * can write before the chat service is connected.
 */
export function useSelectedChat(chat: string) {
  const me = currentUserId()
  if (me) prepareChats(kit, { ...chatOptions(String(me)), token: '' })
  const page = usePage()
  const ui = () => kits.$UIKitStore?.uiStore
  const select = () => void ui()?.selectSession(chat)
  page.onShow(select)
  // The store is replaced when the account changes.
  watch(
    () => kits.$UIKitStore,
    () => page.onTop.value && select(),
  )
  // `openChat` selects the next chat before its page covers this one.
  page.onHide(() => void (ui()?.selectedSession === chat && ui()?.selectSession('')))
}
