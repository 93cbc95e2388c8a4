/*
 * Turns ended auctions that have a winner into unpaid orders and cancels those left unpaid too
 * long. The map from auction to order number links the two sides: it finds the order of an auction
 * and stops a repeated call from creating a second one.
 */
import { CouponType, DeliveryType, officialSeller, OrderStatus, SaleStatus, SellType, type OrderCoupon } from '@/serve/order'
import { toFen } from '@/utils/money'
import { readTime } from '@/utils/time'
import { state, timeText } from '../answer'
import { auctions, isOutside, isRunning, winnerOf } from '../auctions'
import type { Auction } from '../auctions/seed'
import { briefOf, createCard } from '../cabinets'
import { configuration } from '../configuration'
import { changeBalance } from '../money'
import { describePerson } from '../people'
import { warehouseOf } from '../warehouses'
import { createOrder, orders, ordersOf, type Order } from '.'

// Won auctions become unpaid orders.

/** Order numbers by auction. */
const wins = state(() => new Map<number, string>())

export const orderOfWin = ({ auctionItemId }: Auction) => orders.get(wins.get(auctionItemId) ?? '')

export function isWinPaid(auction: Auction): boolean {
  // An auction without an order counts as unpaid. The comparison relies on every paid status being
  // numerically above unpaid, with cancelled as the exception.
  const status = orderOfWin(auction)?.status ?? OrderStatus.unpaid
  return status > OrderStatus.unpaid && status !== OrderStatus.cancelled
}

/**
 * Creates orders for ended auctions, and cancels unpaid ones after their deadline. No timer does this: call it before
 * reading auctions or orders.
 */
export function settleWins(ms: number) {
  for (const auction of auctions.values()) {
    const { auctionItemId, cabinetId, ownerId, picture, standing, isSelfSupport, end, redPackets } = auction
    const buyerId = winnerOf(auction)
    if (!buyerId || wins.has(auctionItemId) || isRunning(auction, ms) || isOutside(auction) || auction.orderStatus === SaleStatus.removed)
      continue
    // Self-supported auctions are sold by their owner from the owner's place; for all others the
    // official seller acts.
    const sellerId = isSelfSupport ? ownerId : officialSeller
    const place = warehouseOf(auction)
    const shop = { ...place, warehouseId: 3, warehouseName: describePerson(ownerId)?.nickName ?? '', defaultFlag: 0 }
    const buyerPay = toFen(standing.price)
    // At least one yuan remains to be paid.
    const redPacket: OrderCoupon = {
      couponId: auctionItemId,
      couponType: CouponType.redPacket,
      name: '红包抵扣',
      deductAmount: Math.min(redPackets.get(buyerId) ?? 0, buyerPay - 100),
    }
    // A 30 yuan win with a red packet of 5000 fen gets 2900 off. At one yuan or less nothing can
    // be deducted and the coupon is omitted. The creation date is the auction's end, so the
    // payment deadline doesn't depend on when this function is called.
    const order = createOrder({
      sellType: SellType.auction,
      subType: 0,
      buyerId,
      sellerId,
      buyerPay,
      data: Number(redPacket.deductAmount) > 0 ? { buyerCoupons: JSON.stringify([redPacket]) } : {},
      diliveryType: isSelfSupport ? DeliveryType.collectLand : DeliveryType.prepaidLand,
      warehouse: isSelfSupport ? shop : place,
      creationDate: timeText(end * 1000),
      sellerCabinetBrief: [briefOf(createCard(cabinetId, sellerId, picture, { rmbPrice: standing.price }))],
    })
    const { orderNo } = order
    // The owner receives the money when completeOrder runs this, not when the buyer pays.
    if (isSelfSupport) order.settle = () => changeBalance(ownerId, 'wallet', buyerPay, { type: 2, desc: '卖出卡片', orderNo })
    wins.set(auctionItemId, orderNo)
  }
  // In seconds, like the times it is compared with. Orders created just above are included, so a
  // win that ended too long ago is cancelled in the same call. An unreadable date counts as 0 and
  // is cancelled too.
  const oldest = ms / 1000 - Number(configuration.auction_72_hour_delay)
  for (const order of orders.values()) {
    if (isAuction(order) && order.status === OrderStatus.unpaid && (readTime(order.creationDate) ?? 0) < oldest)
      order.status = OrderStatus.cancelled
  }
}

export const isAuction = ({ sellType }: Order) => sellType === SellType.auction || sellType === SellType.combinedAuction

/** Counts the user's won auctions whose order has this status. */
export const countWins = (userId: number, status: OrderStatus) =>
  ordersOf(userId).filter((order) => order.buyerId === userId && isAuction(order) && order.status === status).length
