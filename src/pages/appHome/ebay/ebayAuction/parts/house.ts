import { hasStarted } from '@/components/auction/ownAuction'
import type { AuctionDetail } from '@/serve/auction'
import { SaleStatus } from '@/serve/records/order'
import { serverNow } from '@/utils/clock'
import { getUsdPrice } from '@/utils/money'

// Price and link of an auction at an outside auction house.

interface KnownPrice {
  /** In yuan. */
  price?: number | string
  usdPrice?: number | string
}

/** The price in dollars: from the first of `known` with the same price in yuan, or else converted. */
export function houseDollars(
  { price, usdRate }: Pick<AuctionDetail, 'price' | 'usdRate'>,
  known: readonly (KnownPrice | undefined)[],
): number {
  const source = known.find((other) => Number(other?.price) === Number(price) && Number(other?.usdPrice) > 0)
  return getUsdPrice({ price, usdRate, usdPrice: source?.usdPrice })
}

const links = {
  /** Bidding has not begun. */
  announced: { label: '查看链接', isOpen: false },
  over: { label: '已结束', isOpen: false },
  open: { label: '查看链接', isOpen: true },
} as const

/** The link to the auction's page at its house; undefined when there is none. `announced`: the page was opened before bidding had begun. */
export function houseLink(auction: AuctionDetail, { isOver, announced }: { isOver: boolean; announced: boolean }, now = serverNow()) {
  if (announced || !hasStarted(auction, now)) return links.announced
  if (isOver) return links.over
  return auction.ebayItemUrl && (auction.orderStatus ?? SaleStatus.open) < SaleStatus.shipped ? links.open : undefined
}
