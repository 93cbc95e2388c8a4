import { globalData } from './globalData'

// Rows hold the auction type as a number (`isDelayAuctionType`); pages use its name.

/** "ts" and "nation": ordinary auctions of the platform. "delay": late bids extend the auction. "": unknown. Others: external houses. */
type AuctionTypeName = 'ts' | 'nation' | 'delay' | 'ebay' | 'alt' | 'goldin' | ''

export const otherAuctionTypeList = [
  { key: 10, name: 'ebay', id: 10 },
  { key: 15, name: 'alt', id: 15 },
  { key: 16, name: 'goldin', id: 16 },
] as const

interface TypedRow {
  isDelayAuctionType?: number | string | null
}

export function getAuctionTypeName(row: TypedRow | null | undefined): AuctionTypeName {
  if (!row) return ''
  const type = row.isDelayAuctionType === undefined ? NaN : Number(row.isDelayAuctionType)
  if (Number.isNaN(type)) return 'ts'
  if (type >= 0 && type <= 9) return type === 1 ? 'delay' : 'nation'
  return otherAuctionTypeList.find(({ key }) => key === type)?.name ?? ''
}

/** True for auctions of external auction houses, which take the bids themselves. */
export function isOtherAuctionType(row: TypedRow | null | undefined): boolean
export function isOtherAuctionType(name: string, isName: true): boolean
export function isOtherAuctionType(value: TypedRow | string | null | undefined, isName = false): boolean {
  const type = isName || typeof value === 'string' ? value : getAuctionTypeName(value)
  return otherAuctionTypeList.some(({ name }) => name === type)
}

/** Auction types that a search includes by default. */
export function getSearchAuctionTypes(): number[] {
  const shown = globalData.isShowOtherAuctionType
  if (!shown) return [0, 1, ...otherAuctionTypeList.map(({ key }) => key)]
  const types = shown.split(',').filter((part) => part.trim() !== '')
  return types
    .map(Number)
    .filter((type) => !Number.isNaN(type))
    .sort((a, b) => a - b)
}
