import { shallowReactive } from 'vue'
import type { Reply } from '@/serve/operation'
import type { FeeDetail } from '@/serve/order'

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
      if (own !== last) return
      if (reply?.resultCode === 200 && reply.data) fees.take(reply.data)
      else fees.state = 'failed'
    },
    take(detail: FeeDetail) {
      fees.detail = detail
      fees.state = fees.detail.payAmount === undefined ? 'failed' : 'known'
    },
  })
  return fees
}

export type Fees = ReturnType<typeof useFees>
