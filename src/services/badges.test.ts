/*
 * Checks the numbers that reach the tab bar, which is replaced by a recorder of the last text set
 * at each index. The badge tests fill the session stores for user 5, run a refresh and read index
 * 1 for groups, 2 for messages or 3 for "我的". The last test looks at the stored seen counts
 * instead.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { auctionApi } from '@/serve/auction'
import { answer } from '@/test-answers'
import { refreshAuctionBadge, refreshUnreadBadges } from './badges'
import { useSessionStore } from '@/store/session'
import type { KeptSession } from '@/store/sessionOrder'
import { useTeamSessionStore } from '@/store/teamSession'

/**
 * `vi.mock` is moved above the imports, so what its factory refers to must be created there too.
 */
const badges = vi.hoisted(() => [] as (string | undefined)[])
vi.mock('@/platform/pages', () => ({ tabBar: { setBadge: (index: number, text?: string) => (badges[index] = text) } }))

const chat = (id: string, unread: number): KeptSession => ({
  id,
  scene: id.startsWith('team') ? 'team' : 'p2p',
  to: id.replace(/^\w+-/, ''),
  unread,
  updateTime: 1,
})

beforeEach(() => {
  setActivePinia(createPinia())
  badges.length = 0
  setStorage('token', 'token')
  setStorage('userId', 5)
})

// Chats are listed as alternating ids and unread counts. The first row adds 2 + 1 + 4 + 3 = 10
// without the 50 of p2p-7; 60 + 40 = 100 already shows as 99+.
test.each([
  ['every kind of chat but the hidden one', ['p2p-10', 2, 'p2p-12', 1, 'p2p-11', 4, 'p2p-8', 3, 'p2p-7', 50], '10'],
  ['99', ['p2p-8', 99], '99'],
  ['more than 99', ['p2p-8', 60, 'p2p-9', 40], '99+'],
  ['nothing unread', ['p2p-8', 0], undefined],
])('the message tab counts %s', (_, chats, badge) => {
  const sessions = Array.from({ length: chats.length / 2 }, (_unused, index) =>
    chat(String(chats[2 * index]), Number(chats[2 * index + 1])),
  )
  useSessionStore().setSession(sessions)
  // The second `false` counts stored chats although no chat client runs; the default would show
  // none.
  refreshUnreadBadges(false, false)
  expect(badges[2]).toBe(badge)
})

test('muted groups do not count', () => {
  const team = useTeamSessionStore()
  team.setSession([chat('team-1', 5), chat('team-2', 3)])
  team.updateBitSeeions([{ teamId: '1', bitConfigMask: 1 }])
  refreshUnreadBadges(false, false)
  expect(badges[1]).toBe('3')
})

test('the badge of "我的" adds new consignments and unpaid orders to the unread messages of customer service', async () => {
  const session = useSessionStore()
  // Seen 5 + 3 exceeds the loaded 6 + 1, so consignments add 0 instead of -1. One unpaid order and
  // two service messages make 3; the unreadable '?' leaves the two unchanged.
  session.localAuctionWithUser[5] = { endAuctionTotalCount: 5, onlineAuctionTotalCount: 3 }
  answer(auctionApi.getAuctionTotalCountList, { endAuctionTotalCount: 6, onlineAuctionTotalCount: 1, unPayTotalCount: 1 })
  await refreshAuctionBadge()
  session.updateQiUnread('2')
  session.updateQiUnread('?')
  expect(badges[3]).toBe('3')

  answer(auctionApi.getAuctionTotalCountList, {})
  await refreshAuctionBadge()
  expect(badges[3]).toBe('2')
})

test('consignments cannot be marked as seen before their number is loaded', () => {
  const session = useSessionStore()
  const seen = { endAuctionTotalCount: 5, onlineAuctionTotalCount: 3 }
  session.localAuctionWithUser[5] = seen
  session.setSessionUnread('auction', {})
  session.setLocalAuction('endAuctionTotalCount')
  expect(session.localAuctionWithUser[5]).toEqual(seen)
})
