/*
 * Turns an order into at most two blocks for display, one for the cards that the viewer receives
 * and one for those of the other side. `orderParties` first settles which side the viewer is on,
 * then picks cards, payments, address and parcel for both blocks, and finally drops a block
 * without cards unless the order is mutual. The parcels must already be sorted for the same
 * viewer, since their `own` and `other` go straight into the blocks of that name. Nothing is
 * stored between calls.
 */
import { parcelText, warehouseLegText } from '@/components/order/orderWords'
import {
  receivedCards,
  isAuction,
  isMutual,
  isOffer,
  isOfficial,
  isPlainSale,
  isSoldToEbay,
  readOrderData,
  sideOf,
  type OrderSide,
} from '@/components/order/readOrder'
import { DeliveryType, OrderStatus, SellType, type CabinetBrief, type OrderInfo, type OrderLogistics } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { centsToYuan, formatThousands } from '@/utils/money'
import { readTrack, receivingAddress, warehouseLeg, type SortedParcels } from './orderParcels'

interface OrderFact {
  label: string
  value: string
  /** Shows a button that copies the value. */
  copied?: boolean
}

interface ShownParcel {
  parcel: OrderLogistics
  /** The parcel's state, and its state in the transfer warehouse. */
  state: string
  /**
   * Text of the newest tracking entry; undefined while there is no history.
   */
  latest?: string
}

/** The cards that one side of an order receives, with their parcel and address. */
export interface OrderParty {
  key: 'own' | 'other'
  label: string
  /** The person beside the label: the viewer, the other side, or a fixed name. */
  who: 'me' | 'other' | { name: string }
  parcel?: ShownParcel
  address?: ShippingAddress
  facts: OrderFact[]
  cardsLabel: string
  cards: CabinetBrief[]
}

/**
 * Returns a list so that a missing or empty value adds no row when spread into `facts`.
 */
const fact = (label: string, value: string | undefined, copied?: boolean): OrderFact[] => (value ? [{ label, value, copied }] : [])
/**
 * Only undefined hides the row: 0 fen is shown as ￥0.00.
 */
const money = (label: string, fen: number | undefined) =>
  fact(label, fen === undefined ? undefined : `￥${formatThousands(centsToYuan(fen))}`)

function showParcel(parcel: OrderLogistics | undefined, leg: number): ShownParcel | undefined {
  if (!parcel) return undefined
  const warehouseState = warehouseLegText(leg)
  // With `thirdState` 0 and leg 1 the state reads 运输中（中转仓已签收）; an empty warehouse text adds no
  // brackets.
  return {
    parcel,
    state: parcelText(parcel.thirdState) + (warehouseState && `（${warehouseState}）`),
    latest: readTrack(parcel)[0]?.context,
  }
}

/** The payments of one side. */
function paymentsOf(order: OrderInfo, side: OrderSide) {
  const { buyerPayTime, sellerPayTime } = readOrderData(order)
  return side === 'buyer'
    ? { margin: order.buyerMargin, pay: order.buyerPay, paidAt: buyerPayTime }
    : { margin: order.sellerMargin, pay: order.sellerPay, paidAt: sellerPayTime }
}

function ownHead(order: OrderInfo): Pick<OrderParty, 'label' | 'who'> {
  const { warehouse } = order
  // Comes before the auction check, so an order with a warehouse id shows the warehouse's name
  // even if it is an auction. Offers skip this.
  if (warehouse?.warehouseId && !isOffer(order)) return { label: '竞价经营点', who: { name: warehouse.warehouseName ?? '' } }
  return isAuction(order) && !isOfficial(order) ? { label: '卖家信息', who: 'other' } : { label: '我的信息', who: 'me' }
}

const saleLabels = { buyer: '您买到的卡', seller: '您卖出的卡' }

/** The viewer's side first. A side that receives nothing is left out. */
export function orderParties(order: OrderInfo, me: number, parcels: SortedParcels, warehouse?: ShippingAddress): OrderParty[] {
  const { status } = order
  // A viewer who is on neither side is treated as the seller.
  const side = sideOf(order, me) ?? 'seller'
  const otherSide = side === 'buyer' ? 'seller' : 'buyer'
  const cards = receivedCards(order, side)
  // Also true for a sale in which the buyer gives cards, so `isSwap` must be tested before
  // `isSale` when labels are chosen.
  const isSwap = isMutual(order)
  const isSale = order.sellType === SellType.sale
  // A sale has one parcel, shown to both sides.
  const ownReceiver = isPlainSale(order) ? 'buyer' : side
  const needsParcel = order.diliveryType !== DeliveryType.pickup
  // Status is compared by size here and below, so the numeric order of `OrderStatus` matters. An
  // exchange can have a parcel while still `paid`; its state is shown then, but its number is not.
  const isSent = needsParcel && status > OrderStatus.paid
  const isPaid = status >= OrderStatus.paid
  const addressOf = (receiver: OrderSide) => (needsParcel ? receivingAddress(order, receiver, warehouse) : undefined)
  const numberOf = (parcel: OrderLogistics | undefined) => (isSent ? fact('快递单号', parcel?.trackingNumber, true) : [])
  const [mine, theirs] = [paymentsOf(order, side), paymentsOf(order, otherSide)]
  // In a mutual order both viewers see when they paid. In any other sale just the buyer does, and
  // not after cancellation.
  const showsOwnTime = isPaid && (isSwap || (isSale && side === 'buyer' && status !== OrderStatus.cancelled))

  // The address waits for a parcel or the status `paid`, unlike that of the other block. In a
  // plain sale it is the buyer's, also when the seller is looking.
  const own: OrderParty = {
    key: 'own',
    ...ownHead(order),
    parcel: showParcel(parcels.own, warehouseLeg(order, ownReceiver)),
    address: parcels.own || status === OrderStatus.paid ? addressOf(ownReceiver) : undefined,
    facts: [
      ...(isSwap || isSale ? numberOf(parcels.own) : []),
      ...(isSwap ? [...money('我的保证金', mine.margin), ...money('我方差额', mine.pay)] : []),
      ...(showsOwnTime ? fact('付款时间', mine.paidAt) : []),
    ],
    cardsLabel: isSwap ? '我收到的卡' : isSale ? saleLabels[side] : '',
    cards: cards.own,
  }
  const other: OrderParty = {
    key: 'other',
    label: '对方信息',
    who: isSoldToEbay(order) ? { name: 'ebay接报价' } : 'other',
    parcel: showParcel(parcels.other, warehouseLeg(order, otherSide)),
    address: addressOf(otherSide),
    facts: [
      ...numberOf(parcels.other),
      ...(isOffer(order) ? [] : [...money('对方保证金', theirs.margin), ...money('对方差额', theirs.pay)]),
      ...(isSwap && isPaid ? fact('付款时间', theirs.paidAt) : []),
    ],
    cardsLabel: isOffer(order) ? '' : '对方收到的卡',
    cards: cards.other,
  }
  // A mutual order keeps both blocks even if one has no cards. Otherwise the seller of an offer,
  // for example, gets just the `other` block.
  return [own, other].filter((party) => isSwap || party.cards.length > 0)
}
