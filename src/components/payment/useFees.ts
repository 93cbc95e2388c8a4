import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { isUnanswered, type Reply } from '@/serve/operation'
import type { FeeDetail } from '@/serve/order'
import { inYuan } from './payLines'

/** What the present choice costs. Nothing can be paid before the newest answer is here: an older one has another price. */
export function useFees(ask: () => Reply<FeeDetail>) {
  let last = 0
  const fees = shallowReactive({
    detail: {} as FeeDetail,
    state: 'reading' as 'reading' | 'known' | 'failed',
    async compute() {
      const own = ++last
      fees.state = 'reading'
      const reply = await ask()
      if (own !== last) return undefined
      if (reply?.resultCode === 200 && reply.data) fees.take(reply.data)
      else fees.state = 'failed'
      return reply
    },
    take(detail: FeeDetail) {
      fees.detail = detail
      fees.state = fees.detail.payAmount === undefined ? 'failed' : 'known'
    },
    /** Asked just before something is paid: whether it still costs what the payer has seen, in fen. If not, they see the new price first. */
    async isStill(shown: number | undefined): Promise<boolean> {
      const reply = await fees.compute()
      const { payAmount } = fees.detail
      if (fees.state === 'known' && payAmount === shown) return true
      holdTaps()
      if (fees.state === 'known' && payAmount !== undefined) toast(`应付金额已变为 ${inYuan(payAmount)}，请核对后再支付`, { duration: 3000 })
      else if (isUnanswered(reply)) toast('网络异常，请重试')
      return false
    },
  })
  return fees
}

export type Fees = ReturnType<typeof useFees>
