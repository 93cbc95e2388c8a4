import type { CardPriceItem } from '@/serve/home'
import type { SoldTradeRecord } from '@/serve/card'

/** Where a card was sold. Overseas prices are in US dollars, prices at home in yuan. */
export const Market = { overseas: 0, home: 1 } as const
export type Market = (typeof Market)[keyof typeof Market]

/** The market of a checklist row. Some backends omit `tradePosition` when it is 0, overseas. */
export const marketOf = ({ tradePosition = 0 }: { tradePosition?: number }): Market => readMarket(Number(tradePosition))

/** Reads the market from a page's query or a record. Missing values mean "home". */
export const readMarket = (value: unknown): Market => (value === Market.overseas ? Market.overseas : Market.home)

export const marketNames = ['国外', '国内'] as const

const logos: readonly (readonly [name: RegExp, picture: string])[] = [
  [/^ebay$/i, 'ebayItem'],
  [/^pwcc$/i, 'pwcc'],
  [/^alt$/i, 'alt'],
  [/^goldin$/i, 'goldin'],
  [/Fanatics/, 'fanatics'],
  [/Heritage/, 'heritage'],
]

/** Name and logo of the platform where a card was sold; undefined if unknown. */
export function platformOf({ platform = '', id }: Pick<SoldTradeRecord, 'platform' | 'id'>): { name: string; logo?: string } | undefined {
  const logo = logos.find(([name]) => name.test(platform))?.[1] ?? (platform === 'ts' || String(id).includes('ts') ? 'tessa' : undefined)
  if (logo) return { name: logo === 'tessa' ? 'Tessaro' : platform, logo: `/static/image/${logo}.png` }
  return platform && platform !== 'k' ? { name: platform } : undefined
}

/** True while the auction is running: price and end can still change. */
export const isAuctioned = ({ auctionEnd, auction, isAuction, sold_date: soldAt, soldDate }: SoldTradeRecord) =>
  Boolean(auctionEnd || auction || isAuction) && !soldAt && !soldDate

/** Object key or URL of the picture. */
export const soldPicture = ({ image, imageUrl, img, imgOss }: Partial<SoldTradeRecord>) => image || imageUrl || img || imgOss

export const pricePicture = ({ img, image }: CardPriceItem) => img || image
