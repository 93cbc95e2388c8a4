import { Market } from '@/components/card/soldCard'

/** A tab with the sales of a market. Without a `market` it shows catalogue cards. */
export interface PriceTab {
  name: string
  market?: Market
}

export const tradeTabs: readonly PriceTab[] = [
  { name: '国外交易', market: Market.overseas },
  { name: '国内交易', market: Market.home },
]
export const catalogueTab: PriceTab = { name: 'Checklist' }
