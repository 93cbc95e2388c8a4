import { toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { reachChats } from '@/services/chatCall'
import { openChat } from '@/services/openChat'
import { createSingleFlight } from '@/utils/timing'

export { openTeam } from '@/services/openTeam'

/** Opens the chat with one of these people, chosen at random. */
export const openChatWithOneOf = createSingleFlight(async (page: Moves, userIds: string[]) => {
  const userId = userIds[Math.floor(Math.random() * userIds.length)]?.trim()
  if (!userId) return toast('跳转失败', { icon: 'error' })
  const chats = await reachChats()
  if (!chats) return
  const history = await chats.store.msgStore
    .getHistoryMsgActive({ sessionId: `p2p-${userId}`, limit: 1, endTime: Date.now() })
    .catch(() => undefined)
  // A first contact is announced to the other person.
  if (history?.length === 0) void orderApi.talkWithCustomer({ userId: Number(userId) })
  await openChat(page, userId, { showTradeView: 0 })
})
