import { useRecord } from '@/components/page/useRecord'
import { usePage } from '@/platform/pages'
import type { LoadOptions, Loaded } from '@/serve/operation'
import { createSingleFlight } from '@/utils/timing'
import type { WithdrawType } from './payout'
import { usePayout } from './usePayout'

interface MoneyOptions<Data> {
  read: (loadOptions: LoadOptions) => Loaded<Data>
  /** What of it the page is about, in fen. */
  balanceOf: (data: Data) => number | undefined
  /** What can be taken out, if that is less. */
  withdrawableOf?: (data: Data) => number | undefined
  /** Any amount leads to the form, which refuses small ones itself. */
  any?: boolean
  /** The form that takes money out. */
  openForm: (withdrawType: WithdrawType) => Promise<unknown>
}

/** A wallet or a deposit: what is in it, and the way to take it out. */
export function useMoney<Data extends object>({ read, balanceOf, withdrawableOf = balanceOf, any, openForm }: MoneyOptions<Data>) {
  const page = usePage()
  const payout = usePayout(page)
  const account = useRecord({ load: read })

  const amountOf = (part: (data: Data) => number | undefined) => account.data && (part(account.data) ?? 0)

  const withdraw = createSingleFlight(async () => {
    const way = await payout.startWithdrawal({ balance: amountOf(balanceOf), withdrawable: amountOf(withdrawableOf), any })
    if (way !== undefined) await openForm(way)
  })

  return {
    payout,
    withdraw,
    reload: account.reload,
    /** In fen; nothing while nobody knows it: that is no 0. */
    amountOf,
    get balance() {
      return amountOf(balanceOf)
    },
    /** Nobody knows the balance, and it is not on its way either. */
    get hasFailed() {
      return account.state === 'failed' || account.state === 'missing'
    },
  }
}

/** What its page draws. */
export type Money = Pick<ReturnType<typeof useMoney>, 'balance' | 'hasFailed' | 'withdraw' | 'reload'>
