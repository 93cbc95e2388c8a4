/** What a text joins with commas. The backend may have none. */
export const splitList = (text?: string | null) => (text ?? '').split(',').filter(Boolean)

/** Of a configuration that names who may see something. `ids`: "all", or user ids joined by commas. */
export const isShownTo = (ids: string, userId: number) => ids.includes('all') || (userId > 0 && ids.split(',').includes(String(userId)))

/**
 * Joins a page of rows to those on screen. A row that comes again moves to the end with its new values.
 * Without `all` only the rows that are new.
 */
export function mergeListByKey<Row extends object>(shown: Row[], loaded: Row[], key: keyof Row, all = true): Row[] {
  const rows = new Map(shown.map((row) => [row[key], row]))
  const fresh: Row[] = []
  for (const row of loaded) {
    if (!rows.delete(row[key])) fresh.push(row)
    rows.set(row[key], row)
  }
  return all ? [...rows.values()] : fresh
}

/** Keeps classes, and references that are shared or lead in a circle; `structuredClone` refuses functions and loses classes. */
export function deepClone<Value>(value: Value, copies = new Map<object, object>()): Value {
  if (typeof value !== 'object' || value === null) return value
  const known = copies.get(value)
  if (known) return known as Value
  const keep = <Copy extends object>(copy: Copy) => {
    copies.set(value, copy)
    return copy
  }
  if (value instanceof Date) return keep(new Date(value)) as Value
  if (value instanceof RegExp) return keep(new RegExp(value)) as Value
  if (value instanceof Map) {
    const copy = keep(new Map<unknown, unknown>())
    for (const [name, entry] of value) copy.set(name, deepClone(entry, copies))
    return copy as Value
  }
  if (value instanceof Set) {
    const copy = keep(new Set<unknown>())
    for (const entry of value) copy.add(deepClone(entry, copies))
    return copy as Value
  }
  const copy = keep(Array.isArray(value) ? ([] as unknown[]) : (Object.create(Object.getPrototypeOf(value) as object | null) as object))
  for (const [name, entry] of Object.entries(value)) Object.assign(copy, { [name]: deepClone(entry, copies) })
  return copy as Value
}
