/*
 * Builds the rows of an order's bill, choosing them by the kind of order. orderLines joins the
 * blocks in display order: price and service fee, both sides' deposits and differences, postage,
 * the order amount of an offer, then deductions. A block that doesn't apply is an empty list, so
 * the blocks can be spread without further checks. Card totals and both sides' payments come from
 * the order itself, while service fee, postage and deductions need the separately loaded fees.
 */
import type { AmountLine } from '@/components/order/orderAmounts'
import { isAuction, isMutual, isOffer, isOfficial, isSoldToEbay } from '@/components/order/readOrder'
import { deductionLines, inYuan } from '@/components/payment/payLines'
import { DeliveryType, SellType, type CabinetBrief, type FeeDetail, type OrderInfo } from '@/serve/order'
import { isJersey } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'

// The lines of one order's bill, from the payer's side. Amounts from the backend are in fen. Without `fees`, lines that depend on
// them show no amount.

const priceOf = (cards: readonly CabinetBrief[] | null | undefined) =>
  (cards ?? []).reduce((sum, { rmbPrice }) => sum + toFen(Number(rmbPrice) || 0), 0)

/**
 * A missing or unreadable amount counts as 0. Callers pass the negated isBuyer to read the other
 * side's amount.
 */
export const ownPay = ({ buyerPay, sellerPay }: OrderInfo, isBuyer: boolean) => Number(isBuyer ? buyerPay : sellerPay) || 0
const ownMargin = ({ buyerMargin, sellerMargin }: OrderInfo, isBuyer: boolean) => Number(isBuyer ? buyerMargin : sellerMargin) || 0

/**
 * Returns fen. A mutual order counts the payer's own cards, an offer counts what the buyer pays,
 * or 0 without seller cards, and other orders count the seller's cards for the buyer only.
 */
function cardTotal(order: OrderInfo, isBuyer: boolean): number {
  if (isMutual(order)) return priceOf(isBuyer ? order.buyerCabinetBrief : order.sellerCabinetBrief)
  if (isOffer(order)) return order.sellerCabinetBrief?.length ? ownPay(order, true) : 0
  return priceOf(isBuyer ? order.sellerCabinetBrief : [])
}

/**
 * The buyerPay of the fees includes the service fee, which is taken out here: 10,000 - 200 = 9800
 * fen, shown as ￥98.00. If buyerPay is 0, the price is 0 rather than minus the fee.
 */
function dealPrice(order: OrderInfo, fees: FeeDetail | undefined): number | undefined {
  if (isSoldToEbay(order)) return ownPay(order, true)
  return fees && (fees.buyerPay ? fees.buyerPay - (fees.fee ?? 0) : 0)
}

/**
 * For the buyer in a sale or an offer, the row is left out while the fee is zero or unknown.
 * Otherwise a positive needPrePayFee comes before monthPrePayFee, and either replaces the normal
 * fee: a fee of 100 with a monthPrePayFee of 700 shows ￥7.00.
 */
function serviceFee(order: OrderInfo, fees: FeeDetail | undefined, isBuyer: boolean): AmountLine[] {
  if ((order.sellType === SellType.sale || isOffer(order)) && isBuyer && !fees?.fee) return []
  const { fee = 0, needPrePayFee = 0, monthPrePayFee = 0 } = fees ?? {}
  const prepaid = needPrePayFee > 0 ? needPrePayFee : monthPrePayFee
  return [
    { label: isJersey(order) && prepaid > 0 ? '服务费(球衣服务费)' : '服务费', amount: inYuan(fees && (prepaid > 0 ? prepaid : fee)) },
  ]
}

const withoutPostage: readonly DeliveryType[] = [DeliveryType.storage, DeliveryType.collectLand, DeliveryType.collectAir]

/**
 * Official auctions show postage only if it isn't zero and the delivery isn't in withoutPostage.
 * Other auctions keep the row in any case, with a text instead of an amount for collectLand.
 */
function postage(order: OrderInfo, fees: FeeDetail | undefined, delivery: DeliveryType): AmountLine[] {
  if (!isAuction(order)) return []
  const shipFee = fees && (fees.shipFee ?? 0)
  if (!isOfficial(order)) return [{ label: '邮费', amount: delivery === DeliveryType.collectLand ? '顺丰到付' : inYuan(shipFee) }]
  return shipFee && !withoutPostage.includes(delivery) ? [{ label: '邮费', amount: inYuan(shipFee) }] : []
}

export function orderLines(
  order: OrderInfo,
  fees: FeeDetail | undefined,
  { isBuyer, delivery }: { isBuyer: boolean; delivery: DeliveryType },
): AmountLine[] {
  const total = inYuan(cardTotal(order, isBuyer))
  const trade: AmountLine[] = isAuction(order)
    ? []
    : [
        isOffer(order) ? { label: '成交价格', amount: inYuan(dealPrice(order, fees)) } : { label: '卡片总价', amount: total },
        ...serviceFee(order, fees, isBuyer),
      ]
  const exchange: AmountLine[] = isMutual(order)
    ? [
        { label: '我方保证金', amount: inYuan(ownMargin(order, isBuyer)) },
        { label: '我方差额', amount: inYuan(ownPay(order, isBuyer)) },
        { label: '对方保证金', amount: inYuan(ownMargin(order, !isBuyer)) },
        { label: '对方差额', amount: inYuan(ownPay(order, !isBuyer)) },
      ]
    : []
  return [
    ...trade,
    ...exchange,
    ...postage(order, fees, delivery),
    ...(isOffer(order) ? [{ label: '订单金额', amount: total }] : []),
    ...(fees ? deductionLines(fees) : []),
  ]
}
