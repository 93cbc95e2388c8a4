import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'

/** Fetches the present rate. The last one known stays when none comes. */
export async function loadDollarRate(): Promise<void> {
  const reply = await walletApi.getExchangeRate({ hideLoading: true })
  const rate = Number(reply?.data?.usdCnyRate)
  if (reply?.resultCode === 200 && rate > 0) useUserStore().setExchangeRateLive(rate)
}

/** Yuan for one US dollar: the present rate, else the configured one; 0 while neither is known. For `toDollars` and `toYuan`. */
export const dollarRate = (): number => useUserStore().exchangeRateLive || useUserStore().exchangeRate || 0
