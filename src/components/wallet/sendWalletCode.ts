import { walletApi } from '@/serve/wallet'
import { openCaptcha } from '@/utils/captcha'

export type WalletCode = 'withdraw' | 'openWalletSms' | 'chgBankCard'

/** A code to the user's phone, which confirms what is done with money. */
export async function sendWalletCode(codeType: WalletCode) {
  const reply = await walletApi.getSmsCode({ codeType })
  if (reply?.resultCode === 429) openCaptcha()
  return reply
}
