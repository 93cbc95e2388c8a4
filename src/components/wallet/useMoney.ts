import { ref, shallowRef } from 'vue'
import type { Moves } from '@/platform/pages'
import type { Reply } from '@/serve/operation'
import { createSingleFlight } from '@/utils/timing'
import type { WithdrawType } from './payout'
import { usePayout } from './usePayout'

interface MoneyOptions<Data> {
  read: () => Reply<Data>
  /** What of it the page is about, in fen. */
  balanceOf: (data: Data) => number | undefined
  /** What can be taken out, if that is less. */
  withdrawableOf?: (data: Data) => number | undefined
  /** Any amount leads to the form, which refuses small ones itself. */
  any?: boolean
  /** The form that takes money out. */
  openForm: (withdrawType: WithdrawType) => Promise<unknown>
}

/** A wallet or a deposit: what is in it, and the way to take it out. `load` it whenever its page shows. */
export function useMoney<Data extends object>(page: Moves, { read, balanceOf, withdrawableOf = balanceOf, any, openForm }: MoneyOptions<Data>) {
  const payout = usePayout(page)
  const data = shallowRef<Data>()
  const hasFailed = ref(false)

  async function loadBalance() {
    hasFailed.value = false
    const reply = await read()
    if (reply?.resultCode === 200 && reply.data) data.value = reply.data
    // What was read before still stands.
    else hasFailed.value = data.value === undefined
  }

  const amountOf = (part: (data: Data) => number | undefined) => data.value && (part(data.value) ?? 0)

  const withdraw = createSingleFlight(async () => {
    const way = await payout.startWithdrawal({ balance: amountOf(balanceOf), withdrawable: amountOf(withdrawableOf), any })
    if (way !== undefined) await openForm(way)
  })

  return {
    payout,
    withdraw,
    loadBalance,
    load: () => Promise.all([payout.load(), loadBalance()]),
    /** In fen; nothing while nobody knows it: that is no 0. */
    amountOf,
    get balance() {
      return amountOf(balanceOf)
    },
    get hasFailed() {
      return hasFailed.value
    },
  }
}
