import { watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { ChatError, chatCodes, type TeamRecord } from '@/platform/im'
import type { Moves, Page } from '@/platform/pages'
import type { CommunityGroup } from '@/serve/order'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { reachChats, readGroupRefusal } from './chatCall'
import { openChat } from './openChat'

/** The data that a group's page shows to non-members, from the chat service or from a list row. */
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

/** Loads a group from the chat service. Returns undefined after a failure, and shows a toast. */
export async function findTeam(teamId: string): Promise<TeamRecord | undefined> {
  const chats = await reachChats()
  return chats?.store.teamStore.getTeamForceActive(teamId).catch(tellRefusal)
}

/** Returns undefined when the group no longer exists, and shows a toast. Returns false when the membership can't be checked. */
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

/** Opens a group's chat for members, and the page to join it for others. `group`: an id, or the row of a list. */
export const openTeam = createSingleFlight(async (page: Moves & Pick<Page, 'onTop'>, group: string | CommunityGroup) => {
  if (!isSignedIn()) return void page.open('/pages/login/index')
  const team = typeof group === 'object' ? readRow(group) : await findTeam(group)
  if (!team) return
  const { teamId } = team
  const isIn = await isMemberOf(teamId)
  if (isIn === undefined) return
  if (!isIn) void page.open('/pages/cardFriends/group-search/group-join', { item: team })
  else if (!(await openChat(page, `team-${teamId}`))) return
  // Ignore taps on other rows until the new page is on top. Otherwise their page would open when the user returns.
  await untilCovered(page)
})
