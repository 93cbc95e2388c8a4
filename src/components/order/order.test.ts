/*
 * Checks what buyer and seller see of an order: their buttons, progress texts, cards to ship and
 * amounts. Each test builds a plain order object with `order`, changes only the fields that
 * matter, and passes it to the helpers together with the id of the viewing user. Most expectations
 * come in pairs, buyer first and seller second, because the same order reads differently from each
 * side. No state is shared between tests, and nothing is requested or rendered.
 */
import { describe, expect, test } from 'vitest'
import { DeliveryType, ebayBuyer, OrderStatus, SellType, type OrderInfo, type OrderJsonData } from '@/serve/order'
import { detailAmounts, offerAmounts, rowAmounts } from './orderAmounts'
import { detailSteps, hasRowMenu, moreSteps, rowSteps } from './orderSteps'
import { orderProgress, rowStatusText } from './orderWords'
import { addressToCopy, canMergePayment, cardsToShip, readAddress } from './readOrder'

const buyer = 1
const seller = 2

/**
 * Defaults to an unpaid sale of 10,000 fen without fees. `data` is taken out and serialised, since
 * the order carries it as JSON text; `fields` are spread last, so a test can also pass raw
 * `jsonData` or set a default to undefined.
 */
const order = ({ data, ...fields }: Partial<OrderInfo> & { data?: OrderJsonData } = {}): OrderInfo => ({
  orderId: 1,
  orderNo: '1',
  status: OrderStatus.unpaid,
  sellType: SellType.sale,
  diliveryType: DeliveryType.mail,
  buyerId: buyer,
  sellerId: seller,
  buyerPay: 10_000,
  sellerPay: 0,
  buyerFeeV2: 0,
  sellerFeeV2: 0,
  operatorUserId: 0,
  jsonData: data ? JSON.stringify(data) : '',
  ...fields,
})

/**
 * Reads the same order as each user; the result is always [buyer, seller].
 */
const both = <Value>(read: (me: number) => Value) => [read(buyer), read(seller)]
const title = (of: OrderInfo) => both((me) => orderProgress(of, me).title)
const feet = (of: OrderInfo) => both((me) => detailSteps(of, me))
const rows = (of: OrderInfo) => both((me) => rowSteps(of, me))

// The last two columns are the buyer's and the seller's buttons. The cancelled case keeps
// `refundStatus: 1` to prove that a leftover request brings back no button to withdraw or accept
// it.
test.each([
  ['unpaid', { status: 1 }, ['pay'], ['remindPay']],
  ['paid', { status: 2 }, ['remindShip'], ['ship']],
  ['shipped', { status: 3 }, ['receive'], ['remindReceive']],
  ['received, not settled', { status: 41 }, ['receive'], []],
  ['received', { status: 4 }, ['rate'], ['rate']],
  ['rated by the buyer', { status: 4, data: { buyerVote: 5 } }, [], ['rate']],
  ['cancelled, with a request left over', { status: 5, data: { refundStatus: 1 } }, ['contact', 'cancelled'], ['contact', 'cancelled']],
] as const)(
  'buttons for buyer and seller of a sale that is %s',
  (_, { data, ...state }: { status: number; data?: OrderJsonData }, forBuyer, forSeller) => {
    const sale = order({ ...state, data } as Partial<OrderInfo>)
    // `more` is left out here, so this table doesn't pin down when it appears; the entries behind
    // it are tested through `moreSteps`.
    const withoutMore = feet(sale).map((steps) => steps.filter((step) => step !== 'more'))
    expect(withoutMore).toEqual([forBuyer, forSeller])
  },
)

describe('a request to cancel', () => {
  test('can be withdrawn by its sender and accepted by the other side', () => {
    // `isMyStatus` tells who sent the request, so it has to match the viewer: true when read as
    // the buyer, false when read as the seller.
    const asked = (isMyStatus: boolean) => order({ status: OrderStatus.paid, isMyStatus, data: { refundStatus: 1 } })
    expect([orderProgress(asked(true), buyer).title, orderProgress(asked(false), seller).title]).toEqual([
      '我方申请取消订单，等待对方同意',
      '对方申请取消订单，等待我方同意',
    ])
    expect([detailSteps(asked(true), buyer).at(-1), detailSteps(asked(false), seller).at(-1)]).toEqual(['withdrawCancel', 'agreeCancel'])
    // Without a request, a paid order also offers the buyer `cancel`; while one is pending, that
    // entry has to disappear.
    expect([moreSteps(asked(true), buyer), moreSteps(asked(false), seller)]).toEqual([['changeAddress'], []])
  })
})

test('each side ships its own cards', () => {
  const pile = (cabinetId: number) => [{ cabinetId, title: '', imgs: '', rmbPrice: 1 }]
  const piles = { sellerCabinetBrief: pile(7), buyerCabinetBrief: pile(8) }
  const packed = (fields: Partial<OrderInfo>) => both((me) => cardsToShip(order(fields), me).map(({ cabinetId }) => cabinetId))
  // Cards are packed by the side that gives them away: the buyer ships pile 8 and the seller pile
  // 7. In the sale below, the buyer has nothing to ship.
  expect(packed({ sellType: SellType.exchange, ...piles })).toEqual([[8], [7]])
  expect(packed({ sellerCabinetBrief: pile(7) })).toEqual([[], [7]])
})

test('an exchange names the side that has to act next', () => {
  const exchange = (fields: Partial<OrderInfo>) => order({ sellType: SellType.exchange, ...fields })
  expect(title(exchange({}))).toEqual(['等待双方付款', '等待双方付款'])
  // The buyer has paid, yet `active` stays 0: the exchange leaves the payment step only after both
  // sides have paid.
  expect(orderProgress(exchange({ isMyStatus: true, operatorUserId: buyer }), buyer)).toEqual({
    title: '等待对方付款',
    steps: ['等待对方付款', '待发货', '待收货', '待评价'],
    active: 0,
  })
  // The buyer has confirmed receipt, so the seller is next. The detail title says whose turn it
  // is, while the row text is shorter.
  const waiting = exchange({ status: OrderStatus.shipped, operatorUserId: buyer })
  expect([orderProgress(waiting, seller).title, detailSteps(waiting, seller), rowStatusText(waiting, 1, seller)]).toEqual([
    '等待我方收货',
    ['receive'],
    '等待收货',
  ])
  expect(rowStatusText({ ...waiting, isMyStatus: true }, 2, buyer)).toBe('等待对方收货')
  // Raw `jsonData` replaces the default text from `order`.
  expect(hasRowMenu(exchange({ status: OrderStatus.paid, jsonData: '{"buyerSendLogistic":1}' }))).toBe(false)
})

test('pickup orders use pickup codes, also for offers', () => {
  const byHand = { status: OrderStatus.paid, diliveryType: DeliveryType.pickup }
  expect(rows(order(byHand))).toEqual([
    ['contact', 'remindShip'],
    ['contact', 'handOver'],
  ])
  for (const sellType of [SellType.sale, SellType.offer]) {
    const steps = feet(order({ ...byHand, sellType }))
    // Checks only whether these steps are included, so other buttons may differ between sales and
    // offers. `ship` must be missing, as nothing is sent.
    expect([steps[0]?.includes('showCode'), steps[1]?.includes('enterCode'), steps[1]?.includes('ship')]).toEqual([true, true, false])
  }
  expect(moreSteps(order({ ...byHand, data: { groupTradeId: 7 } }), buyer)).toEqual([])
})

test("an auction order offers only its next step; an address change can't be requested twice", () => {
  const auction = (status: OrderStatus) => order({ sellType: SellType.auction, sellerId: 7, status })
  // Statuses 1 to 4 run from unpaid to done. The empty lists show that the buyer has no button
  // while waiting for shipping or after completion.
  expect([1, 2, 3, 4].map((status) => detailSteps(auction(status as OrderStatus), buyer))).toEqual([['pay'], [], ['receive'], []])
  expect(orderProgress(auction(OrderStatus.done), buyer)).toEqual({
    title: '交易完成',
    steps: ['已付款', '已发货', '已收货', '已完成'],
    active: 3,
  })
  expect(moreSteps(order({ status: OrderStatus.paid }), buyer)).toEqual(['cancel', 'changeAddress'])
  expect(moreSteps(order({ status: OrderStatus.paid, data: { changeAddressStatus: 1 } }), buyer)).toEqual(['cancel'])
})

test('auctions paid together can be cancelled and their shipping reminded of, but not in the list of auction orders', () => {
  const combined = order({ sellType: SellType.combinedAuction, sellerId: 7, status: OrderStatus.paid })
  // Called without options, this stands for lists other than the one of auction orders.
  const inList = (list = {}) => [rowSteps(combined, buyer, list), hasRowMenu(combined, list)]
  expect([inList(), inList({ ofAuctions: true })]).toEqual([
    [['contact', 'remindShip'], true],
    [['contact'], false],
  ])
  expect(detailSteps(combined, buyer)).toEqual(['remindShip'])
})

// The pending request is read here from the order's own `refundStats`, not from `refundStatus`
// inside `jsonData`.
test('an order with a pending cancellation has no shipping reminder in its row', () =>
  expect(rowSteps(order({ status: OrderStatus.paid, refundStats: 1 }), buyer)).toEqual(['contact']))

test("after entering the other side's pickup code, the user can still show their own", () => {
  // The buyer is the one who acted last; `isMyStatus` then decides whether `enterCode` is still
  // offered.
  const exchange = { sellType: SellType.exchange, status: OrderStatus.paid, diliveryType: DeliveryType.pickup, operatorUserId: buyer }
  expect([true, false].map((isMyStatus) => moreSteps(order({ ...exchange, isMyStatus }), buyer))).toEqual([
    ['showCode'],
    ['showCode', 'enterCode'],
  ])
})

// `active` is an index into the steps: 2 is the transfer warehouse, 3 is waiting for receipt.
test.each([
  [{}, 2],
  [{ warehouseSellerStatus: 1 }, 3],
])('progress through the transfer warehouse: %o', (data, active) => {
  const progress = orderProgress(order({ status: OrderStatus.shipped, diliveryType: DeliveryType.warehouse, data }), buyer)
  expect(progress).toMatchObject({ steps: ['已付款', '已发货', '中转仓', '待收货', '待评价'], active })
})

describe('amounts', () => {
  // 12,345 fen less 10% is 111.105 yuan, rounded down to 111.10. The second case would be exactly
  // 9.56; 9.55 pins the floating-point result that matches the backend. A rate of 0 takes the
  // ordinary path through both fees.
  test.each([
    [12_345, 0.1, '111.10'],
    [1000, 0.044, '9.55'],
    [1000, 0, '10.00'],
  ])('eBay sale: %i fen at fee rate %d pays %s', (buyerPay, ebayServiceFeeRate, receivable) => {
    const sold = order({ sellType: SellType.offer, buyerId: ebayBuyer, buyerPay, data: { ebayServiceFeeRate } })
    expect(rowAmounts(sold, seller).receivable).toBe(receivable)
  })

  test("the seller's income is less the fee, in rows and on detail pages", () => {
    const sold = order({ status: OrderStatus.paid, sellerFeeV2: 200 })
    // The same order is read as a sale and as an offer: 10,000 − 200 fen gives 98.00 yuan in both.
    const pages = [detailAmounts(sold, seller), offerAmounts({ ...sold, sellType: SellType.offer }, seller, { feeTiers: '' })]
    const received = pages.map((lines) => lines.find(({ kind }) => kind === 'income')?.amount)
    expect([rowAmounts(sold, seller).receivable, ...received]).toEqual(['98.00', '￥98.00', '￥98.00'])
  })

  test('an offer order pays the price less both fees; without both fees no amount shows', () => {
    // 10,000 − 100 − 200 fen gives 97.00. An explicit undefined overrides the default fee of 0,
    // which leaves the amount unknown instead of free of charge.
    const offer = (fees: Partial<OrderInfo>) => rowAmounts(order({ sellType: SellType.offer, buyerFeeV2: 100, ...fees }), seller).receivable
    expect([offer({ sellerFeeV2: 200 }), offer({ sellerFeeV2: undefined })]).toEqual(['97.00', ''])
  })

  test('coupons reduce the paid amount; unreadable ones are ignored, expired ones count only in rows', () => {
    // Coupons are JSON text inside `jsonData`, which is JSON text itself, hence the extra
    // `stringify`.
    const coupons = JSON.stringify([
      { name: '满减', deductAmount: 300, expireDate: '2020-01-01 00:00:00' },
      { name: '红包抵扣', couponType: 1, deductAmount: 500 },
    ])
    const withCoupons = order({ data: { buyerCoupons: coupons, buyerShipFee: 1200 } })
    // The row counts the expired coupon too: 10,000 + 1,200 − 300 − 500 = 10,400 fen.
    expect(rowAmounts(withCoupons, buyer)).toEqual({ receivable: '', paid: '104.00', redPacket: '5', price: '100.00' })
    // The detail page drops the expired coupon: 11,200 − 500 = 10,700 fen. The red packet has no
    // row line once paid, but keeps its line here.
    const paid = detailAmounts({ ...withCoupons, status: OrderStatus.paid }, buyer)
    expect(paid.map(({ label, amount }) => `${label} ${amount}`)).toEqual(['邮费 ￥12.00', '红包抵扣 -￥5.00', '实付 ￥107.00'])
    expect(rowAmounts(order({ data: { buyerCoupons: '{' } }), buyer).paid).toBe('100.00')
  })

  // Settles a sale of 1,000 yuan to eBay and returns the amounts by label. `liveRate` is the
  // fallback for an order without its own rate.
  const settle = (data: OrderJsonData, liveRate?: number) => {
    const sold = order({ status: OrderStatus.paid, sellType: SellType.offer, buyerId: ebayBuyer, buyerPay: 100_000, data })
    const lines = offerAmounts(sold, seller, { liveRate, feeTiers: '[{"0-50 USD": "18% + 3 元"}]' })
    return Object.fromEntries(lines.map(({ label, amount }) => [label, amount]))
  }

  test('an eBay sale uses its own exchange rate and fee, or else the fee tiers', () => {
    const data = { transactionPriceUSD: 40, usdRate: '"7.2"' }
    // The quotes around 7.2 must be stripped first. The fee is 40 × 18% + 3 ÷ 7.2 = 7.6167
    // dollars, and the payout 1000 − 7.6167 × 7.2 = 945.16 yuan. Using the rounded 7.62 would give
    // 945.14, so rounding belongs to display only.
    expect(settle(data)).toMatchObject({ '手续费(18% + 3 元)': '$7.62', 结算金额: '$32.38', 汇率: '7.2', 预估到账: '￥945.16' })
    // The order's own rate wins over the tiers: 40 × 10% = 4 dollars, and 1000 − 4 × 7.2 = 971.20
    // yuan.
    expect(settle({ ...data, ebayServiceFeeRate: 0.1 })).toMatchObject({ '手续费(10%)': '$4.00', 结算金额: '$36.00', 预估到账: '￥971.20' })
  })

  test('without an exchange rate, converted amounts show as "--"', () => {
    expect(settle({})).toMatchObject({ 成交价格: '--', 结算金额: '--', 汇率: '--', 预估到账: '--' })
    // With no dollar price stored, it is derived from the live rate: 1000 ÷ 8 = 125.
    expect(settle({}, 8)).toMatchObject({ 成交价格: '$125.00', 汇率: '8' })
  })
})

test("control characters in a receiver's name don't reverse the phone number beside it", () => {
  // U+202E makes the text after it display from right to left, so it has to be gone before name,
  // phone and address are joined.
  const address = readAddress(JSON.stringify({ userName: '\u202E林远', userPhone: '13800000001', detailAddress: '灵隐路 1 号' }))
  expect(addressToCopy(address ?? {})).toBe('林远13800000001灵隐路 1 号')
})

test('only ordinary auctions can be paid together, whether `subType` is a number or text', () => {
  // The cast lets text and undefined through, although the type only allows numbers. A missing
  // `subType` must not count as 0.
  const can = (subType: unknown) => canMergePayment({ sellType: SellType.auction, sellerId: 7, subType: subType as number })
  expect([0, '0', 2, '2', undefined].map(can)).toEqual([true, true, false, false, false])
})
