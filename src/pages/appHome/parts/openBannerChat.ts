import { kits } from '@/platform/im'
import { toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { openChat } from '@/services/openChat'
import { createSingleFlight } from '@/utils/timing'

export { openTeam } from '@/services/openTeam'

/** Opens the chat with one of these people, whoever it is. */
export const openChatWithOneOf = createSingleFlight(async (page: Moves, userIds: string[]) => {
  const userId = userIds[Math.floor(Math.random() * userIds.length)]?.trim()
  if (!userId) return toast('跳转失败', { icon: 'error' })
  const history = await kits.$UIKitStore?.msgStore.getHistoryMsgActive({ sessionId: `p2p-${userId}`, limit: 1, endTime: Date.now() }).catch(() => undefined)
  // The other side learns that somebody new is coming.
  if (history?.length === 0) void orderApi.talkWithCustomer({ userId: Number(userId) })
  await openChat(page, userId, { showTradeView: 0 })
})
