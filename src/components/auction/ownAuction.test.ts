/*
 * Tests which tag a consigned card gets from its order status, its bids and the time since its
 * auction ended. Each case overrides a default row that ended an hour ago, has bids and was read
 * just now. The time is passed in explicitly, so no clock is mocked.
 */
import { expect, test } from 'vitest'
import type { ListedAuction } from './listedAuction'
import { consignmentTag } from './ownAuction'

const now = 1_800_000_000
const hour = 3600
const row = (fields: Partial<ListedAuction>): ListedAuction => ({
  auctionItemId: 1,
  cabinetId: 2,
  title: '',
  imgs: '',
  price: 50,
  currBidIndex: 3,
  auctionEnd: now - hour,
  readAt: now * 1000,
  ...fields,
})

// Cases on both sides of a limit: exactly 120 hours is still "未付款", one second more is "超过未付款".
// Hours are truncated, so a minute short of 73 hours counts as 72, while 73 itself is past the
// limit. A row read before its end gets no tag.
test.each([
  [{ auctionEnd: now + 1 }, ''],
  [{ currBidIndex: 0 }, '流拍'],
  [{ currBidIndex: 0, readAt: (now - 2 * hour) * 1000 }, ''],
  [{ auctionEnd: now - 120 * hour }, '未付款'],
  [{ auctionEnd: now - 120 * hour - 1 }, '超过未付款'],
  [{ orderStatus: -10, auctionEnd: now - 73 * hour + 60 }, '72小时超时未付款'],
  [{ orderStatus: -10, auctionEnd: now - 73 * hour }, '超过72小时未付款'],
  [{ orderStatus: 5, currBidIndex: 0 }, '订单取消(流拍)'],
  [{ orderStatus: 5 }, '订单取消'],
  [{ orderStatus: -100 }, ''],
  [{ orderStatus: 1, isReAuction: 1 }, '待付款'],
])('a consigned card with %o is tagged "%s"', (fields, text) => {
  expect(consignmentTag(row(fields), {}, now * 1000)?.text ?? '').toBe(text)
})

test('lists of outside houses also tag upcoming and repeated auctions', () => {
  const options = { tagsRepeated: true, tagsUpcoming: true }
  // The second row also has an order status with a tag of its own, but `tagsRepeated` is checked
  // first.
  const texts = [
    { auctionStart: now + 5, auctionEnd: now + 9 },
    { isReAuction: 1, orderStatus: 4 },
  ].map((fields) => consignmentTag(row(fields), options, now * 1000)?.text)
  expect(texts).toEqual(['预刊登', '重新上拍'])
})
