import type { Moves } from '@/platform/pages'
import { hasGiftPassword } from '@/services/profile'

export const giftPasswordPage = '/pages/my/transferCardCabinet/giftCardsRecords/setGiftPwd'

/** Calls `give` if the user has a password for gifts. Otherwise opens the page to set one. */
export async function withGiftPassword(page: Moves, give: () => unknown) {
  const isSet = await hasGiftPassword()
  if (isSet) give()
  else if (isSet === false) await page.open(giftPasswordPage)
}
