import { SellType, type OrderInfo } from '@/serve/order'
import { rowAmounts } from './orderAmounts'
import { payDeadline } from './orderState'
import type { OrderListSide } from './orderWords'
import { counterpartOf, isAuction, isOffer, isOfficial, isSoldToEbay } from './readOrder'

// Contents of a row in an order list. The list of auction orders names the seller, all others the other side.

export interface OrderList {
  side: OrderListSide
  ofAuctions?: boolean
  /** Hides "更多" in the rows. */
  withoutMenu?: boolean
}

interface RowOwner {
  name: string
  badge?: 'own' | 'merchant'
  /** A tap opens the seller's page. */
  hasHome?: boolean
}

function auctionOwner(order: OrderInfo): RowOwner {
  const { warehouse, nickName = '' } = order
  const isOwn = isOfficial(order)
  const isMerchants = isAuction(order) && !isOwn
  const name = warehouse?.warehouseName && (warehouse.defaultFlag === 1 ? 'Tessaro竞价' : warehouse.warehouseName)
  return { name: name || nickName, badge: isOwn ? 'own' : isMerchants ? 'merchant' : undefined, hasHome: isMerchants }
}

export function rowOwner(order: OrderInfo, me: number, { ofAuctions }: Pick<OrderList, 'ofAuctions'>): RowOwner {
  if (ofAuctions) return auctionOwner(order)
  if (order.sellType === SellType.auction) return { name: 'Tessaro竞价' }
  if (isOffer(order) && isSoldToEbay(order)) return { name: 'ebay接报价' }
  return { name: order.nickName || `Tessa-${counterpartOf(order, me)}` }
}

interface RowPrice {
  name: string
  /** In yuan. */
  amount: string
}

/**
 * `main` is the row's price, `other` a second amount beneath it, `before` the price without the red packet. `ownPrice`: the price of
 * one card, in an order with several.
 */
export function rowPrices(order: OrderInfo, me: number, { ofAuctions }: Pick<OrderList, 'ofAuctions'>, ownPrice?: number | string) {
  const { receivable, paid, redPacket, price } = rowAmounts(order, me)
  const isReduced = Boolean(ofAuctions && redPacket && ownPrice === undefined)
  const amounts: RowPrice[] = [
    { name: '应收', amount: receivable },
    { name: ofAuctions ? (isReduced ? '券后' : '') : '实付', amount: paid && String(ownPrice ?? paid) },
  ]
  const [main, other] = amounts.filter(({ amount }) => amount)
  return { main, other, paid, redPacket: main && redPacket, before: isReduced && paid ? price : '' }
}

/** The payment deadline that a row shows; see `payDeadline`. Auctions paid together show one only in the list of auction orders. */
export const rowDeadline = (order: OrderInfo, auctionTerm: unknown, { ofAuctions }: Pick<OrderList, 'ofAuctions'>) =>
  isOffer(order) || (ofAuctions ? isAuction(order) : order.sellType === SellType.auction) ? payDeadline(order, auctionTerm) : undefined
