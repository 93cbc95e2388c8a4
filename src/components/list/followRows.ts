import { reactive, toRaw } from 'vue'
import type { ListState, RowKey } from './usePagedList'

type Rows<Row> = ReadonlyMap<RowKey, Row>

/** Places that follow one another, as many as there are: a row that has jumped from far away says nothing of the others. */
function findOrder(places: readonly number[]): number[] {
  const longest = (runs: readonly number[][]) => runs.reduce((best, run) => (run.length > best.length ? run : best), [])
  const runs: number[][] = []
  for (const place of places) runs.push([...longest(runs.filter((run) => (run.at(-1) ?? 0) < place)), place])
  return longest(runs)
}

/**
 * The known rows, once a stretch of the list has been asked for again. What stood between rows of that stretch has left;
 * nothing is known of what stood above and below it. Without a common row they don't fit together: then only the start
 * of a list tells anything, and else there is no answer. Where nothing has changed, the very same rows come back.
 */
function exchangeRows<Row>(
  known: Rows<Row>,
  fresh: Rows<Row>,
  isStart: boolean,
  isEnd: boolean,
  keeps: (row: Row) => boolean,
): Rows<Row> | undefined {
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

/** What a list knows. */
export interface KnownRows<Row> {
  rows: Rows<Row>
  state: ListState
  /** So many rows of the backend lie before the next page. */
  reached: number
  /** The backend has so many rows more above those in view than the list. */
  shift: number
}

/** Pages that were asked for again, and what they brought. */
interface Stretch<Row> {
  first: number
  last: number
  /** Of a page. */
  size: number
  rows: readonly Row[]
  more: boolean
}

interface RowRules<Row> {
  keyOf(row: Row): RowKey
  /** It stays behind the row before it, though the backend has it no more. */
  keeps(row: Row): boolean
}

/** What a list knows once it has looked at a part of itself again. */
export function followRows<Row extends object>(
  known: KnownRows<Row>,
  { first, last, size, rows, more }: Stretch<Row>,
  { keyOf, keeps }: RowRules<Row>,
): KnownRows<Row> {
  const { rows: before, state, reached, shift } = known
  if (rows.length === 0 && first > 1) {
    // The list ends before this page now.
    const left = new Map([...before].slice(0, (first - 1) * size - shift))
    return { rows: left, state: 'idle', reached: left.size, shift }
  }
  const fresh = new Map(
    rows.map((row) => {
      const old = before.get(keyOf(row))
      // What is the same stays the same object: nothing is drawn anew.
      return [keyOf(row), old && JSON.stringify(toRaw(old)) === JSON.stringify(row) ? old : (reactive(row) as Row)] as const
    }),
  )
  const now = exchangeRows(before, fresh, first === 1, !more, keeps)
  // Nothing fits any more: the next look begins at the top.
  if (!now) return { ...known, shift: -Infinity }
  const [order, orderBefore, stretch] = [[...now.keys()], [...before.keys()], [...fresh.keys()]]
  const place = { rows: now, shift: first === 1 ? 0 : (first - 1) * size - order.indexOf(stretch[0] ?? '') }
  const end = order.at(-1)
  if (end !== stretch.at(-1))
    return { ...place, state: state === 'failed' ? 'idle' : state, reached: reached - orderBefore.filter((key) => !now.has(key)).length }
  // The backend may promise more for ever.
  const isEnd = !more || (state === 'end' && end === orderBefore.at(-1) && now.size >= before.size)
  return { ...place, state: !isEnd ? 'idle' : end === undefined ? 'empty' : 'end', reached: last * size }
}
