import { ref } from 'vue'
import { orderApi } from '@/serve/order'
import { formatThousands } from '@/utils/money'

/** What the wallet holds, said beside it. */
export function useBalance() {
  /** Fen. */
  const balance = ref<number>()

  async function load() {
    const reply = await orderApi.getBalance(undefined, { hideLoading: true })
    if (reply?.resultCode === 200 && reply.data) balance.value = reply.data.availableBalance ?? 0
  }
  void load()

  return {
    /** Fen; nothing until it is known. */
    fen: balance,
    /** `due`: fen that it has to cover. */
    nameFor(due: number): string {
      if (balance.value === undefined) return '余额支付'
      return `余额支付(${balance.value >= due ? formatThousands(balance.value / 100) : '余额不足'})`
    },
  }
}
