import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { dataOf, isUnanswered, type Reply } from '@/serve/operation'
import type { FeeDetail } from '@/serve/order'

/** What the present choice costs. Nothing can be paid before the newest answer is here: an older one has another price. */
export function useFees(ask: () => Reply<FeeDetail>) {
  let last = 0
  const fees = shallowReactive({
    /** While a new answer is on its way, what the last choice cost; nothing before the first one, and after a failure. */
    detail: undefined as FeeDetail | undefined,
    state: 'reading' as 'reading' | 'known' | 'failed',
    async compute() {
      const own = ++last
      fees.state = 'reading'
      const reply = await ask()
      if (own !== last) return
      fees.take(dataOf(reply))
      if (isUnanswered(reply)) toast('网络异常，请重试')
    },
    take(detail: FeeDetail | undefined) {
      const isKnown = detail?.payAmount !== undefined
      fees.detail = isKnown ? detail : undefined
      fees.state = isKnown ? 'known' : 'failed'
    },
  })
  return fees
}

export type Fees = ReturnType<typeof useFees>
