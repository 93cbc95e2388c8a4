/*
 * Checks which entries the two lists contain, in which order, and with which links and badges.
 * Services are compared as one string of names, so a wrong order fails too.
 */
import { expect, test } from 'vitest'
import { listServices, listShortcuts } from './entries'

const services = (ribbonIds: string, enableCoupon = true) =>
  listServices({ ribbonIds, enableCoupon, isVerified: true, serviceUnread: 0 })
    .map(({ name }) => name)
    .join(' ')

// The configured order decides, and a repeated id repeats its entry: "4, 2, 4" gives three.
// Vouchers come last wherever 8 stands.
test.each([
  ['all', '人工客服 卡片修复 已认证 收货地址 设置 卡社认证 分享 抵用券'],
  ['1,2,3,4,6,5,8', '人工客服 已认证 收货地址 设置 卡社认证 分享 抵用券'],
  ['4, 2, 4', '设置 已认证 设置'],
  ['1, 8', '人工客服'],
  ['1,8', '人工客服 抵用券'],
])('the configuration "%s" selects the services', (ids, names) => expect(services(ids)).toBe(names))

test('disabled vouchers have no link', () => expect(services('1,8', false)).toBe('人工客服'))

// The entry remains as a mere state: only `opens` becomes undefined.
test('a verified user has no link to the identity verification', () => {
  const opens = (isVerified: boolean) => listServices({ ribbonIds: '2', enableCoupon: false, isVerified, serviceUnread: 0 })[0]?.opens
  expect([opens(false), opens(true)]).toEqual(['/pages/my/identityVerification/index', undefined])
})

// Three unpaid orders count for nothing without a bid, but two bids make 2 + 3 = 5. Missing counts
// act as 0.
test.each([
  [{ currentJoinAuction: 0, unPayTotalCount: 3 }, 0],
  [{ currentJoinAuction: 2, unPayTotalCount: 3 }, 5],
  [{}, 0],
])('for the counts %j, the badge of "我的竞价" shows %i', (counts, news) => {
  const shortcuts = listShortcuts({ counts, newConsignments: 0, showsQuotation: false })
  expect(shortcuts.find(({ name }) => name === '我的竞价')?.badgeCount).toBe(news)
  expect(shortcuts.map(({ name }) => name)).not.toContain('我的报价')
})
