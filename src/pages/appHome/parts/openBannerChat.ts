import { kits } from '@/platform/im'
import { toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { openChat } from '@/services/openChat'
import { createSingleFlight } from '@/utils/timing'

const sayFailed = () => toast('跳转失败', { icon: 'error' })

/** Opens the chat with one of these people, whoever it is. */
export const openChatWithOneOf = createSingleFlight(async (page: Moves, userIds: string[]) => {
  const userId = userIds[Math.floor(Math.random() * userIds.length)]?.trim()
  if (!userId) return sayFailed()
  const history = await kits.$UIKitStore?.msgStore.getHistoryMsgActive({ sessionId: `p2p-${userId}`, limit: 1, endTime: Date.now() }).catch(() => undefined)
  // The other side learns that somebody new is coming.
  if (history?.length === 0) void orderApi.talkWithCustomer({ userId: Number(userId) })
  await openChat(page, userId, { showTradeView: 0 })
})

/** Opens a group's chat, or where to ask to join it. */
export const openTeamChat = createSingleFlight(async (page: Moves, teamId: string) => {
  const { $UIKitStore: store, $UIKitNIM: client } = kits
  const account = store?.userStore.myUserInfo?.account
  const team = account && (await store.teamStore.getTeamForceActive(teamId).catch(() => undefined))
  if (!client || !team) return sayFailed()
  const members = await client.team.getTeamMembers({ teamId, accounts: [account] }).catch(() => [])
  if (members.length === 0) void page.open('/pages/cardFriends/group-search/group-join', { item: team })
  else await openChat(page, `team-${teamId}`)
})
