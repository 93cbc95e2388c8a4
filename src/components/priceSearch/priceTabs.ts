import type { Market } from '@/components/card/soldCard'

/** Sales of a market; without one the cards of the catalogue. */
export interface PriceTab {
  name: string
  market?: Market
}

export const tradeTabs: readonly PriceTab[] = [{ name: '国外交易', market: 0 }, { name: '国内交易', market: 1 }]
export const catalogueTab: PriceTab = { name: 'Checklist' }
