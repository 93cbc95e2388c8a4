import type { GroupRole, groupRights } from '@/components/group/members'
import { kits, type TeamMember } from '@/platform/im'
import { tellCall } from '@/services/outcome'

export interface MemberDeed {
  kind: 'appoint' | 'mute' | 'remove'
  text: string
}

type Rights = (typeof groupRights)[GroupRole]

/** What somebody with these rights may do with a member. */
export function deedsFor({ appoints, rules }: Pick<Rights, 'appoints' | 'rules'>, { type, mute }: Pick<TeamMember, 'type' | 'mute'>): MemberDeed[] {
  const deeds: (MemberDeed | false)[] = [
    appoints.includes(type) && { kind: 'appoint', text: type === 'manager' ? '移除管理' : '设为管理' },
    rules.includes(type) && { kind: 'mute', text: mute ? '取消禁言' : '禁言' },
    rules.includes(type) && { kind: 'remove', text: '请他离开' },
  ]
  return deeds.filter((deed) => deed !== false)
}

const duration = 3000

/** True when it counts. */
export function doWith({ teamId, account, type, mute }: TeamMember, { kind }: MemberDeed): Promise<boolean> {
  const team = kits.$UIKitNIM?.team
  const meant = { teamId, accounts: [account] }
  if (kind === 'mute') return tellCall(team?.muteTeamMember({ teamId, account, mute: !mute }), { done: '设置成功', failed: '设置失败', duration })
  if (kind === 'remove') return tellCall(kits.$UIKitStore?.teamMemberStore.removeTeamMemberActive(meant), { failed: '操作失败' })
  return type === 'manager'
    ? tellCall(team?.removeTeamManagers(meant), { done: '删除管理员成功', failed: '操作失败', duration })
    : tellCall(team?.addTeamManagers(meant), { done: '设置管理员成功', failed: '操作失败', duration })
}
