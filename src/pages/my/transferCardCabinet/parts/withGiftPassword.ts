import type { Moves } from '@/platform/pages'
import { hasGiftPassword } from '@/services/profile'

export const giftPasswordPage = '/pages/my/transferCardCabinet/giftCardsRecords/setGiftPwd'

/** Gifts need a password of their own: it is set first. */
export async function withGiftPassword(page: Moves, give: () => unknown) {
  const isSet = await hasGiftPassword()
  if (isSet) give()
  else if (isSet === false) await page.open(giftPasswordPage)
}
