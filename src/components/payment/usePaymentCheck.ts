import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { PayLaunchInfo } from '@/serve/order'
import { checkOutcome } from '@/services/outcome'
import { launchPayment, type PaymentLaunch } from '@/services/payment'
import { isIosApp } from '@/utils/device'
import { createSingleFlight, sleep } from '@/utils/timing'
import { tellClosed } from './tellClosed'

export interface PaymentCheckOptions {
  /**
   * Asks the backend whether an order is paid. Undefined when the request failed; `closed` when the order accepts no payment any
   * more.
   */
  isPaid: (orderNo: string) => Promise<boolean | 'closed' | undefined>
  paid: () => unknown
  /** Called when the backend has no payment. Unless this returns something truthy, the user is asked whether they have paid. */
  unpaid?: () => unknown
  /** Asks the user before the backend. */
  asksUserFirst?: boolean
}

/** Opens the payment app or page, and checks the result when the user comes back. */
export function usePaymentCheck({ isPaid, paid, unpaid, asksUserFirst = false }: PaymentCheckOptions) {
  const page = usePage()
  /** The order number of a payment without a known result. */
  let pending = ''
  /** Once the user has been asked, further checks are silent. */
  let isAsked = false
  let skipsNextShow = false

  /** After the page has closed, an unknown result counts as unpaid: no question must appear over another page. */
  const checkPaid = async (orderNo: string) => (await isPaid(orderNo)) ?? (page.isClosed ? false : undefined)
  /** Checks once, and repeats only when the request failed. */
  const checkOnce = async (orderNo: string) => (await checkPaid(orderNo)) ?? checkOutcome('支付', () => checkPaid(orderNo))

  async function finish(found: true | 'closed') {
    pending = ''
    page.keep({ payOrderNo: undefined })
    await (found === 'closed' ? tellClosed() : paid())
  }

  async function askUser(orderNo: string) {
    isAsked = true
    if (!(await confirm({ content: '请问您支付了吗？', confirmText: '支付完成', cancelText: '未支付' }))) return
    const found = await checkOnce(orderNo)
    if (found) return finish(found)
    if (found === undefined) return
    await sleep(500)
    toast('支付失败，请确认您已付款？', { duration: 3000 })
  }

  const read = createSingleFlight(async (orderNo: string, asksUser = false) => {
    pending = orderNo
    if (isAsked) {
      const found = await isPaid(orderNo)
      return found ? finish(found) : undefined
    }
    if (asksUser) return askUser(orderNo)
    // No question while another page covers this one. The next `onShow` checks again.
    const found = await checkOutcome('支付', async () => (await checkPaid(orderNo)) ?? (page.onTop.value ? undefined : false))
    if (found) return finish(found)
    if (found === undefined || !page.onTop.value) return
    isAsked = true
    if (!unpaid?.()) await askUser(orderNo)
  })

  page.onShow(() => {
    if (skipsNextShow) skipsNextShow = false
    else if (pending) void read(pending, asksUserFirst)
  })

  return {
    /** A check is running. */
    get busy() {
      return read.busy
    },
    /** Checks an order's payment. Also for payments that another page has started. */
    checkOrder(orderNo: string) {
      isAsked = false
      return read(orderNo)
    },
    /** Call before another payment. Returns true when no earlier payment has succeeded. */
    async isOpen(): Promise<boolean> {
      if (!pending) return true
      const found = await checkOnce(pending)
      if (found) await finish(found)
      return found === false
    },
    async openPayment(orderNo: string, info: PayLaunchInfo, launch: PaymentLaunch) {
      // The user has closed the page and no longer wants to pay.
      if (page.isClosed) return
      pending = orderNo
      isAsked = false
      // The phone may restart the app during the payment.
      page.keep({ payOrderNo: pending })
      // On iPhones, the system's question before opening WeChat already hides and shows the page once.
      skipsNextShow = isIosApp && launch.payChannel === 'WECHAT'
      if (await launchPayment(info, launch)) return
      pending = ''
      page.keep({ payOrderNo: undefined })
      skipsNextShow = false
    },
  }
}
