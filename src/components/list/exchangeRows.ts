import type { RowKey } from './usePagedList'

type Rows<Row> = ReadonlyMap<RowKey, Row>

/** Places that follow one another, as many as there are: a row that has jumped from far away says nothing of the others. */
function findOrder(places: readonly number[]): number[] {
  const longest = (runs: readonly number[][]) => runs.reduce((best, run) => (run.length > best.length ? run : best), [])
  const runs: number[][] = []
  for (const place of places) runs.push([...longest(runs.filter((run) => (run.at(-1) ?? 0) < place)), place])
  return longest(runs)
}

interface Stretch<Row> {
  isStart: boolean
  isEnd: boolean
  /** A row that stays behind the one before it, though the backend has it no more. */
  keeps(row: Row): boolean
}

/**
 * The known rows, once a stretch of the list has been asked for again. What stood between rows of that stretch has left;
 * nothing is known of what stood above and below it. Without a common row they don't fit together: then only the
 * start of a list tells anything.
 */
export function exchangeRows<Row>(known: Rows<Row>, fresh: Rows<Row>, { isStart, isEnd, keeps }: Stretch<Row>): Rows<Row> {
  const all = [...known]
  const places = new Map(all.map(([key], index) => [key, index]))
  const order = findOrder([...fresh.keys()].flatMap((key) => places.get(key) ?? []))
  if (order.length === 0 && !isStart) return known
  const first = isStart ? 0 : (order[0] ?? 0)
  const last = isEnd ? all.length : (order.at(-1) ?? all.length)
  const now = [...fresh]
  let place = 0
  for (const [key, row] of all.slice(first, last + 1)) {
    if (fresh.has(key)) place = now.findIndex(([other]) => other === key) + 1
    else if (keeps(row)) now.splice(place++, 0, [key, row])
  }
  const isOther = ([key]: [RowKey, Row]) => !fresh.has(key)
  return new Map([...all.slice(0, first).filter(isOther), ...now, ...all.slice(last + 1).filter(isOther)])
}
