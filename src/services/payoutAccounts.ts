import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** Reads to which Alipay accounts the user's money can go. True when they were read. */
export async function loadAliPayAccounts(): Promise<boolean> {
  const me = currentUserId()
  const reply = await walletApi.getAccountAliPayInfoList({}, { hideLoading: true })
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  useUserStore().setAliPayAccounts(Array.isArray(reply.data) ? reply.data : [])
  return true
}
