import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'

/** Keeps the user's withdrawal accounts up to date. They can change on other pages and phones. Returns a function that refreshes them. */
export function usePayoutAccounts() {
  const refresh = useAutoRefresh(async (loadOptions) => {
    const [card, hasAliPay] = await Promise.all([loadSignedInUser(loadOptions), loadAliPayAccounts(loadOptions)])
    return card === 200 && hasAliPay
  })
  void refresh()
  return refresh
}
