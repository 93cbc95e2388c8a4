import { toast } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { openChat } from './openChat'

/** Opens a group's chat, or where to ask to join it. */
export const openTeam = createSingleFlight(async (page: Moves, teamId: string) => {
  if (!isSignedIn()) return void page.open('/pages/login/index')
  const { $UIKitStore: store, $UIKitNIM: client } = kits
  const account = store?.userStore.myUserInfo?.account
  const team = account && (await store.teamStore.getTeamForceActive(teamId).catch(() => undefined))
  if (!client || !team) return toast('跳转失败', { icon: 'error' })
  const members = await client.team.getTeamMembers({ teamId, accounts: [account] }).catch(() => [])
  if (members.length === 0) void page.open('/pages/cardFriends/group-search/group-join', { item: team })
  else await openChat(page, `team-${teamId}`)
})
