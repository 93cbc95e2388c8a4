/*
 * Lists the deeds that a viewer's rights allow on a group member, and performs one of them through
 * tellCall. deedsFor reads the rights and the member's state; doWith takes the same member and the
 * picked deed. Since a deed carries no direction, doWith derives it from the member's type and
 * mute, so the record should be the one that the texts were made from. Success is checked against
 * a fresh copy of the member.
 */
import type { GroupRole, groupRights } from '@/components/group/members'
import type { TeamMember } from '@/platform/im'
import { tellCall, type ChatCall } from '@/services/chatCall'

export interface MemberDeed {
  /**
   * Names the subject of the change, not its direction: 'mute' also stands for lifting a mute.
   */
  kind: 'appoint' | 'mute' | 'remove'
  text: string
}

type Rights = (typeof groupRights)[GroupRole]

/** Actions that a user with these rights may take on a member. */
export function deedsFor(
  { appoints, rules }: Pick<Rights, 'appoints' | 'rules'>,
  { type, mute }: Pick<TeamMember, 'type' | 'mute'>,
): MemberDeed[] {
  // The order here is the order on screen. For a normal member who is not muted, a viewer with
  // `rules` but not `appoints` over that type gets 禁言 and 请他离开.
  const deeds: (MemberDeed | false)[] = [
    appoints.includes(type) && { kind: 'appoint', text: type === 'manager' ? '移除管理' : '设为管理' },
    rules.includes(type) && { kind: 'mute', text: mute ? '取消禁言' : '禁言' },
    rules.includes(type) && { kind: 'remove', text: '请他离开' },
  ]
  return deeds.filter((deed) => deed !== false)
}

const duration = 3000

/** Returns true on success. */
export function doWith({ teamId, account, type, mute }: TeamMember, { kind }: MemberDeed): Promise<boolean> {
  // Holds one account, which is why the check reads just the first entry of the answer.
  const meant = { teamId, accounts: [account] }
  // Makes the check for each kind. When the member is gone, isWanted gets undefined, which fulfils
  // a removal and fails the comparisons of mute and type.
  const look =
    (isWanted: (now?: TeamMember) => boolean): ChatCall['hasHappened'] =>
    async ({ client }) =>
      isWanted((await client.team.getTeamMembers(meant))[0])
  const words = { name: '操作', failureText: '操作失败', duration }
  if (kind === 'remove')
    return tellCall({
      ...words,
      call: ({ store }) => store.teamMemberStore.removeTeamMemberActive(meant),
      hasHappened: look((now) => !now),
    })
  if (kind === 'mute') {
    // Flips the given state, and the check compares with the same `!mute`, so the call and its
    // check can't drift apart.
    const call: ChatCall['call'] = ({ client }) => client.team.muteTeamMember({ teamId, account, mute: !mute })
    return tellCall({ ...words, call, hasHappened: look((now) => now?.mute === !mute), successText: '设置成功', failureText: '设置失败' })
  }
  // Reached for 'appoint' alone; the current type tells whether to take the role away or to give
  // it.
  return type === 'manager'
    ? tellCall({
        ...words,
        call: ({ client }) => client.team.removeTeamManagers(meant),
        hasHappened: look((now) => now?.type === 'normal'),
        successText: '删除管理员成功',
      })
    : tellCall({
        ...words,
        call: ({ client }) => client.team.addTeamManagers(meant),
        hasHappened: look((now) => now?.type === 'manager'),
        successText: '设置管理员成功',
      })
}
