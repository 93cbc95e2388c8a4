import type { TeamMember, TeamRecord } from '@/platform/im'
import { asRecord, asText, readJson } from '@/platform/records'

export type GroupRole = TeamMember['type']

interface GroupRights {
  /** Edit the group's profile, who may join, and whether all may write. */
  edits: boolean
  invites: boolean
  dismisses: boolean
  leaves: boolean
  /** Roles of the members whom the user may make managers, or normal members again. */
  appoints: readonly GroupRole[]
  /** Roles of the members whom the user may mute and remove. */
  manages: readonly GroupRole[]
}

export const groupRights: Readonly<Record<GroupRole, GroupRights>> = {
  owner: { edits: true, invites: true, dismisses: true, leaves: false, appoints: ['manager', 'normal'], manages: ['manager', 'normal'] },
  manager: { edits: true, invites: true, dismisses: false, leaves: true, appoints: [], manages: ['normal'] },
  normal: { edits: false, invites: false, dismisses: false, leaves: true, appoints: [], manages: [] },
}

export const roleNames: Readonly<Record<GroupRole, string>> = { owner: '群主', manager: '群管理员', normal: '' }

type Owned = Pick<TeamRecord, 'owner'>

export function roleIn(team: Owned | undefined, members: readonly TeamMember[], me: string): GroupRole {
  if (me && team?.owner === me) return 'owner'
  return members.find(({ account }) => account === me)?.type ?? 'normal'
}

const ranks: Record<GroupRole, number> = { owner: 0, manager: 1, normal: 2 }

/** Sorts by role: owner, managers, others. Within a role, earlier members come first. */
export const orderMembers = (members: readonly TeamMember[]) =>
  [...members].sort((a, b) => ranks[a.type] - ranks[b.type] || a.joinTime - b.joinTime)

const isOwnerOrManager = (team: Owned | undefined, members: readonly TeamMember[], me: string) => roleIn(team, members, me) !== 'normal'

const asTeamExt = asRecord({ yxAllowAt: asText })
/** Who may mention all members: "all" or "manager". */
export const readMentionRight = ({ ext }: Pick<TeamRecord, 'ext'>) => readJson(ext, asTeamExt)?.yxAllowAt

export function mayMentionAll(team: Pick<TeamRecord, 'ext' | 'owner'> | undefined, members: readonly TeamMember[], me: string): boolean {
  return readMentionRight({ ext: team?.ext }) !== 'manager' || isOwnerOrManager(team, members, me)
}

/** Why the user can't write: 'all' if only owner and managers may, 'me' if the user is muted. */
export function findMuteReason(
  team: Pick<TeamRecord, 'mute' | 'owner'> | undefined,
  members: readonly TeamMember[],
  me: string,
): 'all' | 'me' | undefined {
  if (team?.mute && !isOwnerOrManager(team, members, me)) return 'all'
  return members.some(({ account, mute }) => account === me && mute) ? 'me' : undefined
}
