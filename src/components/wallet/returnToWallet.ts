import type { Moves } from '@/platform/pages'
import { isPageBelow } from '@/services/returnTo'

/** Brokers can have the second page. */
const wallets = ['/pages/my/wallet/index', '/pages/my/wallet/invoiceIndex']

/** Goes back to the wallet page, skipping one page in between. Replaces the current page when the wallet isn't open beneath. */
export async function returnToWallet(page: Moves): Promise<void> {
  const depth = [1, 2].find((count) => wallets.some((wallet) => isPageBelow(wallet, {}, count)))
  if (depth) await page.back(depth)
  else await page.replace('/pages/my/wallet/index')
}
