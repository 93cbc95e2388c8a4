import { worthOf } from '@/components/card/cardRules'
import { titleText } from '@/look/titleText'
import { plainName } from '@/platform/im'
import {
  DeliveryType,
  ebayBuyer,
  officialSeller,
  SellType,
  type CabinetBrief,
  type OrderCoupon,
  type OrderInfo,
  type OrderJsonData,
} from '@/serve/order'
import { asShippingAddress } from '@/serve/records/address'
import type { ShippingAddress } from '@/serve/user'
import { formatThousands } from '@/utils/money'
import { asTrusted, asListOf, readJson } from '@/platform/records'

// Reads the JSON texts inside an order. Unreadable texts count as missing.

export const readOrderData = ({ jsonData }: Pick<OrderInfo, 'jsonData'>): OrderJsonData =>
  readJson(jsonData, asTrusted<OrderJsonData>) ?? {}

/** Removes control characters from the name, which could reverse the phone number beside it. */
export function readAddress(text: string | undefined): ShippingAddress | undefined {
  const address = readJson(text, asShippingAddress)
  return address && { ...address, userName: plainName(address.userName) }
}

export function readCoupons(text: string | undefined): OrderCoupon[] {
  return readJson(text, asListOf(asTrusted<OrderCoupon>)) ?? []
}

export type OrderSide = 'buyer' | 'seller'

type Parties = Pick<OrderInfo, 'buyerId' | 'sellerId'>

/** Returns undefined for anybody else. */
export function sideOf({ buyerId, sellerId }: Parties, me: number): OrderSide | undefined {
  if (me !== 0 && Number(buyerId) === me) return 'buyer'
  return me !== 0 && Number(sellerId) === me ? 'seller' : undefined
}

/** The user id of the other side. */
export const counterpartOf = (order: Parties, me: number) => (sideOf(order, me) === 'buyer' ? order.sellerId : order.buyerId)

type Kind = Pick<OrderInfo, 'sellType'>

export const isExchange = ({ sellType }: Kind) => sellType === SellType.exchange
export const isOffer = ({ sellType }: Kind) => sellType === SellType.offer

type Terms = Kind & Pick<OrderInfo, 'buyerCabinetBrief' | 'sellerPay' | 'buyerMargin' | 'sellerMargin'>

/**
 * Whether both sides give something. Don't trust `sellType` alone: the proposer of a plan chooses it, and can label an exchange as a
 * sale. In a real sale, only the seller gives cards and only the buyer pays.
 */
export const isMutual = (order: Terms) =>
  isExchange(order) ||
  (order.sellType === SellType.sale &&
    Boolean(order.buyerCabinetBrief?.length || order.sellerPay || order.buyerMargin || order.sellerMargin))

/** Only the seller gives cards; both sides see the same ones. */
export const isPlainSale = (order: Terms) => order.sellType === SellType.sale && !isMutual(order)

/** Won at an auction, also when several are paid together. */
export const isAuction = ({ sellType }: Kind) => sellType === SellType.auction || sellType === SellType.combinedAuction
export const isOfficial = ({ sellerId }: Pick<OrderInfo, 'sellerId'>) => Number(sellerId) === officialSeller
export const isSoldToEbay = ({ buyerId }: Pick<OrderInfo, 'buyerId'>) => Number(buyerId) === ebayBuyer

/** Whether an auction can be paid together with others. An order without a `subType` can't. */
export const canMergePayment = (
  { sellType, subType, sellerId }: Pick<OrderInfo, 'sellType' | 'subType' | 'sellerId'>,
  { onlyOfficial = false } = {},
) => sellType === SellType.auction && Number(subType) === 0 && (!onlyOfficial || isOfficial({ sellerId }))

const withoutAddress: readonly DeliveryType[] = [DeliveryType.pickup, DeliveryType.storage]
export const needsAddress = (delivery: DeliveryType) => !withoutAddress.includes(delivery)

/** The most expensive card; the first one of equal price. */
export const dearestCard = (cards: readonly CabinetBrief[] | null | undefined): CabinetBrief | undefined =>
  cards?.reduce<CabinetBrief | undefined>(
    (dearest, card) => (!dearest || Number(card.rmbPrice) > Number(dearest.rmbPrice) ? card : dearest),
    undefined,
  )

/**
 * The cards that a side receives (`own`) and those that the other side receives (`other`). In a sale, both sides see the sold cards
 * as `own`.
 */
export function receivedCards(order: Terms & Pick<OrderInfo, 'sellerCabinetBrief'>, side: OrderSide) {
  const fromSeller = order.sellerCabinetBrief ?? []
  const fromBuyer = order.buyerCabinetBrief ?? []
  if (isPlainSale(order)) return { own: fromSeller, other: [] }
  return side === 'buyer' ? { own: fromSeller, other: fromBuyer } : { own: fromBuyer, other: fromSeller }
}

/** The cards that a user has to ship. */
export function cardsToShip(order: Parties & Pick<OrderInfo, 'buyerCabinetBrief' | 'sellerCabinetBrief'>, me: number): CabinetBrief[] {
  const side = sideOf(order, me)
  return (side && order[`${side}CabinetBrief`]) ?? []
}

/** The cards that a user gives away, most expensive first, for the confirmation dialog. Empty for a sale. */
export function givenText(order: Parties & Terms & Pick<OrderInfo, 'sellerCabinetBrief'>, me: number): string {
  const given = isMutual(order) ? cardsToShip(order, me) : []
  const cards = [...given]
    .sort((one, other) => Number(other.rmbPrice) - Number(one.rmbPrice))
    .map(({ title, rmbPrice }) => `${titleText(title)}（￥${formatThousands(rmbPrice)}）`)
  const count = given.length > 1 ? `共${given.length}张，￥${formatThousands(worthOf(given))}\n` : ''
  return given.length > 0 ? `我换出的卡：${count}${cards.join('\n')}` : ''
}

/** The address at which a user receives cards. */
export function ownAddress(order: Parties & Kind & Pick<OrderInfo, 'jsonData'>, me: number): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSellers = isExchange(order) && sideOf(order, me) !== 'buyer'
  return readAddress(isSellers ? sellerAddressJson : buyerAddressJson)
}

/** The address to which a user ships cards. */
export function receiverAddress(order: Parties & Kind & Pick<OrderInfo, 'jsonData'>, me: number): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSellers = isExchange(order) && sideOf(order, me) === 'buyer'
  return readAddress(isSellers ? sellerAddressJson : buyerAddressJson)
}

export const formatAddress = ({ provinceName = '', cityName = '', regionName = '', detailAddress = '' }: Partial<ShippingAddress>) =>
  provinceName + cityName + regionName + detailAddress

/** The address as text, for pasting into a courier's form. */
export const addressToCopy = (address: Partial<ShippingAddress>) =>
  (address.userName ?? '') + (address.userPhone ?? '') + formatAddress(address)
