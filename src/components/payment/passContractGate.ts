import { confirm } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { isRateLimited } from '@/serve/operation'
import { userApi, type UserProfile } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** Contracts that a user signs once. Only required while `key` is "1" in the configuration. */
const contracts = {
  /** Required for paying auctions. */
  payment: {
    key: 'openFascUserBuyer',
    isSigned: ({ actorOpenId }: UserProfile) => Boolean(actorOpenId),
    askAddress: userApi.verifyFascUrl,
    question: '请您签署《Morrowfen委托合同》以达成竞价事项',
  },
  offer: {
    key: 'needSignOfferContract',
    isSigned: ({ isSignOfferContract }: UserProfile) => Boolean(isSignOfferContract),
    askAddress: userApi.verifyQuotecUrl,
    question: '请您签署报价合同后再报价',
  },
} as const

/**
 * Returns true when the contract is signed or not required, and otherwise offers to sign it. Also returns true when the signing page
 * isn't available: the backend then decides. `returnRoute`: the route to open after signing.
 */
export async function passContractGate(page: Moves, returnRoute: string, name: keyof typeof contracts = 'payment'): Promise<boolean> {
  const { key, isSigned, askAddress, question } = contracts[name]
  if (String(useUserStore().appKVConfig[key]) !== '1') return true
  const profile = await userApi.getOtherUserInfo(currentUserId())
  if (profile?.data && isSigned(profile.data)) return true
  const reply = isRateLimited(profile) ? profile : await askAddress()
  // The captcha is open: the user has to tap again afterwards.
  if (isRateLimited(reply)) return false
  const address = reply?.resultCode === 200 ? reply.data : undefined
  if (typeof address !== 'string' || !address) return true
  if (await confirm({ content: question })) await page.open('/pages/order/webView/index', { src: address, page: returnRoute })
  return false
}
