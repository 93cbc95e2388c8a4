import { toast } from '@/platform/dialogs'
import { isUnanswered, type ApiResponse, type LoadOptions } from '@/serve/operation'
import { orderApi, type NegociationInfo, type PostNegociationBody } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { currentUserId } from '@/utils/account'
import { isSeller, readPlan, type TradePlan } from './tradePlan'

// Steps of a plan that are taken once, however often a button is tapped or a reply gets lost.

/** Accounts of the chat service may have a letter before the user id. */
export const userIdOf = (account: string | number) => Number(String(account).replace(/^a/, ''))

/** Nothing when nobody can say; null when there is no plan. */
export async function askPlan(
  oppUserId: number,
  negociationId = 0,
  loadOptions?: LoadOptions,
): Promise<NegociationInfo | null | undefined> {
  const reply = await orderApi.getCardBargainDetail({ oppUserId, ...(negociationId > 0 && { negociationId }) }, loadOptions)
  if (isUnanswered(reply)) return undefined
  return reply?.resultCode === 200 && reply.data && reply.data.negociationId > 0 ? reply.data : null
}

/** What the backend says about cards that can't be traded: their ids. */
export function readGone(reply: ApiResponse<unknown> | undefined, text = '存在无法交易的卡片'): string[] | undefined {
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
  gone: (ids: string[]) => void
  /** Refused for any reason, or never arrived. */
  failed?: () => unknown
}

const isSame = (plan: NegociationInfo, body: PostNegociationBody) =>
  Number(plan.bidUserId) === currentUserId() &&
  plan.buyerCardIds === body.buyerCabinetIds.join() &&
  plan.sellerCardIds === body.sellerCabinetIds.join() &&
  (['buyerPay', 'sellerPay', 'buyerMargin', 'sellerMargin'] as const).every((name) => plan[name] === body[name])

/** Proposes a plan, or a change of it. Hands on what is stored then, which may be nothing that can be read. */
export const createProposal = ({ peer, done, gone, failed }: Options<NegociationInfo | undefined>) =>
  createMoneyAction({
    name: '提交',
    send: orderApi.postNegociation,
    async hasHappened(body) {
      const plan = await askPlan(peer())
      return plan && isSame(plan, body) ? true : plan === undefined ? undefined : false
    },
    done: async (data) => done(data ?? (await askPlan(peer())) ?? undefined),
    undone(reply) {
      failed?.()
      const ids = readGone(reply)
      if (ids) gone(ids)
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
] as const
/** What somebody agrees to is what they saw: the other side may have changed it a moment ago. */
export const isAsShown = (shown: TradePlan, now: TradePlan) => terms.every((name) => shown[name] === now[name])

interface Agreement extends Omit<Options<string>, 'done' | 'failed'> {
  /** With the plan that was agreed to: the chat may have let go of it before the reply came. */
  done: (orderNo: string, plan: TradePlan) => unknown
  /** It is another one by now, or withdrawn, and nothing was sent. */
  changed: (plan: TradePlan | undefined) => unknown
}

const nothingSent: ApiResponse<never> = { resultCode: 409, message: '' }

/** A seller who agreed would ship without getting anything: the same plan has to be proposed as the exchange that it is. */
export const mustBeProposedAnew = (plan: TradePlan, me: number) => plan.isSoldOnly === true && isSeller(plan, me)

/** Makes the order of a plan that both sides agree on. */
export const createAgreement = ({ peer, done, gone, changed }: Agreement) => {
  const findOrder = async (negociationId: number) => {
    const plan = await askPlan(peer(), negociationId)
    return plan === undefined ? undefined : (plan?.orderNo ?? '')
  }
  return createMoneyAction({
    name: '确认',
    content: (shown: TradePlan) => terms.map((name) => shown[name]),
    async send(shown: TradePlan) {
      const { negociationId } = shown
      const info = await askPlan(peer(), negociationId)
      if (info === undefined) {
        toast('网络异常，请重试')
        return nothingSent
      }
      const now = readPlan(info)
      if (now && isAsShown(shown, now)) return orderApi.submitOrder({ negociationId })
      toast(now ? '对方修改了交易方案，请核对后再确认' : '交易方案已失效', { duration: 3000 })
      void changed(now)
      return nothingSent
    },
    async hasHappened({ negociationId }) {
      const orderNo = await findOrder(negociationId)
      return orderNo === undefined ? undefined : Boolean(orderNo)
    },
    done: async (data, plan) => done(data?.orderNo || (await findOrder(plan.negociationId)) || '', plan),
    undone(reply) {
      const ids = readGone(reply)
      if (ids) gone(ids)
    },
  })
}
