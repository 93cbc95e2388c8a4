import { worthOf } from '@/components/card/cardRules'
import { DeliveryType, PlanStatus, SellType, type NegociationInfo, type PostNegociationBody } from '@/serve/order'
import { isJersey } from '@/serve/records/cabinet'
import { splitList } from '@/utils/lists'
import { centsToYuan, toFen } from '@/utils/money'

// Trade plans of two people in a chat.

const amounts = ['sellerMargin', 'buyerMargin', 'sellerPay', 'buyerPay'] as const

/** A plan with amounts in yuan. The backend's records have fen. */
export interface TradePlan extends NegociationInfo {
  inYuan: true
  /** An exchange that was proposed as a purchase. If accepted as it is, it becomes a sale, where only the seller ships. */
  isSentAsSale?: boolean
  /** Proposed with a delivery that plans can't have. Shown with the one that a new proposal gets. */
  hasInvalidDelivery?: boolean
}

/** The deliveries that a plan can have. */
export const deliveryNames: Partial<Record<DeliveryType, string>> = {
  [DeliveryType.mail]: '直邮',
  [DeliveryType.pickup]: '自提',
  [DeliveryType.warehouse]: '中转',
}
export const directDeliveryWarning = '非中转交易，如出现违约欺诈行为，且双方未缴纳保证金，平台将不会对权益受侵害用户提供任何经济补偿。'

export const emptyPlan = (): TradePlan => ({
  ...{ inYuan: true, negociationId: 0, sellType: SellType.exchange, sellerId: 0, buyerId: 0, sellerCardIds: '', buyerCardIds: '' },
  ...{
    sellerMargin: 0,
    buyerMargin: 0,
    sellerPay: 0,
    buyerPay: 0,
    diliveryType: DeliveryType.warehouse,
    bidUserId: 0,
    status: PlanStatus.open,
    lockEndTime: '',
    cardInfo: [],
  },
})

/** True until both sides have agreed. */
export const isProposal = ({ status }: Pick<NegociationInfo, 'status'>) => status <= PlanStatus.proposed

/**
 * True when the seller's cards are traded only for the buyer's money. Any other plan counts as an exchange, where both sides see all terms.
 */
const isPurchase = ({ sellType, buyerCardIds, sellerPay, sellerMargin, buyerMargin }: NegociationInfo) =>
  sellType === SellType.sale && !buyerCardIds && !sellerPay && !sellerMargin && !buyerMargin

/** Reads a backend record. Returns undefined when there is no plan. */
export function readPlan(info: NegociationInfo | undefined | null): TradePlan | undefined {
  if (!info || !(info.negociationId > 0)) return undefined
  const yuanAmounts = Object.fromEntries(amounts.map((name) => [name, Number(centsToYuan(info[name] ?? 0))]))
  const sellType = isPurchase(info) ? SellType.sale : SellType.exchange
  const isSentAsSale = sellType !== info.sellType && info.sellType === SellType.sale
  const hasInvalidDelivery = !(info.diliveryType in deliveryNames)
  return {
    ...{ ...emptyPlan(), ...info, ...yuanAmounts, sellType, inYuan: true },
    ...(isSentAsSale && { isSentAsSale }),
    ...(hasInvalidDelivery && {
      hasInvalidDelivery,
      diliveryType: info.cardInfo?.some(isJersey) ? DeliveryType.mail : DeliveryType.warehouse,
    }),
  }
}

/**
 * The total of the listed prices, if the buyer has proposed a purchase and the seller has changed a price since. The seller's own
 * proposals may differ from the listed prices.
 */
export function changedPrice(plan: TradePlan): number | undefined {
  if (plan.sellType !== SellType.sale || !isProposal(plan) || Number(plan.bidUserId) === Number(plan.sellerId)) return undefined
  const cards = splitList(plan.sellerCardIds).map((id) => plan.cardInfo?.find(({ cabinetId }) => String(cabinetId) === id))
  if (cards.some((card) => card?.rmbPrice === undefined)) return undefined
  const price = Number(worthOf(cards.flatMap((card) => card ?? [])))
  return price === plan.buyerPay ? undefined : price
}

/** False for the buyer and for anyone else. */
export const isSeller = ({ sellerId }: Pick<TradePlan, 'sellerId'>, me: number) => me !== 0 && Number(sellerId) === me

export const hasAmount = (plan: TradePlan) => amounts.some((name) => plan[name] > 0)

/** False when the user has typed an invalid amount. */
export const hasValidAmounts = (plan: TradePlan) => amounts.every((name) => Number.isFinite(plan[name]))

/** Request body for a proposal, with amounts in fen. */
export function planBody(plan: TradePlan, me: number, oppUserId: number): PostNegociationBody {
  return {
    negociationId: plan.negociationId,
    oppUserId,
    isSeller: isSeller(plan, me),
    buyerCabinetIds: splitList(plan.buyerCardIds).map(Number),
    sellerCabinetIds: splitList(plan.sellerCardIds).map(Number),
    buyerMargin: toFen(plan.buyerMargin),
    sellerMargin: toFen(plan.sellerMargin),
    buyerPay: toFen(plan.buyerPay),
    sellerPay: toFen(plan.sellerPay),
    diliveryType: plan.diliveryType,
    isFixedPrice: plan.sellType === SellType.sale ? 1 : 0,
  }
}

/** The user's next step: label of the main button, and whether it can be tapped. */
export const planSteps = {
  none: { text: '提交方案', canAct: false },
  /** The other side has to answer. */
  waiting: { text: '对方确认中', canAct: false },
  confirm: { text: '确认方案', canAct: true },
  pay: { text: '去支付', canAct: true },
  paying: { text: '支付中', canAct: false },
  paid: { text: '已支付', canAct: false },
  sold: { text: '已售出', canAct: false },
  off: { text: '已下架', canAct: false },
} as const

type PlanState = keyof typeof planSteps

const settled: Partial<Record<number, PlanState>> = {
  [PlanStatus.paying]: 'paying',
  [PlanStatus.sold]: 'sold',
  [PlanStatus.removed]: 'off',
}

export function planState(plan: TradePlan | undefined, me: number): PlanState {
  if (!plan?.negociationId) return 'none'
  const side = isSeller(plan, me) ? 'seller' : Number(plan.buyerId) === me ? 'buyer' : undefined
  // Without `bidUserId` the buyer has proposed the plan.
  const isMine = plan.bidUserId ? Number(plan.bidUserId) === me : side !== 'seller'
  if (plan.status === PlanStatus.proposed) return isMine ? 'waiting' : hasAmount(plan) ? 'pay' : 'confirm'
  if (plan.status === PlanStatus.buyerPaid || plan.status === PlanStatus.sellerPaid) {
    const payer = plan.status === PlanStatus.buyerPaid ? 'buyer' : 'seller'
    return side ? (side === payer ? 'paid' : 'pay') : 'none'
  }
  return settled[plan.status] ?? 'none'
}
