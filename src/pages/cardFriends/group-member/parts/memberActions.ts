/*
 * Works out which actions a viewer may take on a group member, and carries out the one that was
 * chosen. The caller passes the chosen action to runAction together with the member's record. From
 * there on `kind` picks the call, and the record's type and mute decide its direction; the text is
 * just for display. Each call is paired with a check that asks the chat service for the member
 * again.
 */
import type { GroupRole, groupRights } from '@/components/group/members'
import type { TeamMember } from '@/platform/im'
import { tellCall, type ChatCall } from '@/services/chatCall'

export interface MemberAction {
  /**
   * 'appoint' and 'mute' cover both directions, so the same kind also withdraws the role or lifts
   * the mute.
   */
  kind: 'appoint' | 'mute' | 'remove'
  text: string
}

type Rights = (typeof groupRights)[GroupRole]

/** Actions that a user with these rights may take on a member. */
export function actionsFor(
  { appoints, manages }: Pick<Rights, 'appoints' | 'manages'>,
  { type, mute }: Pick<TeamMember, 'type' | 'mute'>,
): MemberAction[] {
  // A right that is missing leaves `false` in its place. An owner looking at a muted normal member
  // gets 设为管理, 取消禁言 and 请他离开; a manager looking at another manager gets three times false, thus an
  // empty list.
  const actions: (MemberAction | false)[] = [
    appoints.includes(type) && { kind: 'appoint', text: type === 'manager' ? '移除管理' : '设为管理' },
    manages.includes(type) && { kind: 'mute', text: mute ? '取消禁言' : '禁言' },
    manages.includes(type) && { kind: 'remove', text: '请他离开' },
  ]
  return actions.filter((action) => action !== false)
}

const duration = 3000

/** Returns true on success. */
export function runAction({ teamId, account, type, mute }: TeamMember, { kind }: MemberAction): Promise<boolean> {
  const target = { teamId, accounts: [account] }
  // Turns a test of the member into a hasHappened check. An empty answer passes undefined on: that
  // means success for a removal, but not for the other kinds, whose comparisons then fail.
  const checkMember =
    (isWanted: (now?: TeamMember) => boolean): ChatCall['hasHappened'] =>
    async ({ client }) =>
      isWanted((await client.team.getTeamMembers(target))[0])
  const words = { name: '操作', failureText: '操作失败', duration }
  if (kind === 'remove')
    return tellCall({
      ...words,
      call: ({ store }) => store.teamMemberStore.removeTeamMemberActive(target),
      hasHappened: checkMember((now) => !now),
    })
  if (kind === 'mute') {
    // The goal is the opposite of the mute in the given record: for a muted member it sends false,
    // and the check below waits for false too.
    const call: ChatCall['call'] = ({ client }) => client.team.muteTeamMember({ teamId, account, mute: !mute })
    return tellCall({
      ...words,
      call,
      hasHappened: checkMember((now) => now?.mute === !mute),
      successText: '设置成功',
      failureText: '设置失败',
    })
  }
  // Just 'appoint' is left here. A manager is turned back into a normal member, and anyone else
  // becomes a manager.
  return type === 'manager'
    ? tellCall({
        ...words,
        call: ({ client }) => client.team.removeTeamManagers(target),
        hasHappened: checkMember((now) => now?.type === 'normal'),
        successText: '删除管理员成功',
      })
    : tellCall({
        ...words,
        call: ({ client }) => client.team.addTeamManagers(target),
        hasHappened: checkMember((now) => now?.type === 'manager'),
        successText: '设置管理员成功',
      })
}
