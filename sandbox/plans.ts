import { DeliveryType, OrderStatus, PlanStatus, SellType, type NegociationInfo, type PostNegociationBody } from '@/serve/order'
import { CardStatus, CardType } from '@/serve/records/cabinet'
import { MessageCode } from '@/utils/cardData'
import { toFen } from '@/utils/money'
import { accounts } from './accounts'
import { fail, nextId, state } from './answer'
import { briefOf, cards } from './cabinets'
import { postCustomMessage } from './chat'
import { orders } from './orders'
import { addDeal, confirmPlan, dropDeal } from './orders/deals'
import { postNotice } from './orders/notices'

// Trade plans that two users negotiate in a chat until they become an order. Each step posts a card into the chat and
// withdraws the previous one.

interface Plan extends Omit<NegociationInfo, 'cardInfo' | 'status'> {
  /** Server id of the chat message that shows the plan. */
  messageId: string
}

/** Plans by pair of users. Each pair has at most one. */
const plans = state(() => new Map<string, Plan>())

const pairOf = (one: number, other: number) => [one, other].sort((a, b) => a - b).join(' ')
const listIds = (ids: string) => ids.split(',').filter(Boolean).map(Number)
const cardsIn = ({ sellerId, buyerId, sellerCardIds, buyerCardIds }: Plan) => [
  ...listIds(sellerCardIds).map((cabinetId) => ({ cabinetId, userId: sellerId })),
  ...listIds(buyerCardIds).map((cabinetId) => ({ cabinetId, userId: buyerId })),
]

/** True if the card was deleted, has another owner, or is in another trade. */
function isGone({ cabinetId, userId }: { cabinetId: number; userId: number }) {
  const card = cards.get(cabinetId)
  return !card || card.userId !== userId || (card.type === CardType.ordinary && card.status === CardStatus.trading)
}

function requireCards(plan: Plan) {
  const gone = cardsIn(plan).filter(isGone)
  if (gone.length > 0) fail(801, gone.map(({ cabinetId }) => cabinetId).join())
}

/** Only the seller may propose less than the listed price. */
function requirePrice({ sellType, bidUserId, buyerId, buyerCardIds, sellerCardIds, buyerPay }: Plan) {
  const price = listIds(sellerCardIds).reduce((sum, id) => sum + toFen(cards.get(id)?.rmbPrice ?? 0), 0)
  if (sellType === SellType.sale && bidUserId === buyerId && !buyerCardIds && buyerPay < price) fail(500, '卖家已修改价格，请重新购买')
}

function statusOf({ orderNo = '', buyerId, sellerId }: Plan) {
  const order = orders.get(orderNo)
  if (!order) return PlanStatus.proposed
  if (order.status === OrderStatus.cancelled) return PlanStatus.removed
  if (order.status !== OrderStatus.unpaid) return PlanStatus.sold
  if (order.operatorUserId === buyerId) return PlanStatus.buyerPaid
  return order.operatorUserId === sellerId ? PlanStatus.sellerPaid : PlanStatus.paying
}

function describe(plan: Plan): NegociationInfo {
  const { messageId: _, ...info } = plan
  const cardInfo = cardsIn(plan).map((one) => {
    const { title, imgs, rmbPrice, subType, authenticNumber } = cards.get(one.cabinetId) ?? {}
    return { ...one, title, imgs, rmbPrice, subType, authenticNumber, isDeleted: Number(!plan.orderNo && isGone(one)) }
  })
  return { ...info, status: statusOf(plan), cardInfo }
}

/** Returns the plan of two users. With a `negociationId` only if it is that one. */
export function findPlan(userId: number, otherId: number, negociationId = 0): NegociationInfo | undefined {
  const plan = plans.get(pairOf(userId, otherId))
  return plan && (!negociationId || plan.negociationId === negociationId) ? describe(plan) : undefined
}

/** Withdraws a chat card, as an entry of `opActionList`. `title`: the reason shown on the card. */
const withdrawMessage = (msgID: string, title: string) => ({ opMethod: 'del', msgID, title })

export type Proposal = Pick<PostNegociationBody, 'oppUserId'> & Partial<PostNegociationBody>

export function propose(userId: number, proposal: Proposal): NegociationInfo {
  const { oppUserId, isSeller = false, buyerCabinetIds = [], sellerCabinetIds = [], isFixedPrice = 0, diliveryType = 2 } = proposal
  const { buyerMargin = 0, sellerMargin = 0, buyerPay = 0, sellerPay = 0 } = proposal
  const otherId = Number(oppUserId)
  if (!accounts.has(otherId) || otherId === userId) fail(500, '用户不存在')
  const before = plans.get(pairOf(userId, otherId))
  if (proposal.negociationId && (before?.negociationId !== proposal.negociationId || before.orderNo))
    fail(500, '交易方案已变化，请刷新后重试')
  const plan: Plan = {
    negociationId: proposal.negociationId || nextId(),
    sellType: isFixedPrice ? SellType.sale : SellType.exchange,
    sellerId: isSeller ? userId : otherId,
    buyerId: isSeller ? otherId : userId,
    sellerCardIds: sellerCabinetIds.join(),
    buyerCardIds: buyerCabinetIds.join(),
    sellerMargin,
    buyerMargin,
    sellerPay,
    buyerPay,
    diliveryType,
    bidUserId: userId,
    messageId: '',
  }
  if (diliveryType > DeliveryType.warehouse) fail(500, '请重新选择发货方式')
  requireCards(plan)
  requirePrice(plan)
  const info = describe(plan)
  const replaced = before?.orderNo ? undefined : before
  const opActionList = [{ opMethod: 'add', msgID: '' }, ...(replaced ? [withdrawMessage(replaced.messageId, '方案已更新')] : [])]
  const data = { negociationId: plan.negociationId, cardInfo: info.cardInfo, opActionList }
  plan.messageId = postCustomMessage({
    from: userId,
    to: otherId,
    msgType: MessageCode.plan,
    data,
    pushContent: replaced ? '我修改了交易方案' : '我提交了交易方案',
  }).idServer
  plans.set(pairOf(userId, otherId), plan)
  if (replaced) dropDeal(replaced.negociationId)
  addPlanDeal(plan)
  return info
}

/** Adds or renews the deal of a plan, with its cards as they are now. */
function addPlanDeal({ negociationId, sellerCardIds, buyerCardIds, ...plan }: Plan) {
  const { sellType, buyerId, sellerId, buyerPay, sellerPay, buyerMargin, sellerMargin, diliveryType } = plan
  const brief = (ids: string) =>
    listIds(ids)
      .flatMap((id) => cards.get(id) ?? [])
      .map(briefOf)
  addDeal(
    {
      ...{ sellType, buyerId, sellerId, buyerPay, sellerPay, buyerMargin, sellerMargin, diliveryType },
      sellerCabinetBrief: brief(sellerCardIds),
      buyerCabinetBrief: brief(buyerCardIds),
    },
    negociationId,
  )
}

/** Withdraws or refuses a plan, depending on who calls it. */
export function closePlan(userId: number, otherId: number) {
  const plan = plans.get(pairOf(userId, otherId))
  if (!plan) return
  if (plan.orderNo) fail(500, '交易方案已生成订单')
  plans.delete(pairOf(userId, otherId))
  dropDeal(plan.negociationId)
  const { bidUserId, sellType, sellerId } = plan
  const opActionList = [{ opMethod: 'add', msgID: '' }, withdrawMessage(plan.messageId, bidUserId === userId ? '方案已撤回' : '方案已拒绝')]
  postCustomMessage({
    from: userId,
    to: otherId,
    msgType: MessageCode.planClosed,
    data: { bidUserId, sellType, sellerUserId: sellerId, opActionList },
    pushContent: '交易已经关闭',
  })
}

const planOf = (negociationId: number) => [...plans.values()].find((plan) => plan.negociationId === negociationId)

/** Fails if a plan without an order contains unavailable cards, or no longer has their price. */
export function checkPlan(negociationId: number) {
  const plan = planOf(negociationId)
  if (!plan || plan.orderNo) return
  requireCards(plan)
  requirePrice(plan)
  addPlanDeal(plan)
}

/** Turns a plan into an order. A repeated call returns the same order. */
export function submitPlan(userId: number, negociationId: number): { orderNo: string } {
  checkPlan(negociationId)
  const plan = planOf(negociationId)
  const made = confirmPlan(negociationId)
  const order = orders.get(made.orderNo)
  if (!plan || plan.orderNo || !order) return made
  plan.orderNo = made.orderNo
  if (!plan.buyerPay && !plan.sellerPay && !plan.buyerMargin && !plan.sellerMargin) order.status = OrderStatus.paid
  // `operatorUserId` 0: neither side has paid.
  postNotice(order, {
    by: userId,
    operatorUserId: 0,
    about: 'payment',
    text: '交易方案已确认',
    withdraws: withdrawMessage(plan.messageId, '已生成订单'),
  })
  return made
}
