import type { CardPriceItem } from '@/serve/home'
import type { SoldTradeRecord } from '@/serve/card'

/** Overseas prices are in US dollars, those at home in yuan. */
export const Market = { overseas: 0, home: 1 } as const
export type Market = (typeof Market)[keyof typeof Market]

/** Of a row of the checklist: some backends leave out a 0, which means overseas. */
export const marketOf = ({ tradePosition = 0 }: { tradePosition?: number }): Market => readMarket(Number(tradePosition))

/** Of a page's query, or a record: what names none was sold at home. */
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

/** Where a card was sold: its name, and its logo if there is one. Nothing where nobody knows. */
export function platformOf({ platform = '', id }: Pick<SoldTradeRecord, 'platform' | 'id'>): { name: string; logo?: string } | undefined {
  const logo = logos.find(([name]) => name.test(platform))?.[1] ?? (platform === 'ts' || String(id).includes('ts') ? 'tessa' : undefined)
  if (logo) return { name: logo === 'tessa' ? 'Tessaro' : platform, logo: `/static/image/${logo}.png` }
  return platform && platform !== 'k' ? { name: platform } : undefined
}

/** Its auction still runs: the price and the end are not the last ones. */
export const isAuctioned = ({ auctionEnd, auction, isAuction, sold_date: soldAt, soldDate }: SoldTradeRecord) =>
  Boolean(auctionEnd || auction || isAuction) && !soldAt && !soldDate

/** Object key or address of its picture. */
export const soldPicture = ({ image, imageUrl, img, imgOss }: Partial<SoldTradeRecord>) => image || imageUrl || img || imgOss

export const pricePicture = ({ img, image }: CardPriceItem) => img || image
