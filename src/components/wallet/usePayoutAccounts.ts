import { useFollowing } from '@/components/page/useFollowing'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'

/** Reads the accounts that the user's money can be paid out to, and again when they may have changed: on the page above, or on another phone. */
export function usePayoutAccounts() {
  const look = useFollowing(async (loadOptions) => {
    const [card, hasAliPay] = await Promise.all([loadSignedInUser(loadOptions), loadAliPayAccounts(loadOptions)])
    return card === 200 && hasAliPay
  })
  void look()
  return look
}
