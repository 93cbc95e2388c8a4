import { confirm } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { refreshUnreadBadges } from '@/services/badges'
import { tellCall } from '@/services/outcome'
import { useTeamSessionStore } from '@/store/teamSession'

/** Asks first. `dismisses`: the group ends, for all of its members. True once the user is out of it. */
export async function leaveGroup(teamId: string, dismisses: boolean): Promise<boolean> {
  if (!(await confirm({ content: dismisses ? '是否确认解散该群组？' : '是否确认退出该群组？' }))) return false
  const teams = kits.$UIKitStore?.teamStore
  const isDone = dismisses
    ? await tellCall(teams?.dismissTeamActive(teamId), { done: '群解散成功', failed: '群解散失败' })
    : await tellCall(teams?.leaveTeamActive(teamId), { done: '已成功退出此群', failed: '退出此群失败', explained: true })
  if (!isDone) return false
  useTeamSessionStore().delSession({ id: `team-${teamId}` })
  refreshUnreadBadges()
  return true
}
