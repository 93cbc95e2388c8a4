import { describeCards, worthOf } from '@/components/card/cardRules'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi } from '@/serve/cabinet'
import { dataOf, isNotFound, isUnanswered, type ApiResponse, type LoadOptions } from '@/serve/operation'
import { orderApi, type NegociationCard, type NegociationInfo, type PostNegociationBody } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { currentUserId, isMe } from '@/utils/account'
import { changedPrice, isSeller, readPlan, type TradePlan } from './tradePlan'

// Requests about a trade plan. Each must take effect only once, despite repeated taps and lost responses.

/** Accounts of the chat service may have an "a" before the user id. */
export const userIdOf = (account: string | number) => Number(String(account).replace(/^a/, ''))

/** Loads the plan with another user. Returns null when there is none, undefined when the request fails. */
export async function loadPlan(
  oppUserId: number,
  negociationId = 0,
  loadOptions?: LoadOptions,
): Promise<NegociationInfo | null | undefined> {
  const reply = await orderApi.getCardBargainDetail({ oppUserId, ...(negociationId > 0 && { negociationId }) }, loadOptions)
  if (isUnanswered(reply)) return undefined
  return reply?.resultCode === 200 && reply.data && reply.data.negociationId > 0 ? reply.data : null
}

/**
 * Returns a function that loads cards again before they are proposed, since their owner may have changed them. Deleted cards stay as
 * they are: the backend refuses them. The function returns undefined when a request fails.
 */
export function useCardReader() {
  let isReading = false
  function endReading() {
    if (isReading) hideLoading()
    isReading = false
  }
  usePage().onUnload(endReading)
  return async function readCards(cards: readonly NegociationCard[]): Promise<NegociationCard[] | undefined> {
    isReading = true
    // Meanwhile the user must not change or accept a plan.
    showLoading('加载中...', { mask: true })
    const replies = await Promise.all(cards.map(({ cabinetId }) => cabinetApi.getCardLibraryDetail({ cabinetId })))
    endReading()
    if (replies.some((reply) => isUnanswered(reply) || (reply?.resultCode === 200 && !reply.data))) toast('网络异常，请重试')
    if (!replies.every((reply) => dataOf(reply) || isNotFound(reply))) return undefined
    return cards.map((card, i) => dataOf(replies[i]) ?? card)
  }
}

/** If the backend refused some cards, shows a toast and returns their ids. */
export function readUntradableIds(reply: ApiResponse<unknown> | undefined, text = '存在无法交易的卡片'): string[] | undefined {
  if (reply?.resultCode !== 801) return undefined
  toast(text, { duration: 3000 })
  return reply.message
    .split(',')
    .map((id) => id.trim())
    .filter(Boolean)
}

interface Options<Done> {
  peer: () => number
  done: (result: Done) => unknown
  /** Cabinet ids. */
  onUntradable: (ids: string[]) => void
  /** The request was refused or never arrived. */
  failed?: () => unknown
}

const isSame = (plan: NegociationInfo, body: PostNegociationBody) =>
  Number(plan.bidUserId) === currentUserId() &&
  plan.buyerCardIds === body.buyerCabinetIds.join() &&
  plan.sellerCardIds === body.sellerCabinetIds.join() &&
  (['buyerPay', 'sellerPay', 'buyerMargin', 'sellerMargin'] as const).every((name) => plan[name] === body[name])

/** Proposes a new or changed plan. `done` gets the stored plan, or undefined when it can't be loaded. */
export const createProposal = ({ peer, done, onUntradable, failed }: Options<NegociationInfo | undefined>) =>
  createMoneyAction({
    name: '提交',
    send: orderApi.postNegociation,
    async hasHappened(body) {
      const plan = await loadPlan(peer())
      return plan && isSame(plan, body) ? true : plan === undefined ? undefined : false
    },
    done: async (data) => done(data ?? (await loadPlan(peer())) ?? undefined),
    failed(reply) {
      failed?.()
      const ids = readUntradableIds(reply)
      if (ids) onUntradable(ids)
    },
  })

const terms = [
  'sellType',
  'buyerId',
  'buyerPay',
  'sellerPay',
  'buyerMargin',
  'sellerMargin',
  'buyerCardIds',
  'sellerCardIds',
  'diliveryType',
  'isSentAsSale',
  'hasInvalidDelivery',
] as const
/** The other side's cards, which they can change at any time. */
export const partnersCards = ({ cardInfo }: NegociationInfo) =>
  (cardInfo ?? []).filter(({ userId, isDeleted }) => !isMe(userId) && Number(isDeleted) !== 1)

/** True when these cards look and cost the same as before. */
export const areUnchanged = (shown: readonly NegociationCard[], now: readonly NegociationCard[]) =>
  describeCards(shown) === describeCards(now) && worthOf(shown) === worthOf(now)

/** True when the plan still has the terms that the user saw. The other side may have changed them a moment ago. */
export const hasSameTerms = (shown: TradePlan, now: TradePlan) =>
  terms.every((name) => shown[name] === now[name]) && areUnchanged(partnersCards(shown), partnersCards(now))

interface Agreement extends Omit<Options<string>, 'done' | 'failed'> {
  /** `plan`: the accepted plan. The chat may have dropped it before the response arrived. */
  done: (orderNo: string, plan: TradePlan) => unknown
  /** The plan was changed or withdrawn, and no request was sent. */
  changed: (plan: TradePlan | undefined) => unknown
}

const nothingSent: ApiResponse<never> = { resultCode: 409, message: '' }

/**
 * True for a plan that must not be accepted as it is: the seller would have to ship without getting anything, nobody would have to
 * ship, or the price is no longer the listed one.
 */
export const mustBeProposedAnew = (plan: TradePlan, me: number) =>
  (plan.isSentAsSale === true && isSeller(plan, me)) || plan.hasInvalidDelivery === true || changedPrice(plan) !== undefined

/** Accepts the other side's plan, which creates an order. */
export const createAgreement = ({ peer, done, onUntradable, changed }: Agreement) => {
  const findOrder = async (negociationId: number) => {
    const plan = await loadPlan(peer(), negociationId)
    return plan === undefined ? undefined : (plan?.orderNo ?? '')
  }
  return createMoneyAction({
    name: '确认',
    content: (shown: TradePlan) => terms.map((name) => shown[name]),
    async send(shown: TradePlan) {
      const { negociationId } = shown
      const info = await loadPlan(peer(), negociationId)
      if (info === undefined) {
        toast('网络异常，请重试')
        return nothingSent
      }
      const now = readPlan(info)
      if (now && hasSameTerms(shown, now)) return orderApi.submitOrder({ negociationId })
      toast(now ? '对方修改了交易方案，请核对后再确认' : '交易方案已失效', { duration: 3000 })
      void changed(now)
      return nothingSent
    },
    async hasHappened({ negociationId }) {
      const orderNo = await findOrder(negociationId)
      return orderNo === undefined ? undefined : Boolean(orderNo)
    },
    done: async (data, plan) => done(data?.orderNo || (await findOrder(plan.negociationId)) || '', plan),
    failed(reply) {
      const ids = readUntradableIds(reply)
      if (ids) onUntradable(ids)
    },
  })
}
