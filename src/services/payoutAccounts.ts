import { pageOptions } from '@/serve/request'
import { ref } from 'vue'
import { on } from '@/platform/events'
import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** They were read since the user signed in, or the app started. */
const areKnown = ref(false)
on('accountReset', () => (areKnown.value = false))

/** Until then no account is not "none". */
export const areAliPayAccountsKnown = () => areKnown.value

/** Reads to which Alipay accounts the user's money can go. True when they were read. */
export async function loadAliPayAccounts(loadOptions = pageOptions): Promise<boolean> {
  const me = currentUserId()
  const reply = await walletApi.getAccountAliPayInfoList({}, loadOptions)
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  useUserStore().setAliPayAccounts(Array.isArray(reply.data) ? reply.data : [])
  areKnown.value = me !== 0
  return true
}
