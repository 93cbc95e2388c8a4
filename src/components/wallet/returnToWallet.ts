import type { Moves } from '@/platform/pages'
import { isPageBelow } from '@/services/returnTo'

/** The second page is the wallet of brokers with locked commission. */
const wallets = ['/pages/my/wallet/index', '/pages/my/wallet/invoiceIndex']

/** Goes back to the wallet page, closing at most one page in between. Replaces the current page when the wallet isn't open beneath. */
export async function returnToWallet(page: Moves): Promise<void> {
  const depth = [1, 2].find((count) => wallets.some((wallet) => isPageBelow(wallet, {}, count)))
  if (depth) await page.back(depth)
  else await page.replace('/pages/my/wallet/index')
}
