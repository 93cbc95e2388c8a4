import { watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { kits, type TeamRecord } from '@/platform/im'
import type { Moves, Page } from '@/platform/pages'
import type { CommunityGroup } from '@/serve/order'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { openChat } from './openChat'

/** What the page of a group shows to whoever is not in it: as the chat service has it, or as lists do. */
export type JoinableGroup = Pick<TeamRecord, 'teamId' | 'name'> & Partial<Pick<TeamRecord, 'avatar' | 'intro' | 'memberNum' | 'owner'> & Pick<CommunityGroup, 'tid' | 'groupId' | 'player'>>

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

/** Opens a group's chat, or where to ask to join it. A list hands over its row. */
export const openTeam = createSingleFlight(async (page: Moves & Pick<Page, 'onTop'>, group: string | CommunityGroup) => {
  if (!isSignedIn()) return void page.open('/pages/login/index')
  const { $UIKitStore: store, $UIKitNIM: client } = kits
  const account = store?.userStore.myUserInfo?.account
  const isRow = typeof group === 'object'
  const team = isRow ? readRow(group) : account && (await store.teamStore.getTeamForceActive(group).catch(() => undefined))
  if (!team || (!isRow && !client)) return toast('跳转失败', { icon: 'error' })
  const { teamId } = team
  const members = account && client ? await client.team.getTeamMembers({ teamId, accounts: [account] }).catch(() => []) : []
  if (members.length === 0) void page.open('/pages/cardFriends/group-search/group-join', { item: team })
  else if (!(await openChat(page, `team-${teamId}`))) return
  // Another row that is tapped meanwhile would open when the user comes back.
  await untilCovered(page)
})
