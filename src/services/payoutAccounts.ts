import { ref } from 'vue'
import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** For whom they were read since the app started. */
const reader = ref(0)

/** Until then no account is not "none". */
export const areAliPayAccountsKnown = () => reader.value !== 0 && reader.value === currentUserId()

/** Reads to which Alipay accounts the user's money can go. True when they were read. */
export async function loadAliPayAccounts(): Promise<boolean> {
  const me = currentUserId()
  const reply = await walletApi.getAccountAliPayInfoList({}, { hideLoading: true })
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  useUserStore().setAliPayAccounts(Array.isArray(reply.data) ? reply.data : [])
  reader.value = me
  return true
}
