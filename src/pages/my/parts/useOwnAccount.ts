import { shallowRef } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { auctionApi } from '@/serve/auction'
import { userApi, type UserProfile } from '@/serve/user'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'
import { currentUserId, isSignedIn } from '@/utils/account'
import { addDecimal, centsToYuan } from '@/utils/money'

/** The user's profile and deposit, reloaded each time the tab shows. A failed request keeps the previous values. */
export function useOwnAccount() {
  const profile = shallowRef<UserProfile>()
  /** In yuan; undefined until loaded. */
  const deposit = shallowRef<string>()

  async function loadProfile() {
    const account = loadSignedInUser()
    // The user's id is missing if the app was closed during a sign-in.
    if (!currentUserId()) await account
    const reply = currentUserId() ? await userApi.getOtherUserInfo(currentUserId()) : undefined
    if (reply?.resultCode === 200 && reply.data) profile.value = reply.data
  }

  const loadDeposit = useAutoRefresh(async (loadOptions) => {
    if (!isSignedIn()) return true
    const reply = await auctionApi.getMarginBalance(undefined, loadOptions)
    if (reply?.resultCode !== 200 || !reply.data) return false
    const { marginBalance, marginOffer } = reply.data
    deposit.value = centsToYuan(addDecimal(marginBalance ?? 0, marginOffer ?? 0))
    return true
  })

  void loadDeposit()

  return {
    profile,
    deposit,
    load() {
      void loadAliPayAccounts()
      void loadProfile()
    },
  }
}
