import { walletApi } from '@/serve/wallet'
import { useUserStore } from '@/store/user'

/** Loads the current exchange rate. After a failure, the last known rate stays. */
export async function loadDollarRate(): Promise<void> {
  const reply = await walletApi.getExchangeRate({ hideLoading: true })
  const rate = Number(reply?.data?.usdCnyRate)
  if (reply?.resultCode === 200 && rate > 0) useUserStore().setExchangeRateLive(rate)
}

/** Yuan per US dollar: the current rate, else the configured one, else 0. For `toDollars` and `toYuan`. */
export const dollarRate = (): number => useUserStore().exchangeRateLive || useUserStore().exchangeRate || 0
