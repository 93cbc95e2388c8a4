import { worthOf } from '@/components/card/cardRules'
import { emptyPlan, isProposal, isSeller, type TradePlan } from '@/components/chat/trade/tradePlan'
import { DeliveryType, SellType, type NegociationCard } from '@/serve/order'
import { isJersey } from '@/serve/records/cabinet'
import { addDecimal } from '@/utils/money'
import { asTrusted, readJson } from '@/platform/records'

// A trade plan that is being edited.

/** The user or the other person. */
export type Side = 'own' | 'other'

/** A plan from the chat, or the cards for a new plan. Records are JSON text. */
export interface SendTradeMsgPayload {
  /** Account of the other side. */
  to: string | number
  from: string | number
  /** The plan, with amounts in yuan. */
  cardTradeMsg?: string
  /** Cards by id, or a list of cards. */
  cardsInfo?: string
  /** 1: buy the cards at their listed prices. */
  tradeType?: number
  /** Sent by the page of a card or an album, not by the chat. */
  formDetail?: boolean
}

export interface Draft {
  plan: TradePlan
  own: NegociationCard[]
  other: NegociationCard[]
}

export function readDraft({ to, cardTradeMsg, cardsInfo, formDetail, tradeType }: SendTradeMsgPayload, me: number, peer: number): Draft {
  const cards = Object.values(readJson(cardsInfo, asTrusted<Record<string, NegociationCard> | NegociationCard[]>) ?? {})
  const own = cards.filter(({ userId }) => Number(userId) === me)
  const other = cards.filter((card) => !own.includes(card))
  const plan = { ...emptyPlan(), ...(to ? readJson(cardTradeMsg, asTrusted<TradePlan>) : undefined) }
  // The person who starts the plan is the buyer.
  if (!plan.buyerId) Object.assign(plan, { buyerId: me, sellerId: peer })
  if (formDetail) {
    Object.assign(plan, { sellerCardIds: idsOf(other), buyerCardIds: idsOf(own) })
    if (Number(tradeType) === 1) Object.assign(plan, { sellType: SellType.sale, buyerPay: Number(worthOf(other)) })
  }
  const draft = { plan, own, other }
  // A proposed plan keeps its delivery until somebody edits it.
  return plan.negociationId ? draft : { ...draft, plan: settleDelivery(draft) }
}

const idsOf = (cards: readonly NegociationCard[]) => cards.map(({ cabinetId }) => cabinetId).join()

/** Whether the user or the other person is the plan's seller or buyer. */
const roleOf = (plan: TradePlan, me: number, side: Side) => (isSeller(plan, me) === (side === 'own') ? 'seller' : 'buyer')

export const payOf = (plan: TradePlan, me: number, side: Side) => plan[`${roleOf(plan, me, side)}Pay`]
export const marginOf = (plan: TradePlan, me: number, side: Side) => plan[`${roleOf(plan, me, side)}Margin`]
export const cardIdsOf = (plan: TradePlan, me: number, side: Side) => plan[`${roleOf(plan, me, side)}CardIds`]
/** Both sides deposit the same amount. */
export const withMargin = (plan: TradePlan, margin: number): TradePlan => ({ ...plan, buyerMargin: margin, sellerMargin: margin })

/** Only one side makes an extra payment. */
export function withPay(plan: TradePlan, me: number, side: Side, amount: number): TradePlan {
  const pays = { buyerPay: 0, sellerPay: 0 }
  pays[`${roleOf(plan, me, side)}Pay`] = amount
  return { ...plan, ...pays }
}

export function withCards(draft: Draft, me: number, side: Side, cards: NegociationCard[]): Draft {
  return { ...draft, [side]: cards, plan: { ...draft.plan, [`${roleOf(draft.plan, me, side)}CardIds`]: idsOf(cards) } }
}

/** Total of a side's cards, deposit and payment, in yuan. */
export const totalOf = ({ plan, ...cards }: Draft, me: number, side: Side) =>
  addDecimal(addDecimal(worthOf(cards[side]), marginOf(plan, me, side)), payOf(plan, me, side))

/** Jerseys are sent directly. Other cards of an exchange go through the warehouse. */
export function deliveryWays({ plan: { sellType }, own, other }: Draft): DeliveryType[] {
  const hasJersey = [...own, ...other].some(isJersey)
  if (sellType === SellType.exchange) return [hasJersey ? DeliveryType.mail : DeliveryType.warehouse]
  return [DeliveryType.mail, ...(hasJersey ? [] : [DeliveryType.warehouse]), DeliveryType.pickup]
}

/** Returns the plan with a delivery that its cards allow. */
export function settleDelivery(draft: Draft): TradePlan {
  const ways = deliveryWays(draft)
  const diliveryType = ways.includes(draft.plan.diliveryType) ? draft.plan.diliveryType : (ways[0] ?? DeliveryType.mail)
  return { ...draft.plan, diliveryType }
}

/** By state of the plan: label of the main button, and whether the plan can be edited. */
export const draftStates = {
  new: { text: '提出交易请求', editable: true },
  /** The other side has to answer. */
  waiting: { text: '等待对方确认', editable: false },
  running: { text: '进行中', editable: false },
  changed: { text: '提出新的方案', editable: true },
  agreeable: { text: '确认交易', editable: true },
} as const

type DraftState = keyof typeof draftStates

export function draftState(plan: TradePlan, before: TradePlan, me: number): DraftState {
  if (!plan.negociationId) return 'new'
  if (plan.bidUserId > 0 && Number(plan.bidUserId) === me) return 'waiting'
  if (!isProposal(plan)) return 'running'
  return JSON.stringify(plan) === JSON.stringify(before) ? 'agreeable' : 'changed'
}
