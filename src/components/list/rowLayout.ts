import type { RowKey } from './usePagedList'

/** Position of a row, in px from the top of the rows. */
export interface Place {
  /** Unique in the app: two lists may hold the same key. */
  readonly id: number
  readonly key: RowKey
  index: number
  top: number
  height: number
  column: number
  /** The height was measured, not estimated. */
  measured: boolean
  /** The row was shown in its column and stays there. */
  settled: boolean
}

/** Indexes from `first` to `last`, inclusive. Empty when `last` is smaller. */
export interface Range {
  first: number
  last: number
}

let count = 0

/** Positions of all rows of a list in one or more columns, rendered or not. */
export function createRowLayout(columns: number, gap: number) {
  let places: Place[] = []
  let lanes: Place[][] = []
  let byKey = new Map<RowKey, Place>()
  let height = 0
  // Average height of the first measured rows. Later ones don't change it: moving estimates make the list shake.
  let averageHeight = 0
  let estimatedHeight = 120

  // Runs for every row that is shown for the first time, so it must be fast with thousands of rows.
  function arrange() {
    const ends: number[] = Array(columns).fill(gap)
    lanes = columns > 1 ? ends.map(() => []) : [places]
    for (const place of places) {
      if (columns > 1) {
        if (!place.settled) place.column = ends.indexOf(Math.min(...ends))
        lanes[place.column]?.push(place)
      }
      if (place.measured) place.settled = true
      else place.height = averageHeight || estimatedHeight
      place.top = ends[place.column] ?? gap
      ends[place.column] = place.top + place.height + gap
    }
    height = places.length > 0 ? Math.max(...ends) : 0
  }

  /** `isNewQuery`: the rows belong to another query, and none keeps its column. */
  function setKeys(keys: readonly RowKey[], isNewQuery = false) {
    let last = -1
    let isNew = isNewQuery
    places = keys.map((key, index) => {
      const known = byKey.get(key)
      // Rows after a new one may change their columns. Rows after a removed one keep theirs.
      isNew ||= !known || known.index < last
      if (!known) return { id: ++count, key, index, top: 0, height: 0, column: 0, measured: false, settled: false }
      last = known.index
      known.index = index
      if (isNew) known.settled = false
      return known
    })
    byKey = new Map(places.map((place) => [place.key, place]))
    arrange()
  }

  function measure(heights: ReadonlyMap<Place, number>) {
    let sum = 0
    for (const [place, value] of heights) {
      place.height = value
      place.measured = true
      sum += value
    }
    averageHeight ||= sum / heights.size
    arrange()
  }

  /** Finds the rows between two heights. */
  function find(from: number, to: number): Range {
    let first = places.length
    let last = -1
    for (const lane of lanes) {
      const start = lane[search(lane, (place) => place.top + place.height > from)]
      const end = lane[search(lane, (place) => place.top >= to) - 1]
      if (!start || !end || end.index < start.index) continue
      first = Math.min(first, start.index)
      last = Math.max(last, end.index)
    }
    return { first, last }
  }

  return {
    setKeys,
    measure,
    find,
    has: (place: Place) => byKey.get(place.key) === place,
    /** Sets the estimated height of rows until some are measured. */
    setEstimatedHeight: (value: number) => void (estimatedHeight = value),
    slice: ({ first, last }: Range) => places.slice(first, last + 1),
    get height() {
      return height
    },
  }
}

export type RowLayout = ReturnType<typeof createRowLayout>

/** Binary search for the first place for which `holds` is true. `holds` must also be true for all later places. */
function search(lane: Place[], holds: (place: Place) => boolean) {
  let low = 0
  let high = lane.length
  while (low < high) {
    const middle = (low + high) >> 1
    const place = lane[middle]
    if (place && holds(place)) high = middle
    else low = middle + 1
  }
  return low
}
