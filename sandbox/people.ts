/*
 * Supplies what users can see of each other: who follows whom, profile details and the short
 * description in lists. Follows live in shared state as text pairs, while profiles are a fixed
 * table built from the account ids. describePerson combines an account with its profile and looks
 * up the shop on each call.
 */
import type { ListedPerson, UserProfile } from '@/serve/user'
import { accounts, broker, collector, memberIds, nickNameOf, otherBrokerIds, seller } from './accounts'
import { state } from './answer'
import { findShop } from './shops'
import { warehouses } from './warehouses'

// The public data of users.

/** Followed users as "userId followedId". */
export const follows = state(
  () =>
    new Set([
      `${collector} ${broker}`,
      `${collector} ${seller}`,
      `${broker} ${collector}`,
      ...memberIds.flatMap((id, i) => [`${id} ${seller}`, `${i % 2 ? collector : id} ${i % 2 ? id : collector}`]),
      ...otherBrokerIds.flatMap((id, i) => memberIds.slice(i % 8).map((fan) => `${fan} ${id}`)),
    ]),
)

/**
 * Turns "12 34" into [12, 34], where 12 follows 34. Pairs must keep exactly one space between two
 * numeric ids.
 */
export const pairsOf = (relation: Set<string>) => [...relation].map((pair) => pair.split(' ').map(Number) as [who: number, whom: number])
export const fansOf = (userId: number) =>
  pairsOf(follows)
    .filter(([, whom]) => whom === userId)
    .map(([who]) => who)

const regions = ['广东', '北京', '四川', '江苏', '湖北']

/** Profile data that accounts don't contain. */
const profiles: Record<number, UserProfile> = {
  [collector]: { credit: 96, ipRegion: '中国上海电信' },
  [seller]: { credit: 100, ipRegion: '中国厦门联通' },
  [broker]: { credit: 99, ipRegion: '中国杭州移动', agentLevel: 3, roleTag: 2, warehouse: warehouses[0] },
  ...Object.fromEntries(
    memberIds.map((userId, i) => [
      userId,
      { credit: 72 + ((i * 7) % 28), ipRegion: '中国广东电信', blueVflag: Number(i % 4 === 1), jerseyVflag: Number(i % 3 === 1) },
    ]),
  ),
  ...Object.fromEntries(
    otherBrokerIds.map((userId, i) => [
      userId,
      { credit: 88 + i, ipRegion: `中国${regions[i % 5]}联通`, agentLevel: 1 + (i % 5), roleTag: 2, warehouse: warehouses[0] },
    ]),
  ),
}

/**
 * Undefined for users without an entry. Members' credit cycles through 72, 79, 86 and 93, and that
 * of the other brokers rises from 88.
 */
export const profileOf = (userId: number) => profiles[userId]

export type Person = ListedPerson & { userId: number; credit: number }

/** The user data in list rows. Undefined for deleted accounts. */
export function describePerson(userId: number): Person | undefined {
  const account = accounts.get(userId)
  if (!account) return undefined
  // Accounts without a profile still get a person, with a credit of 90.
  const { agentLevel, blueVflag, credit = 90 } = profiles[userId] ?? {}
  return {
    userId,
    nickName: nickNameOf(account),
    avatarOss: account.avatar,
    agentLevel,
    shopVflag: findShop(userId) ? 1 : 0,
    blueVflag,
    credit,
  }
}
