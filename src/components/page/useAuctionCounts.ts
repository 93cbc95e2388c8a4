import { refreshAuctionBadge } from '@/services/badges'
import { useFollowing } from './useFollowing'

/** For pages that show how many of the user's auctions, offers and orders wait: the counts follow, and agree with the lists beside them. */
export const useAuctionCounts = () => void useFollowing(refreshAuctionBadge, { live: () => true })()
