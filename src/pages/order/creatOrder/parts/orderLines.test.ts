/*
 * Compares the bill from orderLines with the expected labels and amounts, including their
 * sequence. Each row gives an order, its fees and a delivery code, and the payer is the buyer
 * throughout. Fees and payments are in fen but card prices in yuan, so a fee of 300 shows as ￥3.00
 * and a card of 1200 as ￥1,200.00.
 */
import { expect, test } from 'vitest'
import type { CabinetBrief, FeeDetail, OrderCoupon, OrderInfo } from '@/serve/order'
import { orderLines } from './orderLines'

const card = (rmbPrice: number | string): CabinetBrief => ({ cabinetId: 1, title: '', imgs: '', rmbPrice })
const redPacket = (name: string, deductAmount: number): OrderCoupon => ({ couponId: 1, couponType: 1, name, deductAmount })

/**
 * The prices 0.1 and 0.2 become 10 and 20 fen before they are added, which gives exactly ￥0.30.
 * The seller's card of 9 must not count in the buyer's total.
 */
const exchange: Partial<OrderInfo> = {
  sellType: 0,
  buyerPay: 12_000,
  buyerMargin: 5000,
  buyerCabinetBrief: [card('0.1'), card(0.2)],
  sellerCabinetBrief: [card(9)],
}
/**
 * Seller 7 leads to the branch for official auctions, where postage is an amount or absent. The
 * row that changes the seller to 8 tests the other branch.
 */
const won: Partial<OrderInfo> = { sellType: 4, sellerId: 7, buyerPay: 6000 }

test.each<[string, Partial<OrderInfo>, FeeDetail, number, string[]]>([
  ['a sale', { sellType: 2, sellerCabinetBrief: [card(1200)] }, {}, 0, ['卡片总价 ￥1,200.00']],
  [
    'an exchange',
    exchange,
    { fee: 300 },
    0,
    ['卡片总价 ￥0.30', '服务费 ￥3.00', '我方保证金 ￥50.00', '我方差额 ￥120.00', '对方保证金 ￥0.00', '对方差额 ￥0.00'],
  ],
  [
    'an offer',
    { sellType: 7, buyerPay: 10_000, sellerCabinetBrief: [card(1)] },
    { buyerPay: 10_000, fee: 200 },
    2,
    ['成交价格 ￥98.00', '服务费 ￥2.00', '订单金额 ￥100.00'],
  ],
  [
    'a jersey',
    { sellType: 7, subType: 2, buyerPay: 0 },
    { fee: 100, monthPrePayFee: 700 },
    0,
    ['成交价格 ￥0.00', '服务费(球衣服务费) ￥7.00', '订单金额 ￥0.00'],
  ],
  ['a won auction with postage', won, { shipFee: 1200, balancePay: 100 }, 3, ['邮费 ￥12.00', '余额抵扣 -￥1.00']],
  ['a won auction with shipping paid by the receiver', won, { shipFee: 1200 }, 7, []],
  ['an auction won from another seller', { ...won, sellerId: 8 }, {}, 5, ['邮费 顺丰到付']],
  [
    'red packets',
    won,
    { coupon: [redPacket('', 100), redPacket('红包抵扣', 5000), redPacket('x', 0)] },
    3,
    ['红包抵扣 -￥50.00', '金额抵扣 -￥1.00'],
  ],
])('orderLines for %s', (_, order, fees, delivery, lines) => {
  const shown = orderLines(order as OrderInfo, fees, { isBuyer: true, delivery: delivery as OrderInfo['diliveryType'] })
  expect(shown.map(({ label, amount }) => `${label} ${amount}`)).toEqual(lines)
})
