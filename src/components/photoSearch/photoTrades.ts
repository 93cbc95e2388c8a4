import type { ListSort } from '@/components/list/listSort'
import type { SoldTradeRecord } from '@/serve/card'

export type TradeSortKey = 'sold_date' | 'price'

const measures: Record<TradeSortKey, (trade: SoldTradeRecord) => number> = {
  sold_date: ({ sold_date, soldDate }) => Date.parse((sold_date || soldDate || '').replace(' ', 'T')) || 0,
  price: ({ price }) => Number(price) || 0,
}

/** Without a sort, keeps the backend's order: best match first. */
export function sortTrades(trades: readonly SoldTradeRecord[], sort: ListSort<TradeSortKey> | undefined): readonly SoldTradeRecord[] {
  if (!sort) return trades
  const measure = measures[sort.key]
  return [...trades].sort((a, b) => (measure(a) - measure(b)) * (sort.up ? 1 : -1))
}

export const photoComplaints = ['裁剪问题', '卡片找不到', '卡片相似度排序问题', '搜索时间太长'] as const

/** The text, followed by a comma and the name for each chosen complaint. */
export const describeComplaint = (text: string, complaints: readonly string[]) =>
  text.trim() + complaints.map((name) => `,${name}`).join('')
