/*
 * Checks order and rights in one sample group of an owner, two managers and two normal members,
 * one of them muted. The role found for an account decides what it may do, so most cases differ
 * only in who asks.
 */
import { expect, test } from 'vitest'
import type { TeamMember } from '@/platform/im'
import { groupRights, mayMentionAll, orderMembers, roleIn, findMuteReason } from './members'

/**
 * The cast allows a member with just the fields that the tested functions read.
 */
const member = (account: string, type: TeamMember['type'], joinTime: number, mute = false) =>
  ({ account, type, joinTime, mute }) as TeamMember
const members = [
  member('e', 'normal', 1, true),
  member('c', 'manager', 200),
  member('d', 'normal', 0),
  member('b', 'manager', 100),
  member('a', 'owner', 900),
]

test('members are sorted by role, then by the time they joined', () => {
  // The owner leads despite joining last, at 900; "d" precedes "e" because 0 is before 1.
  expect(orderMembers(members).map(({ account }) => account)).toEqual(['a', 'b', 'c', 'd', 'e'])
})

test.each([
  ['{"yxAllowAt":"manager"}', ['a', 'b']],
  ['{"yxAllowAt":"all"}', ['a', 'b', 'd']],
  ['no json', ['a', 'b', 'd']],
  [undefined, ['a', 'b', 'd']],
])('in a group with %s, %j may mention all members', (ext, allowed) => {
  // Only the value "manager" restricts the right: a missing or unreadable setting leaves it to
  // everyone.
  expect(['a', 'b', 'd'].filter((me) => mayMentionAll({ ext, owner: 'a' }, members, me))).toEqual(allowed)
})

test('in a muted group only owner and managers may write, and single members can be muted', () => {
  const silent = (mute: boolean) => ['a', 'b', 'd', 'e'].map((me) => findMuteReason({ mute, owner: 'a' }, members, me))
  // "e" is muted personally too, but the mute of the whole group is reported first.
  expect(silent(true)).toEqual([undefined, undefined, 'all', 'all'])
  expect(silent(false)).toEqual([undefined, undefined, undefined, 'me'])
})

test.each([
  ['a', 'owner', ['c', 'b', 'd', 'e']],
  ['b', 'manager', ['d', 'e']],
  ['d', 'normal', []],
  ['', 'normal', []],
])('"%s" is %s, and may remove %j', (me, role, others) => {
  // An empty account matches neither owner nor member, and so gets the role without rights.
  const found = roleIn({ owner: 'a' }, members, me)
  expect(found).toBe(role)
  expect(
    members
      .filter(({ type }) => groupRights[found].manages.includes(type))
      .map(({ account }) => account)
      .sort(),
  ).toEqual([...others].sort())
})
