import { kits } from '@/platform/im'
import { toast } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { createSingleFlight } from '@/utils/timing'

const sayFailed = () => toast('跳转失败', { icon: 'error' })

/** Opens the chat with one of these people, whoever it is. */
export const openChatWithOneOf = createSingleFlight(async (userIds: string[]) => {
  const store = kits.$UIKitStore
  const userId = userIds[Math.floor(Math.random() * userIds.length)]?.trim()
  if (!store || !userId) return sayFailed()
  const sessionId = `p2p-${userId}`
  await store.uiStore.selectSession(sessionId)
  const history = await store.msgStore.getHistoryMsgActive({ sessionId, limit: 1, endTime: Date.now() }).catch(() => undefined)
  // The other side learns that somebody new is coming.
  if (history?.length === 0) void orderApi.talkWithCustomer({ userId: Number(userId) })
  await open('/pages/message/chat/index', { showTradeView: 0 })
})

/** Opens a group's chat, or where to ask to join it. */
export const openTeamChat = createSingleFlight(async (teamId: string) => {
  const { $UIKitStore: store, $UIKitNIM: client } = kits
  const account = store?.userStore.myUserInfo?.account
  const team = account && (await store.teamStore.getTeamForceActive(teamId).catch(() => undefined))
  if (!store || !client || !team) return sayFailed()
  const members = await client.team.getTeamMembers({ teamId, accounts: [account] }).catch(() => [])
  if (members.length === 0) return void (await open('/pages/cardFriends/group-search/group-join', { item: team }))
  await store.uiStore.selectSession(`team-${teamId}`)
  await open('/pages/message/chat/index')
})
