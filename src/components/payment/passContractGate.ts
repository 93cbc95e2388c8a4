import { confirm } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { isLimited } from '@/serve/operation'
import { userApi, type UserProfile } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** Each is signed once, and asked for only while its `key` of the configuration is "1". */
const contracts = {
  /** Auctions are paid under it. */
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
 * True when the user can go on: who can't be asked to sign is judged by the backend. `leadBack`: the page to show
 * after signing.
 */
export async function passContractGate(page: Moves, leadBack: string, name: keyof typeof contracts = 'payment'): Promise<boolean> {
  const { key, isSigned, askAddress, question } = contracts[name]
  if (String(useUserStore().appKVConfig[key]) !== '1') return true
  const profile = await userApi.getOtherUserInfo(currentUserId())
  if (profile?.data && isSigned(profile.data)) return true
  const reply = isLimited(profile) ? profile : await askAddress()
  // The captcha lies over the page; the user taps again after it.
  if (isLimited(reply)) return false
  const address = reply?.resultCode === 200 ? reply.data : undefined
  if (typeof address !== 'string' || !address) return true
  if (await confirm({ content: question })) await page.open('/pages/order/webView/index', { src: address, page: leadBack })
  return false
}
