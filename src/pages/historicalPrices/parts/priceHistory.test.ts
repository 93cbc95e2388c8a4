/*
 * Checks how sales become chart groups with yuan values, and how the backend's grade names become
 * choices and populations. The totals beside the chart stay in the market's currency.
 */
import { expect, test } from 'vitest'
import { createHistoryChart, readGrades } from './priceHistory'

/**
 * The high price is one above the closing price, which shows that `last` comes from `highPrice`
 * and `highest` from `closePrice`.
 */
const point = (tradeDate: string, closePrice: number) => ({ tradeDate, closePrice, highPrice: closePrice + 1 })

// At a rate of 7.25, the closing prices 10 and 20 become 72.5 and 145. Where both days fall into
// one group, only the higher value, 145, remains.
test.each([
  ['week', ['2026-01-30 10:00:00', '2026-01-31'], ['01-30', '01-31'], [72.5, 145]],
  ['year', ['2025-06-10', '2026-06-09'], ['6月'], [145]],
  ['2year', ['2025-06-10', '2025-12-09'], ['2025年'], [145]],
  ['', ['2024-06-10', '2025-12-09'], ['2024年', '2025年'], [72.5, 145]],
] as const)('a history over "%s" is grouped into days, months or years', (period, days, dates, values) => {
  const history = createHistoryChart(
    days.map((day, n) => point(day, 10 * (n + 1))),
    period,
    7.25,
  )
  expect(history).toEqual({ dates, values, lowest: 10, highest: 20, last: 21, lastDate: days[1]?.slice(0, 10) })
})

test('a history without sales has no last date', () =>
  expect(createHistoryChart([], '', 1)).toMatchObject({ dates: [], lowest: 0, highest: 0, last: 0, lastDate: '暂无成交' }))

// The undated sale is the last point, so it sets `last` to 21 while `lastDate` falls back to its
// placeholder.
test('a sale without a date counts for the prices, but is not drawn', () =>
  expect(createHistoryChart([point('2026-01-30', 10), { closePrice: 20, highPrice: 21 }], 'year', 1)).toEqual({
    dates: ['1月'],
    values: [10],
    lowest: 10,
    highest: 20,
    last: 21,
    lastDate: '暂无成交',
  }))

test('choices begin with ungraded copies, populations are grouped by company', () => {
  // The index serves as the count, so each count tells the original position: BGS 9.5 has 3, yet
  // moves ahead of PSA 10 because BGS appeared first.
  const names = ['BGS 10 BLACK LABEL', 'RAW', 'PSA 10', 'BGS 9.5', 'PSA']
  const { choices, populations } = readGrades(names.map((psaList, count) => ({ psaList, count })))
  expect(choices.map(({ company, score, grade }) => [company, score, grade])).toEqual([
    ['未评级', '', undefined],
    ['BGS BLACK LABEL', '10', 'BGS 10 BLACK LABEL'],
    ['PSA', '10', 'PSA 10'],
    ['BGS', '9.5', 'BGS 9.5'],
    ['PSA', '', 'PSA'],
  ])
  expect(populations.map(({ grade, count }) => [grade, count])).toEqual([
    ['BGS 10 BLACK LABEL', 0],
    ['BGS 9.5', 3],
    ['PSA 10', 2],
    ['PSA', 4],
  ])
  expect(readGrades([{ psaList: 'RAW', count: 1 }]).choices).toHaveLength(1)
  expect(readGrades(undefined)).toEqual({ choices: [], populations: [] })
})
