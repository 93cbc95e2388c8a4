import { createHeart } from '@/components/card/createHeart'
import { usePage } from '@/platform/pages'
import type { LiveAuction } from './useLiveAuction'
import type { AuctionReminder } from './useReminder'

/** The favourite mark of the auctioned card. Changes are reported to the page that opened this one. */
export function useAuctionHeart(live: LiveAuction, reminder: AuctionReminder) {
  const page = usePage()
  return createHeart({
    card: () => live.card.data && { itemId: live.card.data.cabinetId, isFavorite: live.card.data.isFavorite },
    changed(isFavorite) {
      live.card.update({ isFavorite })
      page.opener.emit('isEditCollect', { isFavorite })
    },
    settled: reminder.followFavourite,
  })
}
