// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import type { OrderInfo } from '@/serve/order'
import { collector } from '../accounts'
import { reset, shiftClock } from '../answer'
import '../areas/orders'
import '../areas/signIn'
import '../areas/wallet'
import { createTestBackend } from '../testBackend'
import { balanceOf } from '../money'

// Vitest hoists this call above the imports, so the app's modules get the replacement, which
// throws if anything tries to send a request.
vi.mock('@/serve/request', () => import('../noRequests'))

const ask = createTestBackend()
const buyer = '13800000001'
const shop = '13800000002'
const post = (path: string, fields: object, phone = buyer) => ask('POST', `/api/v2/order/${path}`, fields, phone)

// Tests change shared orders, balances and the clock. Two of them, for example, each need an
// unpaid exchange, and the first one pays it.
beforeEach(reset)

/**
 * Searches the buyer's list by fields, so tests do not depend on order numbers. Values are
 * compared with `===`, so only primitive fields can match. The first match wins.
 */
async function findOrder(fields: Partial<OrderInfo>): Promise<OrderInfo> {
  const { orders } = (await post('list', { pageNumber: 1, pageSize: 100 })).data as { orders: OrderInfo[] }
  const found = orders.find((order) => Object.entries(fields).every(([name, value]) => order[name as keyof OrderInfo] === value))
  if (!found) throw new Error(`no order with ${JSON.stringify(fields)}`)
  return found
}

const see = async (orderNo: string, phone = buyer): Promise<OrderInfo> => (await ask('GET', `/api/v2/order/${orderNo}`, {}, phone)).data
/**
 * `payUrl` is absolute, but the test backend takes only path and query.
 */
const payAt = (url: string) => ask('POST', new URL(url).pathname + new URL(url).search)

test('a sale runs from payment to both ratings, and each step is allowed only for the right side', async () => {
  const { orderNo, buyerPay } = await findOrder({ sellType: 2, status: 1 })
  expect((await post('logistic', { orderNo, trackingNumber: 'SF1' }, shop)).resultCode).toBe(500)
  const { payUrl } = (await post('pay', { orderNo, diliveryType: 0, addressId: 1, payChannel: 'ALIPAY' })).data
  // Requesting a payment URL does not pay yet; the order stays unpaid until the URL is called.
  expect((await see(orderNo)).status).toBe(1)
  await payAt(payUrl)
  // The repeated call stands for a payment reported twice. The following steps must still work as
  // after a single one.
  await payAt(payUrl)
  expect((await post('confirmReceipt', { orderNo })).resultCode).toBe(500)
  await post('logistic', { orderNo, logisticsCompany: '顺丰速运', trackingNumber: 'SF1' }, shop)
  expect((await ask('GET', `/api/v2/order/logistic/${orderNo}`)).data.list).toMatchObject([{ trackingNumber: 'SF1', type: 1 }])
  await post('confirmReceipt', { orderNo })
  for (const phone of [buyer, shop]) await post('vote', { orderNo, voteStar: 5, comment: '' }, phone)
  const done = await see(orderNo)
  expect([done.status, done.buyerPay, Object.keys(JSON.parse(done.jsonData ?? ''))]).toEqual([
    4,
    buyerPay,
    expect.arrayContaining(['buyerVote', 'sellerVote', 'buyerAddressJson']),
  ])
})

test('a paid order is cancelled and refunded only when the other side agrees', async () => {
  // `buyerId` is fixed because the refund is checked in the collector's wallet.
  const { orderNo, buyerPay } = await findOrder({ sellType: 2, status: 2, diliveryType: 0, refundStats: 0, buyerId: collector })
  const before = balanceOf(collector, 'wallet')
  await post('cancel', { orderNo })
  // During a refund, `isMyStatus` is true for the side that asked to cancel, since that side waits
  // for the other.
  expect([(await see(orderNo)).isMyStatus, (await see(orderNo, shop)).isMyStatus]).toEqual([true, false])
  // The side that asked cannot agree to its own request.
  expect((await post('cancelReply', { orderNo, replyType: 5 })).resultCode).toBe(500)
  await post('cancelReply', { orderNo, replyType: 5 }, shop)
  expect([(await see(orderNo)).status, balanceOf(collector, 'wallet') - before]).toEqual([5, buyerPay])
})

test('an exchange is paid only when both sides have paid', async () => {
  const { orderNo } = await findOrder({ sellType: 0, status: 1 })
  const pay = async (phone: string, addressId: number) =>
    payAt((await post('pay', { orderNo, diliveryType: 0, addressId, payChannel: 'ALIPAY' }, phone)).data.payUrl)
  await pay(buyer, 1)
  // After one payment the order stays unpaid, and `operatorUserId` names the side that has paid.
  // The second payment resets it to 0.
  expect(await see(orderNo)).toMatchObject({ status: 1, isMyStatus: true, operatorUserId: collector })
  await pay(shop, 2)
  expect(await see(orderNo)).toMatchObject({ status: 2, isMyStatus: false, operatorUserId: 0 })
})

test('cancelling a half-paid exchange refunds the side that has paid', async () => {
  const { orderNo } = await findOrder({ sellType: 0, status: 1 })
  const before = balanceOf(collector, 'wallet')
  await post('pay', { orderNo, diliveryType: 0, addressId: 1, payChannel: 'wallet' })
  // Payment from the wallet is booked at once, without a payment URL. The amount is 17,000 fen, or
  // 170 yuan.
  expect(balanceOf(collector, 'wallet')).toBe(before - 17_000)
  // The order still counts as unpaid, so the other side can cancel without a reply from the payer.
  await post('cancel', { orderNo }, shop)
  expect([(await see(orderNo)).status, balanceOf(collector, 'wallet')]).toEqual([5, before])
})

test('in an exchange, the list of sales shows the cards that the user gives away', async () => {
  const { orderNo, sellerCabinetBrief, buyerCabinetBrief } = await findOrder({ sellType: 0, status: 2, diliveryType: 0 })
  const listed = async (type: 1 | 2, phone: string) => {
    const { orders } = (await post('list', { pageNumber: 1, pageSize: 100, type }, phone)).data as { orders: OrderInfo[] }
    return orders.find((order) => order.orderNo === orderNo)?.cabinetBrief
  }
  // Type 1 lists sales and type 2 purchases. Each side gives away its own pile, so the two viewers
  // get opposite results for the same type.
  expect([await listed(1, buyer), await listed(2, buyer)]).toEqual([buyerCabinetBrief, sellerCabinetBrief])
  expect([await listed(1, shop), await listed(2, shop)]).toEqual([sellerCabinetBrief, buyerCabinetBrief])
})

test('won auctions are paid together, with vouchers and one shipping fee per warehouse', async () => {
  const { orders } = (await post('auction/list', { pageNumber: 1, pageSize: 30, status: [1] })).data as { orders: OrderInfo[] }
  // Both orders cost 6000 and share warehouse 1, so the total is 12,000 with a single shipping
  // fee.
  const [first, second] = orders.filter(
    ({ sellerId, buyerPay, warehouse }) => sellerId === 7 && buyerPay === 6000 && warehouse?.warehouseId === 1,
  )
  const fields = { orderNos: [first?.orderNo, second?.orderNo], payChannel: 'ALIPAY', couponUseInfo: { [first?.orderNo ?? '']: [1, 4, 5] } }
  // Only calculates: 12,000 less 6000 in vouchers plus 1200 for shipping is 7200.
  const { data } = await post('batchPayOrder', { ...fields, isOnlyCalc: 1, diliveryType: 3 })
  // The vouchers deduct 50 and 10 yuan; the third has expired.
  expect(data).toMatchObject({ buyerPay: 12_000, shipFee: 1200, payAmount: 7200 })
  const paid = await post('batchPayOrder', { ...fields, isOnlyCalc: 0, diliveryType: 3, addressId: 1 })
  await payAt(paid.data.payUrl)
  const now = await Promise.all([first, second].map((order) => see(order?.orderNo ?? '')))
  // The shared shipping fee is recorded on one order only, so that adding up the orders does not
  // count it twice.
  expect(now.map(({ status, jsonData }) => [status, JSON.parse(jsonData ?? '').buyerShipFee])).toEqual([
    [2, 0],
    [2, 1200],
  ])
  // Vouchers 1 and 4 are used up and 5 has expired, which leaves 2 and 3.
  expect(
    (await post('couponList', { type: 0, pageNumber: 1, pageSize: 9 })).data.map(({ couponId }: { couponId: number }) => couponId),
  ).toEqual([2, 3])
})

test('an unpaid order for a won auction is cancelled after three days', async () => {
  const { orderNo } = await findOrder({ sellType: 4, status: 1 })
  // 73 hours is one hour past the limit of three days.
  shiftClock(73 * 3_600_000)
  // The late attempt is rejected with its own result code, and the order then reads as cancelled.
  expect(await post('pay', { orderNo, payChannel: 'wallet' })).toMatchObject({ resultCode: 801 })
  expect((await see(orderNo)).status).toBe(5)
})
