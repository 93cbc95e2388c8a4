/*
 * Checks what a row in an order list shows: its owner, prices and payment deadline. The tests
 * override fields of one default order and pass it on with or without `ofAuctions`, which changes
 * names, labels and which auctions get a deadline. Nothing is mocked, so the results also depend
 * on the helpers that parse coupons and times.
 */
import { expect, test } from 'vitest'
import { DeliveryType, ebayBuyer, officialSeller, OrderStatus, SellType, type OrderInfo } from '@/serve/order'
import { rowDeadline, rowOwner, rowPrices } from './orderRow'

const buyer = 1
/**
 * By default the viewer has won a single auction of the platform and not paid yet. Amounts are in
 * fen: 10_000 shows as 100.00.
 */
const order = (fields: Partial<OrderInfo>): OrderInfo => ({
  orderId: 1,
  orderNo: '1',
  status: OrderStatus.unpaid,
  sellType: SellType.auction,
  diliveryType: DeliveryType.mail,
  buyerId: buyer,
  sellerId: officialSeller,
  buyerPay: 10_000,
  sellerPay: 0,
  buyerFeeV2: 0,
  sellerFeeV2: 0,
  ...fields,
})

// The third column is the name outside the list of auction orders, the last one the owner inside
// it. Only there does the warehouse count, and `defaultFlag` 1 replaces its name.
test.each([
  ['of the platform', {}, 'Tessaro竞价', { name: '', badge: 'own', hasHome: false }],
  ['in an own warehouse', { warehouse: { warehouseName: '杭州', defaultFlag: 1 } }, 'Tessaro竞价', { name: 'Tessaro竞价', badge: 'own' }],
  [
    'of a shop',
    { sellerId: 2, nickName: '晨光', warehouse: { warehouseName: '广州', defaultFlag: 0 } },
    'Tessaro竞价',
    { name: '广州', badge: 'merchant', hasHome: true },
  ],
  ['sold to eBay', { sellType: SellType.offer, buyerId: ebayBuyer, sellerId: 2 }, 'ebay接报价', { badge: undefined, hasHome: false }],
  ['by somebody without a name', { sellType: SellType.sale, sellerId: 2 }, 'Tessa-2', { name: '', badge: undefined }],
] as const)('the owner shown for an order %s', (_, fields, name, ofAuctions) => {
  expect(rowOwner(order(fields as Partial<OrderInfo>), buyer, {}).name).toBe(name)
  expect(rowOwner(order(fields as Partial<OrderInfo>), buyer, { ofAuctions: true })).toMatchObject(ofAuctions)
})

test("the red packet's deduction shows until the order is paid", () => {
  // `buyerCoupons` is a JSON text inside the JSON of `jsonData`, hence the double encoding.
  const coupons = JSON.stringify([{ couponType: 1, deductAmount: 500 }])
  const withPacket = (status: OrderStatus) => order({ status, jsonData: JSON.stringify({ buyerCoupons: coupons }) })
  expect(rowPrices(withPacket(1), buyer, { ofAuctions: true })).toMatchObject({
    main: { name: '券后', amount: '95.00' },
    redPacket: '5',
    before: '100.00',
  })
  // Payment removes the label and the old price, but the amount stays reduced: 10,000 - 500 fen =
  // 95.00.
  expect(rowPrices(withPacket(2), buyer, { ofAuctions: true })).toMatchObject({
    main: { name: '', amount: '95.00' },
    redPacket: '',
    before: '',
  })
  expect(rowPrices(withPacket(1), buyer, {})).toMatchObject({ main: { name: '实付' }, redPacket: '5', before: '' })
})

test('the payment deadline: auctions count from their end, offers name a time', () => {
  const time = '2026-01-02 03:04:05'
  // The time text is read as UTC+8, so 03:04:05 is 19:04:05 UTC on the day before.
  const seconds = Date.UTC(2026, 0, 1, 19, 4, 5) / 1000
  const won = { creationDate: time }
  const offer = (nextProcessEndtime?: string) => order({ sellType: SellType.offer, nextProcessEndtime })
  expect([
    rowDeadline(order(won), 3600, {}),
    rowDeadline(order(won), Number.NaN, {}),
    rowDeadline(order({ ...won, status: OrderStatus.paid }), 3600, {}),
    rowDeadline(order({ ...won, sellType: SellType.combinedAuction }), 3600, {}),
    rowDeadline(order({ ...won, sellType: SellType.combinedAuction }), 3600, { ofAuctions: true }),
    rowDeadline(offer(time), 3600, {}),
    rowDeadline(offer('soon'), 3600, {}),
    rowDeadline(offer(), 3600, {}),
  ]).toEqual([seconds + 3600, undefined, undefined, undefined, seconds + 3600, seconds, 0, undefined])
})
