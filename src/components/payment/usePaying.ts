import { computed, reactive, ref } from 'vue'
import { askToAgree } from '@/components/form/askToAgree'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { ApiResponse, Reply } from '@/serve/operation'
import type { PayChannel, PayLaunchInfo } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { settings } from '@/settings'
import { createSingleFlight } from '@/utils/timing'
import { isStill, type Bill } from './bill'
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
  /** For auctions: the page to come back to from signing the contract. */
  contractLeadsBack: () => string | undefined
  /** Whether the cards travel, and where to. */
  needsAddress: () => boolean
  address: PayAddress
  /** As the page shows it now. */
  bill: () => Bill | undefined
  /**
   * Reads anew what the bill comes from, and makes an order that does not exist yet. Before that it asks `mayGoOn`: the
   * payer may have gone back, or not have seen the bill as it is then, which they are told. False when there is nothing to pay.
   */
  prepare: (mayGoOn: () => boolean) => Promise<boolean>
  send: (how: { payChannel: PayChannel; redirectUrl: string }) => Reply<PayLaunchInfo>
  refused: (reply: ApiResponse<PayLaunchInfo> | undefined) => unknown
  /** Where a payer's app leads back to. */
  resultPage: () => string
}

/** From the tap on "pay" to a paid order: one payment at a time, and none before it is known what became of the last one. */
export function usePaying(options: PayingOptions) {
  const page = usePage()
  const choices = usePayChoices()
  const { channels, chosen } = usePayChannels(choices.kept().channel)
  const accepted = ref(false)
  const balance = useBalance()
  const check = usePaymentCheck(options)

  const send = createMoneyAction<PayChannel, PayLaunchInfo>({
    name: '支付',
    // However it was paid, the order is.
    content: () => '',
    async send(payChannel) {
      showLoading('加载中...', { mask: true })
      const reply = await options.send({ payChannel, redirectUrl: payChannel === 'AGGPAY' ? settings.payResultPage : '' })
      hideLoading()
      if (reply?.resultCode !== 500 || reply.message) return reply
      // Refused without a word, which is no lost reply: most often for its address.
      if (options.needsAddress()) return { ...reply, message: '地址' }
      toast('支付失败，请稍后重试')
      return { ...reply, message: '支付失败' }
    },
    async hasHappened() {
      const found = await options.isPaid(options.orderNo())
      // Its end is told where payments are looked up.
      return found === 'closed' || found
    },
    async done(info, payChannel) {
      const orderNo = options.orderNo()
      if (info?.payUrl) await check.handOver(orderNo, info, { payChannel, resultPage: options.resultPage() })
      // Nothing was left to pay, or the wallet has paid.
      else await check.read(orderNo)
    },
    undone: options.refused,
  })

  function readBill(): Bill | undefined {
    const bill = options.bill()
    return bill && { ...bill, to: options.needsAddress() && options.address.address.value }
  }

  const pay = createSingleFlight(async () => {
    // As it was when the user tapped: the list of channels may still come, and choose another.
    const payChannel = chosen.value
    const seen = readBill()
    if (!seen || check.busy || !(await check.isOpen())) return
    const leadBack = options.contractLeadsBack()
    if (leadBack && !(await passContractGate(page, leadBack))) return
    if (!payChannel && seen.due > 0) return toast('请选择支付方式')
    if (options.needsAddress() && !options.address.address.value?.addressId) return toast('请选择收货地址')
    const fromWallet = seen.fromBalance + (payChannel === 'wallet' ? seen.due : 0)
    // Cards that are given away may stand below the fold: they are named even if the agreement is ticked.
    if (!accepted.value || seen.given) {
      const wallet = fromWallet > 0 ? { title: '余额支付', amount: inYuan(fromWallet) } : undefined
      if (!(await askToAgree(tradeAgreement, wallet, seen.given))) return
      accepted.value = true
    }
    const mayGoOn = () => !page.isClosed && isStill(seen, readBill())
    showLoading('加载中...', { mask: true })
    // No order is made for a wallet that can't pay it.
    const isReady = (payChannel !== 'wallet' || (await balance.covers(fromWallet))) && (await options.prepare(mayGoOn))
    hideLoading()
    if (!isReady || !mayGoOn()) return
    // Where nothing is to be paid, any will do.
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
    read: check.read,
    /** What is paid, and how, must stay as it is. */
    get busy() {
      return pay.busy || check.busy
    },
    /** It is not known yet where the cards go. */
    get waits() {
      return options.needsAddress() && options.address.isReading.value
    },
  })
}

export type Paying = ReturnType<typeof usePaying>
