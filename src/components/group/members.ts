import type { TeamMember, TeamRecord } from '@/platform/im'
import { asRecord, asText, readJson } from '@/platform/records'

export type GroupRole = TeamMember['type']

interface GroupRights {
  /** What the group says of itself, who gets in, and whether all may write. */
  edits: boolean
  invites: boolean
  dismisses: boolean
  leaves: boolean
  /** Whom they make a manager, or no longer one. */
  appoints: readonly GroupRole[]
  /** Whom they mute, and ask to leave. */
  rules: readonly GroupRole[]
}

/** What each role may do in a group. */
export const groupRights: Readonly<Record<GroupRole, GroupRights>> = {
  owner: { edits: true, invites: true, dismisses: true, leaves: false, appoints: ['manager', 'normal'], rules: ['manager', 'normal'] },
  manager: { edits: true, invites: true, dismisses: false, leaves: true, appoints: [], rules: ['normal'] },
  normal: { edits: false, invites: false, dismisses: false, leaves: true, appoints: [], rules: [] },
}

export const roleNames: Readonly<Record<GroupRole, string>> = { owner: '群主', manager: '群管理员', normal: '' }

type Owned = Pick<TeamRecord, 'owner'>

export function roleIn(team: Owned | undefined, members: readonly TeamMember[], me: string): GroupRole {
  if (me && team?.owner === me) return 'owner'
  return members.find(({ account }) => account === me)?.type ?? 'normal'
}

const ranks: Record<GroupRole, number> = { owner: 0, manager: 1, normal: 2 }

/** Owner, managers, all others; whoever joined earlier comes first. */
export const orderMembers = (members: readonly TeamMember[]) =>
  [...members].sort((a, b) => ranks[a.type] - ranks[b.type] || a.joinTime - b.joinTime)

const leads = (team: Owned | undefined, members: readonly TeamMember[], me: string) => roleIn(team, members, me) !== 'normal'

const asTeamExt = asRecord({ yxAllowAt: asText })
/** Who may mention everybody in a group, as its members write it: "all" or "manager". */
export const readMentionRight = ({ ext }: Pick<TeamRecord, 'ext'>) => readJson(ext, asTeamExt)?.yxAllowAt

export function mayMentionAll(team: Pick<TeamRecord, 'ext' | 'owner'> | undefined, members: readonly TeamMember[], me: string): boolean {
  return readMentionRight({ ext: team?.ext }) !== 'manager' || leads(team, members, me)
}

/** Nobody may write but those who lead the group, or the user alone may not. */
export function silenceOf(
  team: Pick<TeamRecord, 'mute' | 'owner'> | undefined,
  members: readonly TeamMember[],
  me: string,
): 'all' | 'me' | undefined {
  if (team?.mute && !leads(team, members, me)) return 'all'
  return members.some(({ account, mute }) => account === me && mute) ? 'me' : undefined
}
