import { Market } from '@/components/card/soldCard'
import { createFilter } from '@/components/list/createFilter'
import type { TradeSearchBody } from '@/serve/card'
import { divideByRate } from '@/utils/money'
import { readTime } from '@/utils/time'

/** Filter of sold cards. Empty texts don't filter. */
export interface TradeCriteria {
  rookie: boolean
  signed: boolean
  year: string
  brand: string
  /** In yuan, as typed. */
  lowest: string
  highest: string
  /** 0 any, 1 fixed price, 2 auction. */
  deal: 0 | 1 | 2
  platform: string
  /** First and last day, as "YYYY-MM-DD". */
  from: string
  to: string
}

const noCriteria = (): TradeCriteria => ({
  rookie: false,
  signed: false,
  year: '',
  brand: '',
  lowest: '',
  highest: '',
  deal: 0,
  platform: '',
  from: '',
  to: '',
})

export const deals = [
  [0, '全部'],
  [1, '一口价'],
  [2, '竞价'],
] as const
export const brands = ['Panini', 'UpperDeck', 'Topps', 'Fleer', 'SkyBox', 'Onyx', 'Leaf'] as const
export const platforms = ['PWCC', 'Alt', 'eBay', 'Goldin', 'Fanatics', 'Heritage'] as const

export const createTradeFilter = () => createFilter(noCriteria)

export type TradeFilter = ReturnType<typeof createTradeFilter>

/** Search words for criteria without a request field: the backend only finds them in titles. Each starts with a space. */
export const filterWords = ({ rookie, signed, year, brand }: TradeCriteria) =>
  [rookie && '新秀', signed && '签字', year, brand].map((word) => (word ? ` ${word}` : '')).join('')

const lastSecond = 24 * 3600 - 1

/** Request fields for all other criteria. Prices are converted to the market's currency. */
export function fieldsOf(
  { lowest, highest, deal, platform, from, to }: TradeCriteria,
  market: Market,
  rate: number,
): Partial<TradeSearchBody> {
  const price = (yuan: string) => (market === Market.overseas ? divideByRate(yuan, rate, 0) : Number(yuan))
  const [start, end] = [readTime(from), readTime(to)]
  return {
    ...((lowest || highest) && { priceZone: [lowest ? price(lowest) : 0, highest ? price(highest) : -1] }),
    ...((start || end) && { dateZone: [start ?? 0, end ? end + lastSecond : -1] }),
    ...(deal > 0 && { bidsType: deal }),
    ...(platform && { platform }),
  }
}

/** An active filter criterion, and the change that removes it. */
export interface FilterChip {
  name: string
  without: Partial<TradeCriteria>
}

const nameRange = (low: string, high: string, [both, above, below]: readonly [string, string, string]) =>
  low && high ? both : low ? above : high ? below : ''

export function chipsOf({ rookie, signed, year, brand, lowest, highest, deal, platform, from, to }: TradeCriteria): FilterChip[] {
  const chips: (readonly [string | false | undefined, Partial<TradeCriteria>])[] = [
    [rookie && '只看新秀', { rookie: false }],
    [signed && '只看签字', { signed: false }],
    [year, { year: '' }],
    [brand, { brand: '' }],
    [nameRange(lowest, highest, [`￥${lowest} -￥${highest}`, `高于￥${lowest}`, `低于￥${highest}`]), { lowest: '', highest: '' }],
    [deal > 0 && deals[deal][1], { deal: 0 }],
    [nameRange(from, to, [`${from}至${to}`, `${from}以后`, `${to}以前`]), { from: '', to: '' }],
    [platform, { platform: '' }],
  ]
  return chips.flatMap(([name, without]) => (name ? { name, without } : []))
}
