/*
 * Asks for confirmation, leaves or closes the group, and clears up its session once that has
 * succeeded; a refusal or a failure returns false and keeps the session.
 */
import { confirm } from '@/platform/dialogs'
import { refreshUnreadBadges } from '@/services/badges'
import { tellCall } from '@/services/chatCall'
import { useTeamSessionStore } from '@/store/teamSession'

/** Leaves the group after a confirmation. `dismisses`: closes the group for all members. Returns true on success. */
export async function leaveGroup(teamId: string, dismisses: boolean): Promise<boolean> {
  if (!(await confirm({ content: dismisses ? '是否确认解散该群组？' : '是否确认退出该群组？' }))) return false
  const isDone = await tellCall({
    name: dismisses ? '解散' : '退群',
    call: ({ store: { teamStore } }) => (dismisses ? teamStore.dismissTeamActive(teamId) : teamStore.leaveTeamActive(teamId)),
    // Both ways of leaving take the group off the user's own list, so one check serves for both.
    hasHappened: ({ store }) => !store.uiStore.teamList.some((team) => team.teamId === teamId),
    ...(dismisses
      ? { successText: '群解散成功', failureText: '群解散失败' }
      : { successText: '已成功退出此群', failureText: '退出此群失败', showsReason: true }),
  })
  if (!isDone) return false
  // Comes before the refresh, so that the badges are refreshed with the session already deleted.
  useTeamSessionStore().delSession({ id: `team-${teamId}` })
  refreshUnreadBadges()
  return true
}
