import type { Moves } from '@/platform/pages'
import { liesBeneath } from '@/services/returnTo'

/** Brokers may have the second one. */
const wallets = ['/pages/my/wallet/index', '/pages/my/wallet/invoiceIndex']

/** Back to the wallet from which the user came, also past the page that led here; one that doesn't lie beneath takes this page's place. */
export async function returnToWallet(page: Moves): Promise<void> {
  const depth = [1, 2].find((count) => wallets.some((wallet) => liesBeneath(wallet, {}, count)))
  if (depth) await page.back(depth)
  else await page.replace('/pages/my/wallet/index')
}
