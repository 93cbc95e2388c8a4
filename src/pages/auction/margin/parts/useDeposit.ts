import { computed, ref } from 'vue'
import { ask } from '@/components/auction/ask'
import { auctionApi, type AuctionDetail } from '@/serve/auction'
import { multiplyDecimal } from '@/utils/money'
import { createSingleFlight, sleep } from '@/utils/timing'

/** `unread`: the balance did not come; `unknown`: a payment was sent, and nobody can say yet what became of it. */
export type DepositState = 'reading' | 'unread' | 'topUp' | 'pay' | 'unknown'

export const depositLabels: Record<DepositState, string> = {
  reading: '正在读取余额...',
  unread: '重新读取余额',
  topUp: '去充值',
  pay: '支付保证金',
  unknown: '查询支付结果',
}

/** The deposit that one auction asks for, paid from what the user keeps with the platform for this. `paid` is called once. */
export function useDeposit({ auctionItemId, minMargin = 0 }: Pick<AuctionDetail, 'auctionItemId' | 'minMargin'>, paid: () => void) {
  /** Fen. */
  const balance = ref<number>()
  const isReading = ref(true)
  const isUnknown = ref(false)
  const note = ref('')

  async function readBalance() {
    isReading.value = true
    const reply = await ask(auctionApi.getMarginBalance())
    if (reply?.resultCode === 200) balance.value = reply.data.marginBalance ?? 0
    isReading.value = false
  }

  /** The auction itself knows whether its deposit is there. A payment on its way may need a moment. */
  async function readResult() {
    isUnknown.value = true
    note.value = '网络超时，支付结果未知，正在查询...'
    let isAnswered = false
    for (let attempt = 0; attempt < 3; attempt++) {
      if (attempt > 0) await sleep(1000)
      const reply = await ask(auctionApi.getAuctionDetail({ auctionId: auctionItemId }))
      if (reply?.resultCode !== 200) continue
      if (!reply.data.isNeedPayMargin) return paid()
      isAnswered = true
    }
    isUnknown.value = !isAnswered
    note.value = isAnswered ? '暂未查到这笔支付，请核对余额后再试' : '暂时无法确认支付结果，请检查网络后查询，无需重复支付'
    if (isAnswered) await readBalance()
  }

  async function sendPayment() {
    note.value = ''
    const reply = await ask(auctionApi.payMargin({ auctionItemId }))
    if (!reply) await readResult()
    else if (reply.resultCode === 200) paid()
    else await readBalance()
  }

  const state = computed<DepositState>(() => {
    if (isUnknown.value) return 'unknown'
    if (balance.value === undefined) return isReading.value ? 'reading' : 'unread'
    return balance.value >= multiplyDecimal(minMargin, 100) ? 'pay' : 'topUp'
  })

  const pay = createSingleFlight(sendPayment)
  const check = createSingleFlight(readResult)

  return { balance, note, state, readBalance, pay, check, isBusy: computed(() => pay.busy || check.busy) }
}
