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

// An order as its pages read it: texts within texts are parsed once, and whatever cannot be read counts as absent.

export const readOrderData = ({ jsonData }: Pick<OrderInfo, 'jsonData'>): OrderJsonData =>
  readJson(jsonData, asTrusted<OrderJsonData>) ?? {}

/** No name turns the phone number beside it round, on the screen or in a courier's form. */
export function readAddress(text: string | undefined): ShippingAddress | undefined {
  const address = readJson(text, asShippingAddress)
  return address && { ...address, userName: plainName(address.userName) }
}

export function readCoupons(text: string | undefined): OrderCoupon[] {
  return readJson(text, asListOf(asTrusted<OrderCoupon>)) ?? []
}

export type OrderSide = 'buyer' | 'seller'

type Parties = Pick<OrderInfo, 'buyerId' | 'sellerId'>

/** Nothing for somebody who is neither. */
export function sideOf({ buyerId, sellerId }: Parties, me: number): OrderSide | undefined {
  if (me !== 0 && Number(buyerId) === me) return 'buyer'
  return me !== 0 && Number(sellerId) === me ? 'seller' : undefined
}

/** The user id of whom the viewer deals with. */
export const counterpartOf = (order: Parties, me: number) => (sideOf(order, me) === 'buyer' ? order.sellerId : order.buyerId)

type Kind = Pick<OrderInfo, 'sellType'>

export const isExchange = ({ sellType }: Kind) => sellType === SellType.exchange
export const isOffer = ({ sellType }: Kind) => sellType === SellType.offer

type Terms = Kind & Pick<OrderInfo, 'buyerCabinetBrief' | 'sellerPay' | 'buyerMargin' | 'sellerMargin'>

/**
 * An exchange, even if the order calls itself a sale: whoever proposes a plan chooses its `sellType`. A sale takes nothing
 * but the seller's cards and the buyer's price.
 */
export const isMutual = (order: Terms) =>
  isExchange(order) ||
  (order.sellType === SellType.sale &&
    Boolean(order.buyerCabinetBrief?.length || order.sellerPay || order.buyerMargin || order.sellerMargin))

/** Both sides see the one pile of cards that it has. */
export const isPlainSale = (order: Terms) => order.sellType === SellType.sale && !isMutual(order)

/** Won at an auction, alone or several paid as one. */
export const isAuction = ({ sellType }: Kind) => sellType === SellType.auction || sellType === SellType.combinedAuction
export const isOfficial = ({ sellerId }: Pick<OrderInfo, 'sellerId'>) => Number(sellerId) === officialSeller
export const isSoldToEbay = ({ buyerId }: Pick<OrderInfo, 'buyerId'>) => Number(buyerId) === ebayBuyer

/** Several official auctions can be paid as one. An order that does not say what it holds cannot. */
export const canMergePayment = (
  { sellType, subType, sellerId }: Pick<OrderInfo, 'sellType' | 'subType' | 'sellerId'>,
  { onlyOfficial = false } = {},
) => sellType === SellType.auction && subType === 0 && (!onlyOfficial || isOfficial({ sellerId }))

const withoutAddress: readonly DeliveryType[] = [DeliveryType.pickup, DeliveryType.storage]
export const needsAddress = (delivery: DeliveryType) => !withoutAddress.includes(delivery)

/** Of equally dear cards the first one. */
export const dearestCard = (cards: readonly CabinetBrief[] | null | undefined): CabinetBrief | undefined =>
  cards?.reduce<CabinetBrief | undefined>(
    (dearest, card) => (!dearest || Number(card.rmbPrice) > Number(dearest.rmbPrice) ? card : dearest),
    undefined,
  )

/** In an exchange each side receives what the other gives; a sale has one pile of cards. */
export function cardsFor(order: Terms & Pick<OrderInfo, 'sellerCabinetBrief'>, side: OrderSide) {
  const fromSeller = order.sellerCabinetBrief ?? []
  const fromBuyer = order.buyerCabinetBrief ?? []
  if (isPlainSale(order)) return { own: fromSeller, other: [] }
  return side === 'buyer' ? { own: fromSeller, other: fromBuyer } : { own: fromBuyer, other: fromSeller }
}

/** What somebody has to pack. */
export function cardsFrom(order: Parties & Pick<OrderInfo, 'buyerCabinetBrief' | 'sellerCabinetBrief'>, me: number): CabinetBrief[] {
  const side = sideOf(order, me)
  return (side && order[`${side}CabinetBrief`]) ?? []
}

/** What somebody gives away in an exchange, the dearest first, for the question that they agree to. Empty for a sale. */
export function givenText(order: Parties & Terms & Pick<OrderInfo, 'sellerCabinetBrief'>, me: number): string {
  const given = isMutual(order) ? cardsFrom(order, me) : []
  const cards = [...given]
    .sort((one, other) => Number(other.rmbPrice) - Number(one.rmbPrice))
    .map(({ title, rmbPrice }) => `${titleText(title)}（￥${formatThousands(rmbPrice)}）`)
  const count = given.length > 1 ? `共${given.length}张，￥${formatThousands(worthOf(given))}\n` : ''
  return given.length > 0 ? `我换出的卡：${count}${cards.join('\n')}` : ''
}

/** Where somebody gets theirs. */
export function ownAddress(order: Parties & Kind & Pick<OrderInfo, 'jsonData'>, me: number): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSellers = isExchange(order) && sideOf(order, me) !== 'buyer'
  return readAddress(isSellers ? sellerAddressJson : buyerAddressJson)
}

/** Where somebody's cards go. */
export function receiverAddress(order: Parties & Kind & Pick<OrderInfo, 'jsonData'>, me: number): ShippingAddress | undefined {
  const { buyerAddressJson, sellerAddressJson } = readOrderData(order)
  const isSellers = isExchange(order) && sideOf(order, me) === 'buyer'
  return readAddress(isSellers ? sellerAddressJson : buyerAddressJson)
}

export const formatAddress = ({ provinceName = '', cityName = '', regionName = '', detailAddress = '' }: Partial<ShippingAddress>) =>
  provinceName + cityName + regionName + detailAddress

/** What "复制" beside an address hands to a courier's form. */
export const addressToCopy = (address: Partial<ShippingAddress>) =>
  (address.userName ?? '') + (address.userPhone ?? '') + formatAddress(address)
