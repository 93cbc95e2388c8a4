import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { dataOf, isRateLimited, isUnanswered, type Reply } from '@/serve/operation'
import type { FeeDetail } from '@/serve/order'

interface ChosenVouchers {
  areChosen: () => boolean
  drop: () => void
}

/** The fees of the current choices. Only the newest response counts: older ones can have another price. */
export function useFees(ask: (withVouchers: boolean) => Reply<FeeDetail>, vouchers?: ChosenVouchers) {
  let newestId = 0
  const fees = shallowReactive({
    /** The last fees, also while new ones load; undefined before the first response and after a failure. */
    detail: undefined as FeeDetail | undefined,
    state: 'reading' as 'reading' | 'known' | 'failed',
    async compute() {
      const requestId = ++newestId
      fees.state = 'reading'
      let reply = await ask(true)
      if (requestId !== newestId) return
      if (vouchers?.areChosen() && !dataOf(reply) && !isUnanswered(reply) && !isRateLimited(reply)) {
        // A voucher may have been used elsewhere: try without vouchers. If that works, they were the cause.
        const plain = await ask(false)
        if (requestId !== newestId) return
        if (dataOf(plain)) {
          reply = plain
          vouchers.drop()
          toast('抵用券已失效，请重新选择', { duration: 3000 })
        }
      }
      fees.setDetail(dataOf(reply))
      if (isUnanswered(reply)) toast('网络异常，请重试')
    },
    setDetail(detail: FeeDetail | undefined) {
      const isKnown = detail?.payAmount !== undefined
      fees.detail = isKnown ? detail : undefined
      fees.state = isKnown ? 'known' : 'failed'
    },
  })
  return fees
}

export type Fees = ReturnType<typeof useFees>
