import { computed, reactive, ref } from 'vue'
import { askToAgree } from '@/components/form/askToAgree'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { ApiResponse, Reply } from '@/serve/operation'
import type { PayChannel, PayLaunchInfo } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { settings } from '@/settings'
import { createSingleFlight } from '@/utils/timing'
import { isBillUnchanged, type Bill } from './bill'
import { passContractGate } from './passContractGate'
import { inYuan } from './payLines'
import { useBalance } from './useBalance'
import type { PayAddress } from './usePayAddress'
import { usePayChannels } from './usePayChannels'
import { usePayChoices } from './usePayChoices'
import { usePaymentCheck, type PaymentCheckOptions } from './usePaymentCheck'

export const tradeAgreement = '《用户交易协议》'

interface PayingOptions extends PaymentCheckOptions {
  orderNo: () => string
  /** For auctions: the route to open after signing the contract. */
  contractReturnRoute: () => string | undefined
  /** Whether the delivery needs an address. */
  needsAddress: () => boolean
  address: PayAddress
  /** The bill that the page shows now. */
  bill: () => Bill | undefined
  /**
   * Reloads the data of the bill, and creates the order if it doesn't exist yet. Must call `canContinue` before creating it. Returns
   * false when there is nothing to pay.
   */
  prepare: (canContinue: () => boolean) => Promise<boolean>
  send: (how: { payChannel: PayChannel; redirectUrl: string }) => Reply<PayLaunchInfo>
  refused: (reply: ApiResponse<PayLaunchInfo> | undefined) => unknown
  /** The route that the payment app opens afterwards. */
  resultPage: () => string
}

/**
 * Takes an order from the tap on "pay" to its payment. Handles one payment at a time, and sends no other before the result of the
 * last one is known.
 */
export function usePaying(options: PayingOptions) {
  const page = usePage()
  const choices = usePayChoices()
  const { channels, chosen } = usePayChannels(choices.kept().channel)
  const accepted = ref(false)
  const balance = useBalance()
  const check = usePaymentCheck(options)

  const send = createMoneyAction<PayChannel, PayLaunchInfo>({
    name: '支付',
    // The order is paid once, by whatever payment method.
    content: () => '',
    async send(payChannel) {
      showLoading('加载中...', { mask: true })
      const reply = await options.send({ payChannel, redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '' })
      hideLoading()
      if (reply?.resultCode !== 500 || reply.message) return reply
      // Code 500 without a message would count as no response, but here it is a refusal, mostly because of the address.
      if (options.needsAddress()) return { ...reply, message: '地址格式不对' }
      toast('支付失败，请稍后重试')
      return { ...reply, message: '支付失败' }
    },
    async hasHappened() {
      const found = await options.isPaid(options.orderNo())
      // Counts as settled: `usePaymentCheck` tells the user that the order has closed.
      return found === 'closed' || found
    },
    async done(info, payChannel) {
      const orderNo = options.orderNo()
      if (info?.payUrl) await check.openPayment(orderNo, info, { payChannel, resultPage: options.resultPage() })
      // Without a payment page: nothing was left to pay, or the wallet has paid.
      else await check.checkOrder(orderNo)
    },
    failed: options.refused,
  })

  function readBill(): Bill | undefined {
    const bill = options.bill()
    return bill && { ...bill, to: options.needsAddress() && options.address.address.value }
  }

  const pay = createSingleFlight(async () => {
    // Read at the tap: a late response could change the selected payment method.
    const payChannel = chosen.value
    const seen = readBill()
    if (!seen || check.busy || !(await check.isOpen())) return
    const returnRoute = options.contractReturnRoute()
    if (returnRoute && !(await passContractGate(page, returnRoute))) return
    if (!payChannel && seen.due > 0) return toast('请选择支付方式')
    if (options.needsAddress() && !options.address.address.value?.addressId) return toast('请选择收货地址')
    const fromWallet = seen.fromBalance + (payChannel === 'wallet' ? seen.due : 0)
    // Always ask when the user gives cards away: the list of cards may be scrolled out of sight.
    if (!accepted.value || seen.given) {
      const wallet = fromWallet > 0 ? { title: '余额支付', amount: inYuan(fromWallet) } : undefined
      if (!(await askToAgree(tradeAgreement, wallet, seen.given))) return
      accepted.value = true
    }
    const canContinue = () => !page.isClosed && isBillUnchanged(seen, readBill())
    showLoading('加载中...', { mask: true })
    // Check the balance first: no order must be created that the wallet can't pay.
    const isReady = (payChannel !== 'wallet' || (await balance.covers(fromWallet))) && (await options.prepare(canContinue))
    hideLoading()
    if (!isReady || !canContinue()) return
    // When nothing is left to pay, any payment method will do.
    await send(payChannel ?? channels.value[0] ?? 'ALIPAY')
  })

  return reactive({
    channels,
    chosen: computed({
      get: () => chosen.value,
      set(channel) {
        chosen.value = channel
        choices.keep({ channel })
      },
    }),
    accepted,
    balance,
    get bill() {
      return options.bill()
    },
    pay,
    checkOrder: check.checkOrder,
    /** While true, the bill and the payment method must not change. */
    get busy() {
      return pay.busy || check.busy
    },
    /** The address is loading. */
    get isAddressLoading() {
      return options.needsAddress() && options.address.isLoading.value
    },
  })
}

export type Paying = ReturnType<typeof usePaying>
