import { ref, shallowRef } from 'vue'
import { loadPlan, mustBeProposedAnew } from '@/components/chat/trade/planRequests'
import { changedPrice, readPlan } from '@/components/chat/trade/tradePlan'
import { isOffer } from '@/components/order/readOrder'
import type { Fees } from '@/components/payment/useFees'
import type { OrderRecord } from '@/components/payment/useOrderRecord'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { asTrusted, readJson } from '@/platform/records'
import { dataOf, isUnanswered, type Reply } from '@/serve/operation'
import { orderApi, type FeeDetail, type OrderInfo } from '@/serve/order'
import { leadToPayment } from '@/services/leadToPayment'
import { currentUserId } from '@/utils/account'
import { formatThousands } from '@/utils/money'
import { sleep } from '@/utils/timing'
import { createOrderMaker, termsOf, type PrePayOrderData } from './plannedOrder'

interface Options {
  fees: Fees
  /** Shows the planned order, or a changed one. */
  show: (order: OrderInfo) => Promise<void>
}

/** An agreed purchase. Its order is created just before the payment. */
export function usePlannedOrder({ orderNo, order }: OrderRecord, { fees, show }: Options) {
  const page = usePage<'/pages/order/creatOrder/index'>()
  const plan = shallowRef<PrePayOrderData>()
  /** True when no readable plan was received. */
  const isMissing = ref(false)
  const makeOrder = createOrderMaker()

  function take(data: PrePayOrderData) {
    const record = readJson(data.orderInfo, asTrusted<OrderInfo>)
    isMissing.value = !record
    if (!record) return
    plan.value = data
    page.keep({ plan: data })
    fees.setDetail(readJson(data.feeDetail, asTrusted<FeeDetail>))
    void show(record)
  }

  function update(now: OrderInfo, costs: FeeDetail) {
    plan.value = { ...plan.value, orderInfo: now, feeDetail: costs }
    page.keep({ plan: plan.value })
  }

  return {
    isMissing,
    /** Takes the plan from the page that opened this one; after a reload, from the page's own query. */
    receive() {
      // A link can't hold an object.
      if (typeof page.query.plan === 'object') take(page.query.plan)
      page.opener.on('preData', take)
      page.onReady(async () => {
        await sleep(2000)
        if (!order.value) isMissing.value = true
      })
    },
    /** Loads the fees before the order exists. The response also contains the current plan. */
    async loadFees(): Reply<FeeDetail> {
      const id = Number(plan.value?.negociationId)
      const reply = await (order.value && isOffer(order.value)
        ? orderApi.prePayQuoteItem({ offerId: id }, { silent: true })
        : orderApi.preSubmitOrder({ negociationId: id }, { silent: true }))
      if (!reply || isUnanswered(reply)) return undefined
      const { OrderInfo: now, FeeDetail: costs } = dataOf(reply) ?? {}
      // A refusal may mean that the order exists already. `create` finds it then.
      if (!now || !costs) return { resultCode: 200, message: '', data: readJson(plan.value?.feeDetail, asTrusted<FeeDetail>) }
      update(now, costs)
      if (order.value && termsOf(now) === termsOf(order.value)) order.value = now
      else void show(now)
      return { ...reply, data: costs }
    },
    /**
     * Reloads the plan, which the other side may have changed. Needed before the order is created, because an order that costs
     * nothing is binding at once. Returns false without a response.
     */
    async reload(): Promise<boolean> {
      if (orderNo.value || !plan.value || !order.value || isOffer(order.value)) return true
      const negociationId = Number(plan.value.negociationId)
      const [reply, info] = await Promise.all([
        orderApi.preSubmitOrder({ negociationId }),
        loadPlan(Number(plan.value.toUserId), negociationId),
      ])
      if (isUnanswered(reply) || info === undefined) {
        toast('网络异常，请重试')
        return false
      }
      const proposal = readPlan(info)
      if (proposal && mustBeProposedAnew(proposal, currentUserId())) {
        const price = changedPrice(proposal)
        const reason = price === undefined ? '交易方案已失效' : `价格已变为 ￥${formatThousands(price)}`
        toast(`${reason}，请返回聊天重新购买`, { duration: 3000 })
        return false
      }
      const { OrderInfo: now, FeeDetail: costs } = dataOf(reply) ?? {}
      // A refusal may mean that the order exists already. A changed price alone is noticed before the payment.
      if (!now || !costs || termsOf(now) === termsOf(order.value)) return true
      update(now, costs)
      fees.setDetail(costs)
      await show(now)
      return true
    },
    /** Creates the order, unless it exists. Returns false on failure, or when the user has left the page. */
    async create(): Promise<boolean> {
      if (orderNo.value) return true
      const newOrderNo = await makeOrder(plan.value, order.value)
      if (!newOrderNo) return false
      orderNo.value = newOrderNo
      page.keep({ orderNo: newOrderNo, isPrePay: undefined, plan: undefined })
      if (!page.isClosed) return true
      // The user confirmed the order and then left the page: the order still awaits payment.
      void leadToPayment(page, newOrderNo)
      return false
    },
  }
}
