import { shallowRef } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { auctionApi } from '@/serve/auction'
import { userApi, type UserProfile } from '@/serve/user'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'
import { currentUserId, isSignedIn } from '@/utils/account'
import { addDecimal, centsToYuan } from '@/utils/money'

/** What the user is and has, read anew each time the tab shows. What gets no answer stays as it was. */
export function useOwnAccount() {
  const profile = shallowRef<UserProfile>()
  /** Yuan; nothing until it was read. */
  const deposit = shallowRef<string>()

  async function loadProfile() {
    const account = loadSignedInUser()
    // The app was closed in the middle of a sign-in: it does not know yet who this is.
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
