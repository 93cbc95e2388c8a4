import type { TeamMember, TeamRecord } from '@/platform/im'
import { readJson } from '@/utils/query'

const ranks: Record<TeamMember['type'], number> = { owner: 0, manager: 1, normal: 2 }

/** Owner, managers, all others; whoever joined earlier comes first. */
export const orderMembers = (members: readonly TeamMember[]) => [...members].sort((a, b) => ranks[a.type] - ranks[b.type] || a.joinTime - b.joinTime)

const leads = (members: readonly TeamMember[], me: string) => members.some(({ account, type }) => account === me && type !== 'normal')

export function mayMentionAll(team: Pick<TeamRecord, 'ext' | 'owner'> | undefined, members: readonly TeamMember[], me: string): boolean {
  return readJson<{ yxAllowAt?: string } | null>(team?.ext)?.yxAllowAt !== 'manager' || team?.owner === me || leads(members, me)
}

/** Nobody may write but those who lead the group, or the user alone may not. */
export function silenceOf(team: Pick<TeamRecord, 'mute' | 'owner'> | undefined, members: readonly TeamMember[], me: string): 'all' | 'me' | undefined {
  if (team?.mute && team.owner !== me && !leads(members, me)) return 'all'
  return members.some(({ account, mute }) => account === me && mute) ? 'me' : undefined
}
