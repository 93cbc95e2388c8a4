import { Big } from 'big.js'
import { isAuction, isExchange, isJersey, isOffer, isOfficial, isSoldToEbay } from '@/components/order/readOrder'
import { deductionLines, inYuan, type PayLine } from '@/components/payment/payLines'
import { DeliveryType, SellType, type CabinetBrief, type FeeDetail, type OrderInfo } from '@/serve/order'

// What one order costs whoever pays it, line by line. Amounts in fen, as the backend has them.

const priceOf = (cards: readonly CabinetBrief[] | null | undefined) =>
  (cards ?? []).reduce((sum, { rmbPrice }) => sum.plus(new Big(Number(rmbPrice) || 0).times(100)), new Big(0))

export const ownPay = ({ buyerPay, sellerPay }: OrderInfo, isBuyer: boolean) => Number(isBuyer ? buyerPay : sellerPay) || 0
const ownMargin = ({ buyerMargin, sellerMargin }: OrderInfo, isBuyer: boolean) => Number(isBuyer ? buyerMargin : sellerMargin) || 0

/** What the wallet has to hold. */
export const amountDue = (order: OrderInfo, isBuyer: boolean) => ownMargin(order, isBuyer) + ownPay(order, isBuyer)

function cardTotal(order: OrderInfo, isBuyer: boolean): Big {
  if (isExchange(order)) return priceOf(isBuyer ? order.buyerCabinetBrief : order.sellerCabinetBrief)
  if (isOffer(order)) return new Big(order.sellerCabinetBrief?.length ? order.buyerPay : 0)
  return priceOf(isBuyer ? order.sellerCabinetBrief : [])
}

function dealPrice(order: OrderInfo, { buyerPay, fee = 0 }: FeeDetail): Big {
  if (isSoldToEbay(order)) return new Big(order.buyerPay)
  return buyerPay ? new Big(buyerPay).minus(fee) : new Big(0)
}

function serviceFee(order: OrderInfo, { fee = 0, needPrePayFee = 0, monthPrePayFee = 0 }: FeeDetail, isBuyer: boolean): PayLine[] {
  const prepaid = needPrePayFee > 0 ? needPrePayFee : monthPrePayFee
  if ((order.sellType === SellType.sale || isOffer(order)) && isBuyer && !fee) return []
  return [{ label: isJersey(order) && prepaid > 0 ? '服务费(球衣服务费)' : '服务费', text: inYuan(prepaid > 0 ? prepaid : fee) }]
}

const unshipped: readonly DeliveryType[] = [DeliveryType.storage, DeliveryType.collectLand, DeliveryType.collectAir]

function postage(order: OrderInfo, { shipFee = 0 }: FeeDetail, delivery: DeliveryType): PayLine[] {
  if (!isAuction(order)) return []
  if (!isOfficial(order)) return [{ label: '邮费', text: delivery === DeliveryType.collectLand ? '顺丰到付' : inYuan(shipFee) }]
  return shipFee > 0 && !unshipped.includes(delivery) ? [{ label: '邮费', text: inYuan(shipFee) }] : []
}

export function orderLines(order: OrderInfo, fees: FeeDetail, { isBuyer, delivery }: { isBuyer: boolean; delivery: DeliveryType }): PayLine[] {
  const total = inYuan(cardTotal(order, isBuyer))
  const trade: PayLine[] = isAuction(order)
    ? []
    : [isOffer(order) ? { label: '成交价格', text: inYuan(dealPrice(order, fees)) } : { label: '卡片总价', text: total }, ...serviceFee(order, fees, isBuyer)]
  const exchange: PayLine[] = isExchange(order)
    ? [
        { label: '我方保证金', text: inYuan(ownMargin(order, isBuyer)) },
        { label: '我方差额', text: inYuan(ownPay(order, isBuyer)) },
      ]
    : []
  return [...trade, ...exchange, ...postage(order, fees, delivery), ...(isOffer(order) ? [{ label: '订单金额', text: total }] : []), ...deductionLines(fees)]
}
