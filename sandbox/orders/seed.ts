/*
 * Fills the sandbox with sample orders when addSamples runs the function at the end. Cards are
 * drawn from the cabinets or created, turned into briefs and passed to createOrder, and parcels
 * are pushed onto the order it returns. The trades share one counter that hands out cards, so
 * adding or moving a call changes which cards the later orders show. Times are relative to now(),
 * and amounts such as buyerPay are in fen while card prices are in yuan.
 */
import {
  CouponType,
  DeliveryType,
  ebayBuyer,
  officialSeller,
  OrderStatus,
  refunding,
  SellType,
  type OrderCoupon,
  type OrderJsonData,
} from '@/serve/order'
import { toFen } from '@/utils/money'
import { broker, collector, memberIds, seller } from '../accounts'
import { addressesOf } from '../addresses'
import { addSamples, now, timeText } from '../answer'
import { briefOf, cardsOf, createCard } from '../cabinets'
import { warehouses } from '../warehouses'
import { createOrder, type Order } from '.'

const hour = 3_600_000
const ago = (hours: number) => timeText(now() - hours * hour)
const ahead = (hours: number) => timeText(now() + hours * hour)

/** Adds unpaid orders for auctions that the collector has won. */
function addWins() {
  // The deduction is in fen, so 5000 takes 50 yuan off. Only the first order of the loop carries
  // it, stored as JSON text as in orders that were really paid.
  const redPacket: OrderCoupon = { couponId: 900, couponType: CouponType.redPacket, name: '红包抵扣', deductAmount: 5000 }
  for (let i = 0; i < 25; i++) {
    // Seven prices in yuan repeat, so orders 0, 7, 14 and 21 cost 12,680. The index stays between
    // 0 and 6, so the fallback only satisfies the type checker.
    const price = [12_680, 60, 35, 860, 128, 4122, 99][i % 7] ?? 60
    const card = createCard(800_001 + i, officialSeller, 40 + i, { rmbPrice: price })
    // Orders 7, 15 and 23 use the second warehouse and the others the first. The orders are 1 to
    // 25 hours old.
    createOrder({
      sellType: SellType.auction,
      subType: 0,
      buyerId: collector,
      sellerId: officialSeller,
      buyerPay: toFen(price),
      diliveryType: DeliveryType.prepaidLand,
      warehouse: warehouses[i % 8 === 7 ? 1 : 0],
      creationDate: ago(1 + i),
      sellerCabinetBrief: [briefOf(card)],
      data: i === 0 ? { buyerCoupons: JSON.stringify([redPacket]) } : {},
    })
  }
}

/**
 * The first address as JSON text. Without an address the result is the text "null", which still
 * parses.
 */
const addressOf = (userId: number) => JSON.stringify(addressesOf(userId)[0] ?? null)

/** Adds orders between the collector and the seller, in every state that lists can show. */
function addTrades() {
  // Only cards without a wareCabinetId are used, on both sides.
  const own = cardsOf(collector).filter(({ wareCabinetId }) => !wareCabinetId)
  const shops = cardsOf(seller).filter(({ wareCabinetId }) => !wareCabinetId)
  // One counter serves both lists, and each call advances it. The modulo wraps around: with 8
  // cards, a count of 9 picks index 1, so a card can appear in several orders. For an empty list
  // the index is NaN, nothing is found and the fallback creates a card.
  let taken = 0
  const sold = () => [briefOf(shops[taken++ % shops.length] ?? createCard(1, seller, 1))]
  const given = () => [briefOf(own[taken++ % own.length] ?? createCard(1, collector, 1))]
  // Converts each price before adding, so the sum is in fen.
  const fen = (list: { rmbPrice: number | string }[]) => list.reduce((sum, { rmbPrice }) => sum + toFen(rmbPrice), 0)

  // Creates a sale from defaults that `fields` can override. The card is fixed first because the
  // price and the fee of 2% derive from it: 10,000 fen gives a fee of 200. The brief and the data
  // follow the spread, so that passing only a payment time in `data` doesn't drop the buyer's
  // address.
  function sale(fields: Partial<Order> & { data?: OrderJsonData } = {}) {
    const sellerCabinetBrief = fields.sellerCabinetBrief ?? sold()
    const price = fen(sellerCabinetBrief)
    return createOrder({
      sellType: SellType.sale,
      subType: 0,
      buyerId: collector,
      sellerId: seller,
      buyerPay: price,
      sellerFeeV2: Math.round(price / 50),
      // Both sides are members of this group.
      tid: 5_000_001,
      nextProcessEndtime: ahead(23),
      creationDate: ago(30),
      ...fields,
      sellerCabinetBrief,
      data: { buyerAddressJson: addressOf(fields.buyerId ?? collector), ...fields.data },
    })
  }
  // Adds a parcel sent by `userId`. Type 2 marks one from the buyer and type 1 one from the
  // seller, as in the shipping step.
  const parcel = (order: Order, userId: number) => {
    // Finished orders get state 3 and a final delivery entry. Entries run from newest to oldest,
    // the order that moveParcel keeps when it adds one.
    const isThere = order.status === OrderStatus.done || order.status === OrderStatus.doneUnsettled
    order.parcels.push({
      logisticsId: 100 + order.orderId + order.parcels.length,
      type: userId === order.buyerId ? 2 : 1,
      userId,
      logisticsCompany: '顺丰速运',
      trackingNumber: `SF14${order.orderId}88213`,
      thirdState: isThere ? 3 : 0,
      jsonData: JSON.stringify([
        ...(isThere ? [{ ftime: ago(1), context: '快件已签收' }] : []),
        { ftime: ago(3), context: '快件已到达【深圳南山科技园营业点】，正在安排派送' },
        { ftime: ago(9), context: '快件离开【厦门思明集散中心】，发往【深圳转运中心】' },
        { ftime: ago(20), context: '【顺丰速运】已收取快件' },
      ]),
    })
  }
  // Falls between the creation of a sale 30 hours ago and the first tracking entry 20 hours ago,
  // which keeps its history in order.
  const buyerPayTime = ago(26)

  sale({ status: OrderStatus.unpaid })
  sale({ status: OrderStatus.paid, data: { buyerPayTime } })
  // In a sale, handOver compares this code with the one the seller enters.
  sale({ status: OrderStatus.paid, diliveryType: DeliveryType.pickup, data: { buyerPayTime, buyerPickupCode: '482913' } })
  parcel(sale({ status: OrderStatus.shipped, data: { buyerPayTime } }), seller)
  // With status 1 the parcel has arrived at the warehouse. The next moveParcel records its
  // departure and sets 2.
  parcel(
    sale({ status: OrderStatus.shipped, diliveryType: DeliveryType.warehouse, data: { buyerPayTime, warehouseSellerStatus: 1 } }),
    seller,
  )
  parcel(sale({ status: OrderStatus.done, data: { buyerPayTime } }), seller)
  sale({ status: OrderStatus.cancelled })
  // The seller has asked to cancel, so the collector is the one to agree or refuse. The rare cases
  // below contain the reverse.
  sale({ status: OrderStatus.paid, cancelledBy: seller, data: { buyerPayTime, refundStatus: refunding } })
  sale({ status: OrderStatus.irregular, data: { buyerPayTime } })
  // A sale by the collector.
  sale({
    buyerId: memberIds[0] ?? broker,
    sellerId: collector,
    status: OrderStatus.paid,
    sellerCabinetBrief: given(),
    data: { buyerPayTime },
  })

  // Both sides put down a margin of 5000 fen. The buyer also pays 12,000, so a refund to the buyer
  // would be 17,000.
  const exchange = {
    sellType: SellType.exchange,
    subType: 0,
    buyerId: collector,
    sellerId: seller,
    buyerPay: 12_000,
    buyerMargin: 5000,
    sellerMargin: 5000,
  }
  // A function, so that every exchange draws its own cards: one from the seller and two from the
  // collector.
  const swap = () => ({
    sellerCabinetBrief: sold(),
    buyerCabinetBrief: [...given(), ...given()],
    nextProcessEndtime: ahead(20),
    creationDate: ago(40),
  })
  createOrder({ ...exchange, ...swap() })
  createOrder({
    ...exchange,
    ...swap(),
    status: OrderStatus.paid,
    data: { buyerPayTime, sellerPayTime: ago(25), buyerAddressJson: addressOf(collector), sellerAddressJson: addressOf(seller) },
  })

  // Shared by the offers. The collector's own offer overrides the seller.
  const offer = { sellType: SellType.offer, subType: 0, sellerId: seller, nextProcessEndtime: ahead(11), creationDate: ago(13) }
  // Drawn once and reused, because a second sold() would return another card and the price
  // wouldn't match it.
  const priced = sold()
  createOrder({
    ...offer,
    buyerId: collector,
    buyerPay: fen(priced),
    sellerFeeV2: Math.round(fen(priced) / 50),
    diliveryType: DeliveryType.warehouse,
    sellerCabinetBrief: priced,
  })
  // 40 dollars at 7.2 are 288 yuan, or 28,800 fen. The rate is itself JSON text, hence the inner
  // quotes.
  createOrder({
    ...offer,
    sellerId: collector,
    buyerId: ebayBuyer,
    diliveryType: DeliveryType.warehouse,
    status: OrderStatus.paid,
    buyerPay: 28_800,
    sellerCabinetBrief: given(),
    data: { buyerPayTime, transactionPriceUSD: 40, usdRate: '"7.2"' },
  })
  // Rare cases.
  const buyerAddressJson = addressOf(collector)
  parcel(sale({ status: OrderStatus.doneUnsettled, data: { buyerPayTime } }), seller)
  sale({ status: OrderStatus.paid, cancelledBy: collector, data: { buyerPayTime, refundStatus: refunding } })
  // The seller is recorded as having confirmed receipt already, so the collector's receiveOrder
  // completes the exchange.
  const swapped = createOrder({
    ...exchange,
    ...swap(),
    status: OrderStatus.shipped,
    operatorUserId: seller,
    sellerPay: 30_000,
    data: { buyerPayTime, sellerPayTime: ago(25), buyerAddressJson, sellerAddressJson: addressOf(seller) },
  })
  parcel(swapped, seller)
  parcel(swapped, collector)
  // Both sides have a code: the collector enters 205518 and the seller 771034.
  createOrder({
    ...exchange,
    ...swap(),
    status: OrderStatus.paid,
    subType: 2,
    sellerPreFee: 2000,
    diliveryType: DeliveryType.pickup,
    data: { buyerPayTime, sellerPayTime: ago(25), buyerPickupCode: '771034', sellerPickupCode: '205518' },
  })
  createOrder({
    ...offer,
    subType: 2,
    buyerId: collector,
    buyerPay: 45_000,
    status: OrderStatus.paid,
    diliveryType: DeliveryType.pickup,
    sellerCabinetBrief: sold(),
    data: { buyerPayTime, buyerPickupCode: '630291' },
  })
  parcel(
    createOrder({
      ...offer,
      buyerId: collector,
      buyerPay: 39_800,
      buyerFeeV2: 800,
      status: OrderStatus.shipped,
      sellerCabinetBrief: sold(),
      data: { buyerPayTime, buyerAddressJson },
    }),
    seller,
  )
  const coupons: OrderCoupon[] = [
    { couponId: 901, couponType: CouponType.voucher, name: '30元竞价抵用券', deductAmount: 3000 },
    { couponId: 902, couponType: CouponType.redPacket, name: '红包抵扣', deductAmount: 5000 },
  ]
  const card = createCard(800_200, officialSeller, 41, { rmbPrice: 3980 })
  // 3980 yuan are 398,000 fen, and the buyer's fee of 19,900 makes 417,900. The two coupons take
  // off 8000, so paidBy yields 409,900.
  const auction = createOrder({
    sellType: SellType.auction,
    subType: 0,
    buyerId: collector,
    sellerId: officialSeller,
    buyerPay: 417_900,
    buyerFeeV2: 19_900,
    status: OrderStatus.shipped,
    diliveryType: DeliveryType.prepaidLand,
    warehouse: warehouses[0],
    sellerCabinetBrief: [briefOf(card)],
    creationDate: ago(60),
    data: { buyerPayTime, buyerAddressJson, buyerShipFee: 0, buyerCoupons: JSON.stringify(coupons) },
  })
  parcel(auction, officialSeller)

  // Several auctions paid together, and an auction run by a merchant.
  const won = [50, 51, 52].map((picture) => briefOf(createCard(800_100 + picture, officialSeller, picture, { rmbPrice: 120 })))
  // Three cards at 120 yuan each make 36,000 fen.
  createOrder({
    sellType: SellType.combinedAuction,
    buyerId: collector,
    sellerId: officialSeller,
    buyerPay: fen(won),
    status: OrderStatus.paid,
    diliveryType: DeliveryType.prepaidLand,
    warehouse: warehouses[0],
    sellerCabinetBrief: won,
    creationDate: ago(50),
  })
  // The merchant's place is a copy of the first warehouse with its own id and name, the same shape
  // that settleWins builds. The brief's price is replaced to agree with 86,000 fen.
  createOrder({
    sellType: SellType.auction,
    subType: 0,
    buyerId: collector,
    sellerId: seller,
    buyerPay: 86_000,
    diliveryType: DeliveryType.collectLand,
    warehouse: { ...warehouses[0], warehouseId: 3, warehouseName: '晨光卡社', defaultFlag: 0 },
    sellerCabinetBrief: sold().map((brief) => ({ ...brief, rmbPrice: 860 })),
    creationDate: ago(5),
  })
}

addSamples(() => {
  addTrades()
  addWins()
})
