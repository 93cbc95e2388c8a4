/*
 * Lays out rows of given heights with a gap of 10 and compares their columns and tops. `show` sets
 * the keys before it measures, since heights belong to the places that `setKeys` leaves.
 */
import { expect, test } from 'vitest'
import { createRowLayout } from './rowLayout'

function layOut(columns: number, heights: Record<string, number>) {
  const layout = createRowLayout(columns, 10)
  const all = () => layout.slice({ first: 0, last: 99 })
  return {
    layout,
    show(keys: string, isNewQuery = false) {
      layout.setKeys([...keys], isNewQuery)
      layout.measure(new Map(all().map((place) => [place, heights[place.key] ?? 0])))
    },
    places: () => Object.fromEntries(all().map(({ key, column, top }) => [key, [column, top]])),
  }
}

test('rows are put into the shorter column and stay there when others are added or removed', () => {
  const { show, places } = layOut(2, { a: 100, b: 40, c: 30, d: 50, e: 20 })
  show('abc')
  // Gaps included, a ends at 120 and b at 60, so c goes below b.
  expect(places()).toEqual({ a: [0, 10], b: [1, 10], c: [1, 60] })
  show('abcd')
  expect(places()).toMatchObject({ c: [1, 60], d: [1, 100] })
  show('acde')
  // Without b, column 1 ends at 110 after d and column 0 at 120, so e goes to column 1.
  expect(places()).toEqual({ a: [0, 10], c: [1, 10], d: [1, 50], e: [1, 110] })
  // The remaining rows of another query would all be in one column.
  show('ce', true)
  expect(places()).toEqual({ c: [0, 10], e: [1, 10] })
  // A new row at the top moves all rows after it.
  show('bac')
  expect(places()).toEqual({ b: [0, 10], a: [1, 10], c: [0, 60] })
})

test('finds the rows between two heights in both columns', () => {
  const { layout, show } = layOut(2, { a: 300, b: 40, c: 30, d: 50, e: 20, f: 100 })
  show('abcdef')
  // b ends at 50, above the range, but its index lies between those of a and c, so it is included.
  expect(layout.find(55, 95)).toEqual({ first: 0, last: 2 })
  expect(layout.find(110, 140)).toEqual({ first: 0, last: 3 })
  expect(layout.find(2000, 2100)).toMatchObject({ last: -1 })
})
