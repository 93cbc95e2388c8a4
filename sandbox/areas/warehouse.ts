/*
 * Answers the requests about cards stored in the transfer warehouse and the parcels that move
 * them. Card lists come from the user's stored cards, without those in a pending gift. Parcels
 * aren't stored here: outgoing ones are derived from take-out orders and incoming ones from the
 * sample cards, on each request. Sending cards creates such a take-out order, marks the cards with
 * its number and, if postage is free, pays and ships it right away.
 */
import type { CabinetBrief, ShippedCard, TrackEntry, WareCard, WareShipment, WareShipmentTrack } from '@/serve/order'
import { DeliveryType, officialSeller, orderApi, OrderStatus, SellType, WareStatus } from '@/serve/order'
import { toFen } from '@/utils/money'
import { asTrusted, asListOf, readJson } from '@/platform/records'
import { requireUser } from '../accounts'
import { findAddress, isComplete } from '../addresses'
import { act, answer, cutPage, fail, now, timeText } from '../answer'
import { briefOf, cards, cardsOf } from '../cabinets'
import { hasWords } from '../cards'
import { configuration } from '../configuration'
import { findAvailableCards, isPendingGift } from '../gifts'
import { createOrder, orders } from '../orders'
import { billFor } from '../orders/fees'
import { payOrder, shipSoon } from '../orders/steps'
import { changeStorageRecord, describeStoredCard, storeCard } from '../storedCards'

// The transfer warehouse: stored cards, parcels, and sending cards to their owners.

const cardsIn = (userId: number) => cardsOf(userId).filter(({ wareCabinetId, cabinetId }) => wareCabinetId && !isPendingGift(cabinetId))

/**
 * Statuses shown for each `fromType`. The keys are whole strings as the client sends them, so
 * '2,6' is a single key and '2' alone finds nothing.
 */
const statusesOf: Record<string, readonly number[]> = {
  '0': [WareStatus.stored],
  '2,6': [WareStatus.toAuction, WareStatus.auctioned, WareStatus.submittedForAuction],
  '9': [WareStatus.inCabinet],
  '5': [WareStatus.shipping, WareStatus.unpaid],
}

interface CardListQuery {
  pageNumber: number | string
  pageSize: number | string
  fromType?: string
  status?: number | string
  keyWord?: string
}

function listCards({ fromType, status, keyWord = '', ...page }: CardListQuery, userId: number): { WareOrderList: WareCard[] } {
  // `fromType` takes precedence over `status`. An unknown `fromType` gives an empty list of
  // statuses and so no cards, while undefined, when neither is given, turns the filter off.
  const wanted = fromType ? (statusesOf[fromType] ?? []) : status === undefined ? undefined : [Number(status)]
  // The number matches on any part of it, so the keyword 123 finds a card numbered 9012345.
  const isNamed = ({ title, authenticNumber }: WareCard) => hasWords(title, keyWord) || String(authenticNumber).includes(keyWord)
  const found = cardsIn(userId)
    .map(describeStoredCard)
    .filter((card) => (!wanted || wanted.includes(card.status)) && (!keyWord || isNamed(card)))
  return { WareOrderList: cutPage(found, page) }
}

answer(orderApi.getWareCardListInfo, (request) => listCards(request.data, requireUser(request).userId))
answer(orderApi.searchMyWareCabinet, (request) => listCards(request.data, requireUser(request).userId))

answer(orderApi.toSetQuote, (request) => {
  const free = findAvailableCards(requireUser(request).userId, request.data.authenticNumberList)
  // Only cards that `findAvailableCards` returns are changed, and the answer lists their cabinet
  // ids, so the client can tell which ones were moved.
  for (const card of free) changeStorageRecord(card, { isInCabinet: true })
  return free.map(({ cabinetId }) => cabinetId)
})

// Parcels

interface Parcel {
  shipment: WareShipment
  track: WareShipmentTrack
}

/**
 * The briefs are copies kept with an order, without the authentic number, so it is looked up by
 * cabinet id. It stays undefined if the card is no longer in `cards`.
 */
const cardsOfParcel = (briefs: readonly CabinetBrief[]): ShippedCard[] =>
  briefs.map(({ cabinetId, title, imgs, rmbPrice }) => ({ authenticNumber: cards.get(cabinetId)?.authenticNumber, title, imgs, rmbPrice }))

/** Parcels sent to the owner. */
const takeOutsOf = (userId: number): Parcel[] =>
  [...orders.values()]
    .filter(
      ({ isTakeOut, buyerId, status }) =>
        isTakeOut && buyerId === userId && status !== OrderStatus.unpaid && status !== OrderStatus.cancelled,
    )
    .reverse()
    .map(
      ({ orderNo, sellerCabinetBrief, parcels: [parcel], creationDate }) =>
        [orderNo, sellerCabinetBrief ?? [], parcel, creationDate] as const,
    )
    .map(([orderNo, briefs, parcel, creationDate]) => ({
      shipment: {
        orderNo,
        img: briefs[0]?.imgs,
        type: 0,
        status: !parcel ? 0 : parcel.thirdState === 3 ? 1 : 2,
        cardCount: briefs.length,
        trackingNumber: parcel?.trackingNumber,
        updatedAt: parcel ? readJson(parcel.jsonData, asListOf(asTrusted<TrackEntry>))?.[0]?.ftime : creationDate,
      },
      track: {
        trackNumber: parcel?.trackingNumber,
        thirdState: String(parcel?.thirdState ?? ''),
        jsonData: parcel?.jsonData,
        cardList: cardsOfParcel(briefs),
      },
    }))

/** Parcels that brought the sample cards. The newest is still in transit. */
function inboundOf(userId: number): Parcel[] {
  // The id range keeps cards that were stored in other ways out of the invented parcels.
  const stored = cardsOf(userId).filter(({ cabinetId, wareCabinetId }) => wareCabinetId && cabinetId > 610_000 && cabinetId < 620_000)
  // Six cards make parcels of three, one and two. Empty groups are dropped inside the callback, so
  // the others keep their `index`, on which type, status and times depend.
  return [stored.slice(0, 3), stored.slice(3, 4), stored.slice(4)].flatMap((parcel, index) => {
    const [first] = parcel
    if (!first) return []
    // Each parcel is 60 hours older than the one before. The tracking entries below are 9 hours
    // apart, newest first, so those of the second parcel are 62, 71, 80 and 89 hours old.
    const time = (hours: number) => timeText(now() - (index * 60 + hours) * 3_600_000)
    // The newest event comes first. The first parcel skips the signed-for entry, which matches its
    // status 0 below.
    const way = [
      '【杭州中转仓】已签收，感谢使用',
      '【杭州市】快件正在派送，请保持电话畅通',
      '【杭州转运中心】快件已到达',
      '【上海市】已收取快件',
    ].slice(index ? 0 : 1)
    // Built from the id of the first card, so repeated requests give the same numbers and
    // `withDrawOutLogisticStatus` can find the parcel again by its `orderNo`.
    const [trackNumber, orderNo] = [index === 1 ? 'YT8830014420917' : `SF14${first.cabinetId}0371`, `RK${first.cabinetId}`]
    return {
      shipment: {
        orderNo,
        img: first.imgs,
        type: index,
        status: index ? 1 : 0,
        cardCount: parcel.length,
        trackingNumber: trackNumber,
        updatedAt: time(2),
      },
      track: {
        trackNumber,
        thirdState: index ? '3' : '5',
        jsonData: JSON.stringify(way.map((context, at) => ({ ftime: time(2 + at * 9), context }))),
        cardList: cardsOfParcel(parcel.map(briefOf)),
      },
    }
  })
}

answer(orderApi.getWareStatusList, (request) => {
  const { inOut, keyWord = '' } = request.data
  const { userId } = requireUser(request)
  // '0' leaves only incoming parcels and '1' only outgoing ones. Any other value gives both,
  // outgoing first.
  const found = [...(inOut === '0' ? [] : takeOutsOf(userId)), ...(inOut === '1' ? [] : inboundOf(userId))].map(({ shipment }) => shipment)
  return {
    WareOrderList: cutPage(
      found.filter(({ trackingNumber = '' }) => trackingNumber.includes(keyWord)),
      request.data,
    ),
  }
})
answer(orderApi.withDrawOutLogisticStatus, (request) => {
  const { userId } = requireUser(request)
  return (
    [...takeOutsOf(userId), ...inboundOf(userId)].find(({ shipment }) => shipment.orderNo === request.data.orderNo)?.track ??
    fail(500, '暂无物流信息')
  )
})

// Sending cards to their owners

/** Shipping fee in fen. 0 above a minimum value, or if the recipient pays the courier. */
function postageFor(taken: { rmbPrice?: number }[], transport: number) {
  // Prices are converted to fen before adding, so no fractions of a yuan build up. A card without
  // a price counts as 0.
  const total = taken.reduce((sum, { rmbPrice = 0 }) => sum + toFen(rmbPrice), 0)
  // Reaching the minimum exactly is enough. The settings go through `Number` because the total has
  // to be compared and the fee returned as numbers.
  if (total >= Number(configuration.min_no_ship_fee_order_amount) || transport < 2) return 0
  return Number(transport === 2 ? configuration.ship_fee : configuration.air_ship_fee)
}

answer(orderApi.withDrawOutMyWareCard, (request) => {
  const { userId } = requireUser(request)
  const { authenticNumber, addressID, transSportType } = request.data
  if (authenticNumber.length === 0) fail(500, '请选择卡片')
  const address = findAddress(userId, addressID)
  // The checks come before `createOrder`, so a refused request leaves no order and no changed card
  // behind.
  if (!isComplete(address)) fail(500, '请完善收货地址的省市区')
  const taken = findAvailableCards(userId, authenticNumber)
  const buyerPay = postageFor(taken, transSportType)
  const order = createOrder({
    sellType: SellType.sale,
    buyerId: userId,
    sellerId: officialSeller,
    buyerPay,
    diliveryType: DeliveryType.mail,
    sellerCabinetBrief: taken.map(briefOf),
    data: { transportType: transSportType, buyerAddressJson: JSON.stringify(address) },
    // Listed with the warehouse's parcels instead of the orders.
    hiddenFrom: [userId],
    isTakeOut: true,
  })
  // Done for free parcels too, before payment, so that the cards already carry the order number
  // when `payOrder` and `shipSoon` run.
  for (const card of taken) changeStorageRecord(card, { status: WareStatus.unpaid, toOrderNo: order.orderNo })
  // With postage due, the client gets the order number to pay. Until then `takeOutsOf` leaves the
  // order out, as it skips unpaid ones.
  if (buyerPay > 0) return { order: order.orderNo }
  // Nothing is due, so the order is paid here without the client, and the empty answer tells it
  // that there is no order to pay.
  payOrder(order, userId, billFor(order, userId), address)
  shipSoon(order)
  return {}
})

/** A card arrives at the warehouse. */
act<{ title: string; price: number; picture?: number }>('store card', ({ userId, data: { title, price, picture = 5 } }) =>
  describeStoredCard(storeCard(userId, { cabinetId: 0, title, imgs: `userUpImage/cards/${picture}.jpg`, rmbPrice: price })),
)
