import { useRecord } from '@/components/page/useRecord'
import { usePage } from '@/platform/pages'
import type { LoadOptions, Loaded } from '@/serve/operation'
import { createSingleFlight } from '@/utils/timing'
import type { WithdrawType } from './payout'
import { usePayout } from './usePayout'

interface MoneyOptions<Data> {
  read: (loadOptions: LoadOptions) => Loaded<Data>
  /** The page's balance in fen. */
  balanceOf: (data: Data) => number | undefined
  /** The amount available for withdrawal, if less than the balance. */
  withdrawableOf?: (data: Data) => number | undefined
  /** Opens the form for any amount. The form checks the minimum itself. */
  skipsMinimum?: boolean
  /** Opens the withdrawal form. */
  openForm: (withdrawType: WithdrawType) => Promise<unknown>
}

/** The balance of a wallet or deposit, and its withdrawal. */
export function useMoney<Data extends object>({ read, balanceOf, withdrawableOf = balanceOf, skipsMinimum, openForm }: MoneyOptions<Data>) {
  const page = usePage()
  const payout = usePayout(page)
  const account = useRecord({ load: read })

  const amountOf = (part: (data: Data) => number | undefined) => account.data && (part(account.data) ?? 0)

  const withdraw = createSingleFlight(async () => {
    const way = await payout.startWithdrawal({ balance: amountOf(balanceOf), withdrawable: amountOf(withdrawableOf), skipsMinimum })
    if (way !== undefined) await openForm(way)
  })

  return {
    payout,
    withdraw,
    reload: account.reload,
    /** In fen; undefined while unknown. Never treat unknown as 0. */
    amountOf,
    get balance() {
      return amountOf(balanceOf)
    },
    /** The balance failed to load. */
    get hasFailed() {
      return account.state === 'failed' || account.state === 'missing'
    },
  }
}

/** The fields that `MoneyPage` needs. */
export type Money = Pick<ReturnType<typeof useMoney>, 'balance' | 'hasFailed' | 'withdraw' | 'reload'>
