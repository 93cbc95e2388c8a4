import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { PayLaunchInfo } from '@/serve/order'
import { findOut } from '@/services/outcome'
import { launchPayment, type PaymentLaunch } from '@/services/payment'
import { isIosApp } from '@/utils/device'
import { createSingleFlight, sleep } from '@/utils/timing'
import { tellClosed } from './tellClosed'

export interface PaymentCheckOptions {
  /** As the backend knows it now; nothing when it can't be asked. `closed`: it takes no payment any more. */
  isPaid: (orderNo: string) => Promise<boolean | 'closed' | undefined>
  paid: () => unknown
  /** The backend knows of no payment. Unless this says so, the user is asked, who may know better. */
  unpaid?: () => unknown
  /** The user is asked before the backend. */
  asksFirst?: boolean
}

/** Hands payments over to whoever takes them, and finds out what became of them when the page shows again. */
export function usePaymentCheck({ isPaid, paid, unpaid, asksFirst = false }: PaymentCheckOptions) {
  const page = usePage()
  /** The order that somebody may be paying, until it is known to be paid. */
  let pending = ''
  /** From then on it is looked up without a word. */
  let isAsked = false
  let skipsShow = false

  /** Whoever has gone back is asked nothing about it over another page. */
  const look = async (orderNo: string) => (await isPaid(orderNo)) ?? (page.isClosed ? false : undefined)
  /** Once, unless nobody can say. */
  const ask = async (orderNo: string) => (await look(orderNo)) ?? findOut('支付', () => look(orderNo))

  async function finish(found: true | 'closed') {
    pending = ''
    page.keep({ payOrderNo: undefined })
    await (found === 'closed' ? tellClosed() : paid())
  }

  async function askUser(orderNo: string) {
    isAsked = true
    if (!(await confirm({ content: '请问您支付了吗？', confirmText: '支付完成', cancelText: '未支付' }))) return
    const found = await ask(orderNo)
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
    // Under another page nothing is asked: this one looks again when it shows.
    const found = await findOut('支付', async () => (await look(orderNo)) ?? (page.onTop.value ? undefined : false))
    if (found) return finish(found)
    if (found === undefined || !page.onTop.value) return
    isAsked = true
    if (!unpaid?.()) await askUser(orderNo)
  })

  page.onShow(() => {
    if (skipsShow) skipsShow = false
    else if (pending) void read(pending, asksFirst)
  })

  return {
    /** It is being looked up. */
    get busy() {
      return read.busy
    },
    /** Also for a page that took the place of the one that paid. */
    read(orderNo: string) {
      isAsked = false
      return read(orderNo)
    },
    /** Before anything is paid again: true when no earlier payment can have come through. */
    async isOpen(): Promise<boolean> {
      if (!pending) return true
      const found = await ask(pending)
      if (found) await finish(found)
      return found === false
    },
    async handOver(orderNo: string, info: PayLaunchInfo, launch: PaymentLaunch) {
      // Whoever has gone back meanwhile does not want to pay any more.
      if (page.isClosed) return
      pending = orderNo
      isAsked = false
      // The phone may start the app anew meanwhile.
      page.keep({ payOrderNo: pending })
      // There the question whether to open the other app already counts as leaving and returning.
      skipsShow = isIosApp && launch.payChannel === 'WECHAT'
      if (await launchPayment(info, launch)) return
      pending = ''
      page.keep({ payOrderNo: undefined })
      skipsShow = false
    },
  }
}
