import { pageOptions } from '@/serve/request'
import { ref } from 'vue'
import { on } from '@/platform/events'
import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** True when the accounts were loaded since the start or the last change of account. */
const areKnown = ref(false)
on('accountReset', () => (areKnown.value = false))

/** While false, an empty list means "not loaded", not "none". */
export const areAliPayAccountsKnown = () => areKnown.value

/** Loads the user's Alipay accounts for withdrawals. Returns true on success. */
export async function loadAliPayAccounts(loadOptions = pageOptions): Promise<boolean> {
  const me = currentUserId()
  const reply = await walletApi.getAccountAliPayInfoList({}, loadOptions)
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  useUserStore().setAliPayAccounts(Array.isArray(reply.data) ? reply.data : [])
  areKnown.value = me !== 0
  return true
}
