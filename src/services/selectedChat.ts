import { watch } from 'vue'
import { kits, standChats } from '@/platform/im'
import * as kit from '@/platform/im/kit'
import { usePage } from '@/platform/pages'
import { currentUserId } from '@/utils/account'
import { chatOptions } from './chat'

/**
 * For a chat's page: its messages count as read while it is on top, and no longer once another page covers it.
 * The chats stand as soon as their page does. What is written before the service can be reached waits for it.
 */
export function useSelectedChat(chat: string) {
  const me = currentUserId()
  if (me) standChats(kit, { ...chatOptions(String(me)), token: '' })
  const page = usePage()
  const ui = () => kits.$UIKitStore?.uiStore
  const select = () => void ui()?.selectSession(chat)
  page.onShow(select)
  // The chats of another sign-in.
  watch(
    () => kits.$UIKitStore,
    () => page.onTop.value && select(),
  )
  // The next chat has been selected already when its page goes over this one.
  page.onHide(() => void (ui()?.selectedSession === chat && ui()?.selectSession('')))
}
