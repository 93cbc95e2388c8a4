import { computed, ref } from 'vue'
import { auctionApi, type AuctionDetail } from '@/serve/auction'
import { createMoneyAction } from '@/services/outcome'
import { multiplyDecimal } from '@/utils/money'

/** `unread`: the balance did not come; `unknown`: a payment was sent, and nobody can say yet what became of it. */
type DepositState = 'reading' | 'unread' | 'topUp' | 'pay' | 'unknown'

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

  async function readBalance() {
    isReading.value = true
    const reply = await auctionApi.getMarginBalance()
    if (reply?.resultCode === 200 && reply.data) balance.value = reply.data.marginBalance ?? 0
    isReading.value = false
  }

  const pay = createMoneyAction({
    name: '支付',
    send: () => auctionApi.payMargin({ auctionItemId }),
    /** The auction itself knows whether its deposit is there. */
    async hasHappened() {
      const reply = await auctionApi.getAuctionDetail({ auctionId: auctionItemId })
      return reply?.resultCode === 200 && reply.data ? !reply.data.isNeedPayMargin : undefined
    },
    done: paid,
    undone: readBalance,
  })

  const state = computed<DepositState>(() => {
    if (pay.unknown) return 'unknown'
    if (balance.value === undefined) return isReading.value ? 'reading' : 'unread'
    return balance.value >= multiplyDecimal(minMargin, 100) ? 'pay' : 'topUp'
  })

  return { balance, state, readBalance, pay }
}
