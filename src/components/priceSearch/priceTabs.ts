import { Market } from '@/components/card/soldCard'

/** Sales of a market; without one the cards of the catalogue. */
export interface PriceTab {
  name: string
  market?: Market
}

export const tradeTabs: readonly PriceTab[] = [
  { name: '国外交易', market: Market.overseas },
  { name: '国内交易', market: Market.home },
]
export const catalogueTab: PriceTab = { name: 'Checklist' }
