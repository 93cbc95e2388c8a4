import { watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { ChatError, chatCodes, type TeamRecord } from '@/platform/im'
import type { Moves, Page } from '@/platform/pages'
import type { CommunityGroup } from '@/serve/order'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { reachChats, readGroupRefusal } from './chatCall'
import { openChat } from './openChat'

/** What the page of a group shows to whoever is not in it: as the chat service has it, or as lists do. */
export type JoinableGroup = Pick<TeamRecord, 'teamId' | 'name'> &
  Partial<Pick<TeamRecord, 'avatar' | 'intro' | 'memberNum' | 'owner'> & Pick<CommunityGroup, 'tid' | 'groupId' | 'player'>>

const readRow = ({ groupId, tid, name, avatar, intro, memberCnt, ownerId, player }: CommunityGroup): JoinableGroup => ({
  ...{ teamId: String(tid), tid, groupId, name, avatar, intro, player },
  memberNum: memberCnt,
  owner: ownerId === undefined ? undefined : String(ownerId),
})

const untilCovered = (page: Pick<Page, 'onTop'>) =>
  new Promise<void>((resolve) => {
    const stop = watch(page.onTop, (isOnTop) => {
      if (isOnTop) return
      stop()
      resolve()
    })
    if (!page.onTop.value) resolve()
  })

const tellRefusal = (reason: unknown) => void toast(readGroupRefusal(reason) ?? '跳转失败', { icon: 'error' })

/** A group as the chat service has it. Nothing when that can't be had, which the user has been told. */
export async function findTeam(teamId: string): Promise<TeamRecord | undefined> {
  const chats = await reachChats()
  return chats?.store.teamStore.getTeamForceActive(teamId).catch(tellRefusal)
}

/** Nothing when the group is gone, which the user has been told. Whoever can't be found to be a member is shown what it says of itself. */
async function isMemberOf(teamId: string): Promise<boolean | undefined> {
  const chats = await reachChats()
  if (!chats) return false
  const { options, team } = chats.client
  try {
    return (await team.getTeamMembers({ teamId, accounts: [options.account] })).length > 0
  } catch (reason) {
    if (!(reason instanceof ChatError) || reason.code !== chatCodes.notFound) return false
    tellRefusal(reason)
  }
}

/** Opens a group's chat, or where to ask to join it. A list hands over its row. */
export const openTeam = createSingleFlight(async (page: Moves & Pick<Page, 'onTop'>, group: string | CommunityGroup) => {
  if (!isSignedIn()) return void page.open('/pages/login/index')
  const team = typeof group === 'object' ? readRow(group) : await findTeam(group)
  if (!team) return
  const { teamId } = team
  const isIn = await isMemberOf(teamId)
  if (isIn === undefined) return
  if (!isIn) void page.open('/pages/cardFriends/group-search/group-join', { item: team })
  else if (!(await openChat(page, `team-${teamId}`))) return
  // Another row that is tapped meanwhile would open when the user comes back.
  await untilCovered(page)
})
