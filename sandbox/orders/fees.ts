/*
 * Calculates what one side of an order has to pay, and describes it for the client. `billFor`
 * combines price, deductions and postage into a `Bill`; `describeBill` then splits its amount into
 * a wallet part and a remainder. Postage, red packets and vouchers apply only to official auction
 * orders. The wallet balance is only read here, so the caller has to book the payment.
 */
import { CouponType, DeliveryType, officialSeller, SellType, type FeeDetail, type OrderCoupon } from '@/serve/order'
import { broker } from '../accounts'
import { configuration } from '../configuration'
import { balanceOf } from '../money'
import { isExchange, type Order } from '.'
import { applyVouchers } from './vouchers'

const isOfficial = ({ sellerId, sellType }: Order) => sellerId === officialSeller && sellType === SellType.auction

/** Amount before shipping fee and deductions, in fen. */
function priceFor({ buyerId, buyerPay, sellerPay, buyerMargin = 0, sellerMargin = 0 }: Order, payer: number) {
  // Anyone but the buyer is charged the seller's side, so `payer` must be a party to the order.
  return payer === buyerId ? buyerPay + buyerMargin : sellerPay + sellerMargin
}

const byAir: DeliveryType[] = [DeliveryType.prepaidAir]
const prepaid: DeliveryType[] = [DeliveryType.prepaidLand, ...byAir]

function postageOf(order: Order, delivery: DeliveryType, total: number): number {
  // Reaching the minimum exactly already ships free. `total` can exceed this order's price when
  // several orders are paid together.
  if (!isOfficial(order) || !prepaid.includes(delivery) || total >= Number(configuration.min_no_ship_fee_order_amount)) return 0
  return Number(byAir.includes(delivery) ? configuration.air_ship_fee : configuration.ship_fee)
}

/** Red packets belong to the auction and are always deducted; vouchers are chosen by the user. */
const redPacketsOf = ({ data }: Order) =>
  (JSON.parse(data.buyerCoupons ?? '[]') as OrderCoupon[]).filter(({ couponType }) => couponType === CouponType.redPacket)

export interface Bill {
  delivery: DeliveryType
  shipFee: number
  coupons: OrderCoupon[]
  /** Amount to pay. All amounts are in fen. */
  amount: number
}

export function billFor(
  order: Order,
  payer: number,
  { delivery = order.diliveryType, couponIds = [] as readonly number[], total = order.buyerPay } = {},
): Bill {
  const shipFee = postageOf(order, delivery, total)
  const redPackets = isOfficial(order) ? redPacketsOf(order) : []
  const taken = (coupons: readonly OrderCoupon[]) => coupons.reduce((sum, { deductAmount = 0 }) => sum + deductAmount, 0)
  // Red packets come off first and cannot push the price below 0; vouchers apply to the rest, and
  // postage is added last. With a price of 6000, red packets of 1000, vouchers of 2000 and postage
  // of 1200, the amount is 5000 - 2000 + 1200 = 4200.
  const price = Math.max(0, priceFor(order, payer) - taken(redPackets))
  const vouchers = isOfficial(order) ? applyVouchers(payer, couponIds, price) : []
  return { delivery, shipFee, coupons: [...redPackets, ...vouchers], amount: price - taken(vouchers) + shipFee }
}

/** Amount taken from the wallet automatically: only for sending stored cards to their owner, and for all purchases of the broker. */
export const takenFromWallet = (payer: number, amount: number, { isTakeOut }: Pick<Order, 'isTakeOut'> = {}) =>
  isTakeOut || payer === broker ? Math.min(balanceOf(payer, 'wallet'), amount) : 0

/**
 * A seller sees a fee only in an exchange, otherwise 0. If 1000 of 4200 comes from the wallet,
 * `payAmount` is 3200.
 */
export function describeBill(order: Order, payer: number, { shipFee, coupons, amount }: Bill): FeeDetail {
  const own = payer === order.buyerId
  const balancePay = takenFromWallet(payer, amount, order)
  return {
    fee: isExchange(order) || own ? (own ? order.buyerFeeV2 : order.sellerFeeV2) : 0,
    buyerPay: order.buyerPay,
    shipFee,
    shipFeeDetail: isOfficial(order)
      ? [
          {
            shipFeeFen: shipFee,
            feeShipMinTotalCost: Number(configuration.min_no_ship_fee_order_amount),
            wareconfigName: order.warehouse?.warehouseName,
          },
        ]
      : [],
    coupon: coupons,
    balancePay,
    payAmount: amount - balancePay,
  }
}
