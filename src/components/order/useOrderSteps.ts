import { reactive, ref } from 'vue'
import { chooseAction, confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import {
  DeliveryType,
  orderApi,
  OrderStatus,
  refunding,
  SellType,
  type ImpressionTag,
  type OrderInfo,
  type OrderReminder,
} from '@/serve/order'
import { toQiyu } from '@/services/customerService'
import { openChat } from '@/services/openChat'
import { tellOutcome } from '@/services/outcome'
import { useCardMsgStore } from '@/store/cardMsg'
import { currentUserId } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { fetchOrder } from './fetchOrder'
import { createOrderAction } from './orderActions'
import { isInfoOnly, labelOf, moreSteps, rowMenuSteps, type OrderStep } from './orderSteps'
import { OrderListSide } from './orderWords'
import { counterpartOf, givenText, isAuction, isExchange, isOffer, isSoldToEbay, ownAddress, receiverAddress } from './readOrder'

interface Options {
  /** Rows and detail pages ask different questions, and continue differently after a step. */
  place: 'row' | 'detail'
  /** Reloads the orders. The buttons stay locked until then. */
  refresh: () => unknown
  /** The list in which a row stands. */
  list?: (order: OrderInfo) => OrderListSide
}

async function receiptQuestion(order: OrderInfo): Promise<string | undefined> {
  if (order.sellType === SellType.auction) return '此商品为二手商品，不支持7天无理由退换，请您确认卡片无误后点击确认收货'
  // Rows lack the cards of each side.
  const isComplete = order.sellerCabinetBrief || isAuction(order) || isOffer(order)
  const fullOrder = isComplete ? order : await fetchOrder(order.orderNo)
  if (!fullOrder) return void toast('网络异常，请重试')
  return ['确认收到卡片？', givenText(fullOrder, currentUserId())].filter(Boolean).join('\n')
}

/** The messages that the other side receives. */
const reminders = {
  remindPay: { notifyType: '3', pushImJsonData: '请及时付款' },
  remindShip: { notifyType: '1', pushImJsonData: '请及时发货' },
  remindReceive: { notifyType: '2', pushImJsonData: '请及时收获' },
} as const satisfies Partial<Record<OrderStep, Omit<OrderReminder, 'orderNo'>>>

/** The route of an order's detail page. */
export const detailPage = (order: Pick<OrderInfo, 'sellType'>) =>
  isOffer(order) ? '/pages/order/orderDetail/QuotationOrderDetail' : '/pages/order/orderDetail/index'

/** Runs the steps of orders, with their questions and sheets. The page must contain `OrderSheets` once. */
export function useOrderSteps({ place, refresh: load, list = () => OrderListSide.received }: Options) {
  const page = usePage()
  const refresh = createSingleFlight(async () => {
    await load()
    // The finger may now be over another order or another button.
    holdTaps()
  })
  const inRow = place === 'row'
  /** Tells later pages to return to the lists, not to a chat. */
  const fromLists = inRow || page.query.isNoFromChat !== undefined ? { isNoFromChat: 1 } : {}

  /** The dialog for pickup codes: shows the user's own one, or takes the other side's. */
  const codes = reactive({ shown: false, isEntering: false, order: undefined as OrderInfo | undefined })
  const rating = reactive({ shown: false, orderNo: '' })
  const impressions = ref<ImpressionTag[]>([])

  const runAction = createOrderAction({
    // After code 429, rows show only the backend's message, detail pages also the captcha.
    ownCaptcha: inRow,
    refresh,
    async done({ action, order }) {
      if (action === 'handOver') {
        codes.shown = false
        toast('自提成功', { icon: 'success' })
      } else if (action === 'receive' && inRow) toast('收货成功', { icon: 'success' })
      await refresh()
      if (action === 'cancel' && inRow) await contact(order)
    },
  })

  const remind = createSingleFlight(async (order: OrderInfo, step: keyof typeof reminders) => {
    const reminder = { ...reminders[step], orderNo: order.orderNo }
    // Rows send the text without the typo of the detail page.
    if (inRow && step === 'remindReceive') Object.assign(reminder, { pushImJsonData: '请及时收货' })
    const isSent = await tellOutcome(orderApi.postRemindPossCard(reminder, { ownCaptcha: inRow }))
    // Ignores the second tap of a double tap.
    holdTaps()
    if (!isSent) return
    setTimeout(() => toast('提醒成功'), 1000)
    if (!inRow) await refresh()
  })

  const remove = createSingleFlight(async ({ orderNo }: OrderInfo) => {
    await tellOutcome(orderApi.delOrder(orderNo))
    // Also without a response: the order may have been deleted.
    await refresh()
  })

  const confirmStep = (content: string) => confirm({ title: inRow ? '提示' : '', content })

  /** All eBay buyers share one account that nobody reads: customer service answers instead. */
  async function contact(order: OrderInfo) {
    if (isSoldToEbay(order)) return toQiyu()
    const isOver = !inRow && order.status === OrderStatus.cancelled
    await openChat(page, counterpartOf(order, currentUserId()), isOver ? { isFromOrderDetail: 'true' } : undefined)
  }

  function showCodes(order: OrderInfo, isEntering: boolean) {
    Object.assign(codes, { shown: true, isEntering, order })
  }

  async function loadImpressions() {
    const reply = await orderApi.getImpressionList()
    if (reply?.resultCode === 200) impressions.value = reply.data?.impressionList ?? []
  }

  function rate({ orderNo }: OrderInfo) {
    Object.assign(rating, { shown: true, orderNo })
    if (impressions.value.length === 0) void loadImpressions()
  }

  const openOrder = (order: OrderInfo) => page.open(detailPage(order), { orderNo: order.orderNo, ...fromLists })

  async function changeAddress(order: OrderInfo) {
    if (inRow && !(await confirmStep('确认修改地址？'))) return
    const { orderNo, diliveryType } = order
    const me = currentUserId()
    const addressId = ownAddress(order, me)?.addressId ?? -1
    useCardMsgStore().setCurEditAddress({ orderNo, userId: counterpartOf(order, me), addressId, diliveryType })
    await page.open('/pagesA/shippingAddressList/index', { orderNo, ...fromLists })
  }

  async function ship(order: OrderInfo) {
    // The other side wants to cancel: the user answers that on the order's page.
    if (order.refundStats === refunding) return openOrder(order)
    const { orderNo, diliveryType } = order
    const to = diliveryType === DeliveryType.warehouse ? { diliveryType } : { addressData: receiverAddress(order, currentUserId()) ?? {} }
    await page.open('/pages/order/ship/index', { orderNo, ...to, ...(isOffer(order) && { isQuote: 1 }) })
  }

  async function showMore(order: OrderInfo) {
    const steps = inRow ? rowMenuSteps(order, list(order)) : moreSteps(order, currentUserId())
    if (steps.length === 0) return
    const labels = steps.map((step) => labelOf(step, place))
    const chosen = steps[await chooseAction(labels, { disabled: steps.filter(isInfoOnly).map((step) => labelOf(step, place)) })]
    if (chosen) await handlers[chosen](order)
  }

  const handlers: Record<OrderStep, (order: OrderInfo) => unknown> = {
    pay: (order) => page[inRow ? 'open' : 'replace']('/pages/order/creatOrder/index', { orderNo: order.orderNo }),
    ship,
    async receive(order) {
      const question = await receiptQuestion(order)
      return question && (await confirmStep(question)) && runAction({ action: 'receive', order })
    },
    cancel: async (order) => (await confirmStep(inRow ? '确认取消订单？' : '是否确定取消订单？')) && runAction({ action: 'cancel', order }),
    withdrawCancel: (order) => runAction({ action: 'withdrawCancel', order }),
    agreeCancel: (order) => runAction({ action: 'agreeCancel', order }),
    remindPay: (order) => remind(order, 'remindPay'),
    remindShip: (order) => remind(order, 'remindShip'),
    remindReceive: (order) => remind(order, 'remindReceive'),
    // An exchange has its pickup codes under "更多": open that menu.
    handOver: (order) =>
      page.open(detailPage(order), { orderNo: order.orderNo, ...fromLists, ...(isExchange(order) && { openPopup: 'true' }) }),
    showCode: (order) => showCodes(order, false),
    enterCode: (order) => showCodes(order, true),
    rate,
    contact,
    service: () => toQiyu(),
    more: showMore,
    changeAddress,
    addressAsked: () => undefined,
    cancelled: () => undefined,
    remove: async (order) => (await confirmStep('是否确定删除该条记录')) && remove(order),
  }

  const take = createSingleFlight(async (step: OrderStep, order: OrderInfo) => void (await handlers[step](order)))
  const isBusy = () => runAction.busy || remind.busy || remove.busy || refresh.busy

  return {
    take,
    /** Opens the order's detail page. */
    open: openOrder,
    /** True during a request and the reload after it. */
    get busy() {
      return isBusy()
    },
    refresh,
    codes,
    enterCode: (code: string) => codes.order && runAction({ action: 'handOver', order: codes.order, code }),
    rating,
    get impressions() {
      return impressions.value
    },
  }
}

export type OrderSteps = ReturnType<typeof useOrderSteps>
