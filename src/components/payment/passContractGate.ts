import { confirm } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { isLimited } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/**
 * Auctions are paid under a contract that the buyer signs once. True when the payment can go on: who can't be asked
 * to sign is judged by the backend. `leadBack`: the page to show after signing.
 */
export async function passContractGate(page: Moves, leadBack: string): Promise<boolean> {
  if (String(useUserStore().appKVConfig.openFascUserBuyer) !== '1') return true
  const profile = await userApi.getOtherUserInfo(currentUserId())
  if (profile?.data?.actorOpenId) return true
  const reply = isLimited(profile) ? profile : await userApi.verifyFascUrl()
  // The captcha lies over the page; the user pays again after it.
  if (isLimited(reply)) return false
  const address = reply?.resultCode === 200 ? reply.data : undefined
  if (typeof address !== 'string' || !address) return true
  if (await confirm({ content: '请您签署《Morrowfen委托合同》以达成竞价事项' }))
    await page.open('/pages/order/webView/index', { src: address, page: leadBack })
  return false
}
