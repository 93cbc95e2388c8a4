type Named = { id?: unknown; name?: unknown }

const isRecord = (value: unknown): value is Named => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reduces records to their id: lists and pickers may describe the same record with different fields. */
const contentOf = (value: unknown): unknown =>
  Array.isArray(value) ? value.map(contentOf) : isRecord(value) && value.id ? value.id : value
const isSame = (a: unknown, b: unknown) => JSON.stringify(contentOf(a) ?? null) === JSON.stringify(contentOf(b) ?? null)

const itemKeyOf = (item: unknown) => (isRecord(item) ? item.id || item.name || JSON.stringify(item) : item)
const findIn = (list: readonly unknown[], item: unknown) => list.find((other) => itemKeyOf(other) === itemKeyOf(item))

function mergeList(before: readonly unknown[], mine: readonly unknown[], now: readonly unknown[]) {
  const kept = mine.flatMap((item) => {
    const [old, fresh] = [findIn(before, item), findIn(now, item)]
    if (!isSame(old, item)) return [item]
    return fresh === undefined ? [] : [fresh]
  })
  return [...kept, ...now.filter((item) => findIn([...before, ...mine], item) === undefined)]
}

function mergeValue(before: unknown, mine: unknown, now: unknown) {
  if (isSame(before, mine)) return now
  return [before, mine, now].every(Array.isArray) ? mergeList(before as unknown[], mine as unknown[], now as unknown[]) : mine
}

/**
 * Applies a user's changes to the current record (`now`). A field that the user left as it was `before` keeps its current value.
 * In lists, the additions and removals of both sides are combined. Any other changed value replaces the current one as a whole.
 */
export function mergeChange<Fields extends object>(before: Fields, mine: Fields, now: Fields): Fields {
  const merged = { ...now }
  for (const field of Object.keys({ ...before, ...mine }) as (keyof Fields)[])
    merged[field] = mergeValue(before[field], mine[field], now[field]) as Fields[typeof field]
  return merged
}
