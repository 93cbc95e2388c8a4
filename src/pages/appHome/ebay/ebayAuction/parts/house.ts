import { hasStarted } from '@/components/auction/ownAuction'
import type { AuctionDetail } from '@/serve/auction'
import { SaleStatus } from '@/serve/records/order'
import { serverNow } from '@/utils/clock'
import { getUsdPrice } from '@/utils/money'

// What the page of an auction at an outside house shows of it.

interface KnownPrice {
  /** Yuan. */
  price?: number | string
  usdPrice?: number | string
}

/** The price in dollars as the house says it, by whichever of them knows; converted when the price has moved on since. */
export function houseDollars(
  { price, usdRate }: Pick<AuctionDetail, 'price' | 'usdRate'>,
  known: readonly (KnownPrice | undefined)[],
): number {
  const said = known.find((other) => Number(other?.price) === Number(price) && Number(other?.usdPrice) > 0)
  return getUsdPrice({ price, usdRate, usdPrice: said?.usdPrice })
}

const links = {
  /** Nobody can bid yet. */
  announced: { label: '查看链接', isOpen: false },
  over: { label: '已结束', isOpen: false },
  open: { label: '查看链接', isOpen: true },
} as const

/** The way to the auction's page at its house; nothing where there is none. `announced`: as the row that opened it knew. */
export function houseLink(auction: AuctionDetail, { isOver, announced }: { isOver: boolean; announced: boolean }, now = serverNow()) {
  if (announced || !hasStarted(auction, now)) return links.announced
  if (isOver) return links.over
  return auction.ebayItemUrl && (auction.orderStatus ?? SaleStatus.open) < SaleStatus.shipped ? links.open : undefined
}
