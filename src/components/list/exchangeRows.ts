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
 * nothing is known of what stood above and below it. Without a common row they don't fit together: then only the start
 * of a list tells anything, and else there is no answer. Where nothing has changed, the very same rows come back.
 */
export function exchangeRows<Row>(known: Rows<Row>, fresh: Rows<Row>, { isStart, isEnd, keeps }: Stretch<Row>): Rows<Row> | undefined {
  const all = [...known]
  const places = new Map(all.map(([key], index) => [key, index]))
  const order = findOrder([...fresh.keys()].flatMap((key) => places.get(key) ?? []))
  if (order.length === 0 && !isStart) return undefined
  const first = isStart ? 0 : (order[0] ?? 0)
  const last = isEnd ? all.length : (order.at(-1) ?? all.length)
  const stretch = [...fresh]
  let place = 0
  for (const [key, row] of all.slice(first, last + 1)) {
    if (fresh.has(key)) place = stretch.findIndex(([other]) => other === key) + 1
    else if (keeps(row)) stretch.splice(place++, 0, [key, row])
  }
  const isOther = ([key]: [RowKey, Row]) => !fresh.has(key)
  const now = [...all.slice(0, first).filter(isOther), ...stretch, ...all.slice(last + 1).filter(isOther)]
  const isSame = now.length === all.length && now.every(([key, row], index) => key === all[index]?.[0] && row === all[index][1])
  return isSame ? known : new Map(now)
}
