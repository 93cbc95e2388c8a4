import type { CabinetCard } from '@/serve/cabinet'
import { DeliveryType, SellType, type OrderPreview } from '@/serve/order'
import { CardAccess, CardStatus, CardType, isJersey, jersey } from '@/serve/records/cabinet'
import { toFen } from '@/utils/money'
import { collector, seller } from '../accounts'
import { fail, addSamples, nextId, now, state, timeText } from '../answer'
import { briefOf, cards, cardsOf } from '../cabinets'
import { changeBalance } from '../money'
import { createOrder, describeOrder, draftOrder, type Order } from '.'
import { billFor, describeBill } from './fees'

// Agreed purchases. They become orders when the buyer confirms them.

type Deal = Parameters<typeof createOrder>[0] & { orderNo?: string }

const deals = state(() => new Map<number, Deal>())
/** Ids of deals that are valid only while their card is listed. */
const listed = state(() => new Set<number>())

/** Adds a deal, and returns the id with which the buyer confirms it. */
export function addDeal(deal: Deal, id = nextId()): number {
  const traded = [...(deal.sellerCabinetBrief ?? []), ...(deal.buyerCabinetBrief ?? [])]
  const subType = traded.some(({ cabinetId }) => isJersey(cards.get(cabinetId) ?? {})) ? jersey : 0
  deals.set(id, { nextProcessEndtime: timeText(now() + 86_400_000), subType, ...deal, negociationId: id })
  return id
}

/** Removes a withdrawn deal. */
export const dropDeal = (id: number) => deals.delete(id)

const priceOf = ({ rmbPrice = 0 }: CabinetCard) => toFen(rmbPrice)

const findDeal = (id: number) => deals.get(id) ?? fail(500, '交易已失效')

/** The deal for a listed card, at its price or a negotiated one. The first buyer to confirm it gets the card. */
function findOffer(offerId: number, buyerId: number, fen?: number): Deal {
  const known = deals.get(offerId)
  if (known?.orderNo) return known.buyerId === buyerId ? known : fail(500, '商品已售出')
  const card = [...cards.values()].find((one) => one.offerId === offerId)
  // A deal from a chat, without a listing.
  if (!card && known?.buyerId === buyerId && !listed.has(offerId)) return known
  if (card?.status !== CardStatus.listed || card.userId === buyerId) return fail(500, '商品已下架')
  listed.add(offerId)
  const buyerPay = fen ?? priceOf(card)
  addDeal(
    {
      sellType: SellType.offer,
      buyerId,
      sellerId: card.userId,
      buyerPay,
      sellerFeeV2: Math.round(buyerPay / 50),
      diliveryType: DeliveryType.warehouse,
      sellerCabinetBrief: [briefOf(card)],
    },
    offerId,
  )
  return findDeal(offerId)
}

function preview(deal: Deal, userId: number): OrderPreview {
  const order = draftOrder(deal)
  return { OrderInfo: describeOrder(order, userId), FeeDetail: describeBill(order, userId, billFor(order, userId)) }
}

function handOver(briefs: Order['sellerCabinetBrief'], userId: number) {
  for (const { cabinetId } of briefs ?? []) {
    const card = cards.get(cabinetId)
    if (card)
      Object.assign(card, { userId, type: CardType.ordinary, status: CardStatus.held, switchSt: CardAccess.hidden, offerId: undefined })
  }
}

/** Blocks the order's cards for other trades, or releases them. */
function hold({ sellerCabinetBrief, buyerCabinetBrief }: Order, status: number) {
  for (const { cabinetId } of [...(sellerCabinetBrief ?? []), ...(buyerCabinetBrief ?? [])]) {
    const card = cards.get(cabinetId)
    if (card?.type === CardType.ordinary) card.status = status
  }
}

/** Completes an order: pays both sides and returns their deposits, and exchanges the cards. */
function settle({
  sellerId,
  buyerId,
  buyerPay,
  sellerPay,
  sellerFeeV2 = 0,
  buyerMargin = 0,
  sellerMargin = 0,
  sellerCabinetBrief,
  buyerCabinetBrief,
  orderNo,
}: Order) {
  changeBalance(sellerId, 'wallet', buyerPay - sellerFeeV2 + sellerMargin, { type: 2, desc: '卖出卡片', orderNo })
  if (sellerPay + buyerMargin) changeBalance(buyerId, 'wallet', sellerPay + buyerMargin, { type: 2, desc: '换出卡片', orderNo })
  handOver(sellerCabinetBrief, buyerId)
  handOver(buyerCabinetBrief, sellerId)
}

/** Creates the order. A repeated call returns the same one. */
function confirm(deal: Deal): { orderNo: string } {
  if (!deal.orderNo) {
    const order = createOrder(deal)
    order.settle = () => settle(order)
    order.release = () => hold(order, CardStatus.held)
    hold(order, CardStatus.trading)
    deal.orderNo = order.orderNo
  }
  return { orderNo: deal.orderNo }
}

export const previewPlan = (id: number, userId: number) => preview(findDeal(id), userId)
export const confirmPlan = (id: number) => confirm(findDeal(id))
export const previewOffer = (id: number, userId: number) => preview(findOffer(id, userId), userId)
export const confirmOffer = (id: number, userId: number) => confirm(findOffer(id, userId))
/** Sells a listed card at a negotiated price, in fen. */
export const sellOffer = (id: number, buyerId: number, fen: number) => confirm(findOffer(id, buyerId, fen))
/** Order number of a sold listing; undefined if unsold. */
export const saleOf = (offerId: number) => deals.get(offerId)?.orderNo

// Sample deals 1 and 2 between the seller and the collector. The second card stays in the transfer warehouse.
addSamples(() => {
  const [first, second] = cardsOf(seller).filter(({ wareCabinetId, type }) => !wareCabinetId && type === CardType.ordinary)
  const between = { buyerId: collector, sellerId: seller }
  if (first) addDeal({ ...between, sellType: SellType.sale, buyerPay: priceOf(first), sellerCabinetBrief: [briefOf(first)] }, 1)
  if (second)
    addDeal(
      {
        ...between,
        sellType: SellType.offer,
        buyerPay: priceOf(second),
        diliveryType: DeliveryType.storage,
        sellerCabinetBrief: [{ ...briefOf(second), wareCabinetId: 1 }],
      },
      2,
    )
})
