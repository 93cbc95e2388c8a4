/*
 * Checks how an order looks to its two sides: where a parcel is shown, which cards, address and
 * facts stand beside it, and when payment closes. The cases start from one shipped exchange by
 * mail and override the fields that matter to them. Small helpers that take the viewer's id let a
 * test compare the buyer's and the seller's view of the same order.
 */
import { expect, test } from 'vitest'
import { DeliveryType, OrderStatus, SellType, type OrderInfo, type OrderJsonData, type OrderLogistics } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { sortParcels, type SortedParcels } from './orderParcels'
import { orderParties } from './orderParties'
import { paymentEnd } from './paymentEnd'

const [buyer, seller] = [1, 2]
const card = { cabinetId: 1, title: '', imgs: '', rmbPrice: 1 }
const addressOf = (userName: string) => ({ userName }) as ShippingAddress
const warehouse = addressOf('warehouse')

/**
 * `data` is merged with the two addresses before serialization, because the tested code reads it
 * from the `jsonData` string. The other fields are spread last and win, so a `jsonData` among them
 * would replace the addresses too. The seller gives two cards and the buyer one, so a card count
 * tells whose cards are shown.
 */
const order = ({ data, ...fields }: Partial<OrderInfo> & { data?: OrderJsonData } = {}): OrderInfo => ({
  orderId: 1,
  orderNo: '1',
  status: OrderStatus.shipped,
  sellType: SellType.exchange,
  diliveryType: DeliveryType.mail,
  buyerId: buyer,
  sellerId: seller,
  buyerPay: 100,
  sellerPay: 0,
  buyerCabinetBrief: [card],
  sellerCabinetBrief: [card, card],
  jsonData: JSON.stringify({
    buyerAddressJson: JSON.stringify(addressOf('buyer')),
    sellerAddressJson: JSON.stringify(addressOf('seller')),
    ...data,
  }),
  ...fields,
})

const parcel = (logisticsId: number, type: number, userId: number): OrderLogistics => ({
  logisticsId,
  type,
  userId,
  logisticsCompany: '',
  trackingNumber: `n${logisticsId}`,
  thirdState: 0,
})

test('each direction of an exchange shows its newest parcel', () => {
  const parcels = [parcel(5, 1, seller), parcel(3, 0, seller), parcel(4, 2, buyer), parcel(6, 3, buyer)]
  // `Object.values` yields `own` before `other`. For the buyer, parcel 5 is own by type 1 and
  // parcel 3 by a `userId` other than the viewer's, and 5 is newer. Parcels 4 (type 2) and 6 (the
  // buyer's `userId`) go to the other side, where 6 wins.
  const idsFor = (me: number) => Object.values(sortParcels(order(), parcels, me)).map(({ logisticsId }: OrderLogistics) => logisticsId)
  expect([idsFor(buyer), idsFor(seller)]).toEqual([
    [5, 6],
    [6, 5],
  ])
})

test("both sides of an exchange see each other's cards, address and time of payment", () => {
  // No parcels are passed, so the viewer's own address appears here just because the status is
  // `paid`.
  const paid = order({ status: OrderStatus.paid, data: { buyerPayTime: 'b', sellerPayTime: 's' } })
  const seen = (me: number) =>
    orderParties(paid, me, {}).map(({ address, cards, facts }) => [
      address?.userName,
      cards.length,
      facts.find(({ label }) => label === '付款时间')?.value,
    ])
  expect(seen(buyer)).toEqual([
    ['buyer', 2, 'b'],
    ['seller', 1, 's'],
  ])
  expect(seen(seller)).toEqual([
    ['seller', 1, 's'],
    ['buyer', 2, 'b'],
  ])
})

test('a sale in which the buyer also gives a card shows all cards and amounts to both sides', () => {
  // The default order keeps a card in `buyerCabinetBrief`, which gives this sale the labels of an
  // exchange. 100 fen become ￥1.00, and an amount of 0 still gets its row.
  const disguised = order({ sellType: SellType.sale })
  const seen = (me: number) =>
    orderParties(disguised, me, {}).map(({ cardsLabel, cards, facts }) => [cardsLabel, cards.length, facts.map(({ value }) => value)])
  expect(seen(buyer)).toEqual([
    ['我收到的卡', 2, ['￥1.00']],
    ['对方收到的卡', 1, ['￥0.00']],
  ])
  expect(seen(seller)).toEqual([
    ['我收到的卡', 1, ['￥0.00']],
    ['对方收到的卡', 2, ['￥1.00']],
  ])
})

test('pickup orders show no address', () => {
  const byHand = order({ status: OrderStatus.paid, diliveryType: DeliveryType.pickup })
  expect(orderParties(byHand, buyer, {}).map(({ address }) => address)).toEqual([undefined, undefined])
})

test.each([
  [undefined, 'warehouse', '运输中'],
  [1, 'warehouse', '运输中（中转仓已签收）'],
  [2, 'buyer', '运输中（中转仓已发货）'],
])('both sides of a sale see the parcel in the transfer warehouse: %s', (warehouseSellerStatus, receiver, state) => {
  // Without a card from the buyer this is a plain sale, so both viewers follow the buyer's parcel
  // through `warehouseSellerStatus`. `JSON.stringify` drops an undefined status, which then counts
  // as 0.
  const sale = order({
    sellType: SellType.sale,
    buyerCabinetBrief: [],
    diliveryType: DeliveryType.warehouse,
    data: { warehouseSellerStatus },
  })
  const parcels: SortedParcels = { own: parcel(1, 1, seller) }
  for (const me of [buyer, seller]) {
    // Matching an array also compares its length, so this proves that the block of the other side
    // is left out.
    expect(orderParties(sale, me, parcels, warehouse)).toMatchObject([{ key: 'own', address: { userName: receiver }, parcel: { state } }])
  }
})

test.each([
  [SellType.offer, []],
  [SellType.auction, []],
  [SellType.sale, [card]],
])('the parcel shows beside its cards, also for the seller (sell type %i)', (sellType, buyerCabinetBrief) => {
  const sold = order({ sellType, buyerCabinetBrief })
  const seen = (me: number) => orderParties(sold, me, sortParcels(sold, [parcel(1, 1, seller)], me)).find((party) => party.parcel)
  expect(seen(seller)).toMatchObject({ key: 'other', address: { userName: 'buyer' } })
  expect(seen(buyer)).toMatchObject({ key: 'own', address: { userName: 'buyer' } })
})

test('the seller of an offer order sees the buyer and the sold cards', () => {
  const offer = order({ sellType: SellType.offer, buyerCabinetBrief: [], status: OrderStatus.paid })
  // The facts are empty because a tracking number needs a status beyond `paid`, offers show no
  // amounts, and the time of payment belongs to mutual orders.
  expect(orderParties(offer, seller, {})).toMatchObject([{ key: 'other', address: { userName: 'buyer' }, facts: [] }])
  expect(orderParties({ ...offer, buyerId: 9 }, seller, {})).toMatchObject([{ who: { name: 'ebay接报价' } }])
})

test.each<[string, Partial<OrderInfo>, unknown, boolean]>([
  ['a sale', { nextProcessEndtime: '2999-01-01 00:00:00' }, '', true],
  ['an expired sale', { nextProcessEndtime: '2020-01-01 00:00:00' }, '', false],
  ['a won auction', { sellType: SellType.auction, creationDate: '2998-12-31 00:00:00' }, '86400', true],
  [
    'a won auction without a term',
    { sellType: SellType.auction, creationDate: '2998-12-31 00:00:00', nextProcessEndtime: '2999-01-01 00:00:00' },
    undefined,
    false,
  ],
  ['a paid order', { status: OrderStatus.paid, nextProcessEndtime: '2999-01-01 00:00:00' }, '', false],
])('the payment deadline of %s', (_, fields, delay, closes) => {
  const end = paymentEnd(order({ status: OrderStatus.unpaid, ...fields }), delay)
  // For the auction, 86400 seconds after 2998-12-31 00:00 give the same deadline as the other
  // cases. A date-time without a zone is local time, and the division turns milliseconds into the
  // seconds of `paymentEnd`.
  expect(end).toBe(closes ? new Date('2999-01-01T00:00:00').getTime() / 1000 : undefined)
})
