import { createHeart } from '@/components/card/createHeart'
import { usePage } from '@/platform/pages'
import type { LiveAuction } from './useLiveAuction'
import type { AuctionReminder } from './useReminder'

/** The favourite mark of the auctioned card. The page that opened this one hears of it. */
export function useAuctionHeart(live: LiveAuction, reminder: AuctionReminder) {
  const page = usePage()
  return createHeart({
    card: () => live.card && { itemId: live.card.cabinetId, isFavorite: live.card.isFavorite },
    changed(isFavorite) {
      if (live.card) live.card = { ...live.card, isFavorite }
      page.opener.emit('isEditCollect', { isFavorite })
    },
    settled: reminder.followFavourite,
  })
}
