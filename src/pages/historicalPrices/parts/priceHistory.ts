import type { GradePopulation, HistoryPeriod, PriceHistoryPoint } from '@/serve/card'
import { dollarsToYuan } from '@/utils/money'

export const periods = [
  ['week', '周'],
  ['month', '月'],
  ['quarter', '季度'],
  ['half', '半年'],
  ['year', '一年'],
  ['2year', '两年'],
  ['', '全部'],
] as const satisfies readonly (readonly [HistoryPeriod, string])[]

export interface GradeChoice {
  /** Includes the label: a "BGS BLACK LABEL" 10 is sold for many times the price of a "BGS" 10. */
  company: string
  score: string
  /** The backend's name of the grade; undefined for ungraded copies. */
  grade?: string
}

const ungraded: GradeChoice = { company: '未评级', score: '' }

/** The grades to choose from, and the number of graded copies, grouped by company in order of first appearance. */
export function readGrades(known: readonly GradePopulation[] | undefined) {
  const first = known?.findIndex(({ psaList }) => psaList === 'RAW') ?? -1
  const graded = known?.filter((_, index) => index !== first) ?? []
  const parts = graded.map(({ psaList, count = 0 }) => {
    const [company = '', score = '', ...label] = psaList.split(' ')
    return { company, score, label, grade: psaList, count }
  })
  const companies = [...new Set(parts.map(({ company }) => company))]
  return {
    choices: known
      ? [
          ungraded,
          ...parts.map(({ company, label, score, grade }): GradeChoice => ({ company: [company, ...label].join(' '), score, grade })),
        ]
      : [],
    populations: companies.flatMap((name) => parts.filter(({ company }) => company === name)),
  }
}

/** The group of a sale; undefined when each sale is drawn by itself. Months ignore the year: two Junes are one group. */
const groupOf = (date: string, period: HistoryPeriod) => {
  if (period === 'week' || period === 'month') return undefined
  return period === '' || period === '2year' ? `${date.slice(0, 4)}年` : `${Number(date.slice(5, 7))}月`
}

/** The data of the price chart, with the highest price of each group. `rate`: yuan for one unit of the market's currency. */
export function createHistoryChart(points: readonly PriceHistoryPoint[], period: HistoryPeriod, rate: number) {
  const groups: { date: string; value: number }[] = []
  for (const { tradeDate, closePrice } of points) {
    // A sale without a date can't be drawn.
    if (!tradeDate) continue
    const value = dollarsToYuan(closePrice, rate)
    const name = groupOf(tradeDate, period)
    const group = name && groups.find(({ date }) => date === name)
    if (group) group.value = Math.max(group.value, value)
    else groups.push({ date: name ?? tradeDate.slice(5, 10), value })
  }
  const prices = points.map(({ closePrice }) => closePrice)
  const last = points.at(-1)
  return {
    dates: groups.map(({ date }) => date),
    values: groups.map(({ value }) => value),
    // In the market's currency.
    lowest: prices.length ? Math.min(...prices) : 0,
    highest: prices.length ? Math.max(...prices) : 0,
    last: last?.highPrice ?? 0,
    lastDate: last?.tradeDate?.slice(0, 10) || '暂无成交',
  }
}
