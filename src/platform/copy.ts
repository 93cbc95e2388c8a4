/** A deep copy without reactive proxies, which databases and the browser's history can't store. */
export function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  try {
    return structuredClone(value)
  } catch {
    // `structuredClone` rejects reactive proxies.
    return deepClone(value)
  }
}

/** Keeps classes, shared references and cycles. `structuredClone` rejects functions and loses classes. */
export function deepClone<Value>(value: Value, copies = new Map<object, object>()): Value {
  if (typeof value !== 'object' || value === null) return value
  const known = copies.get(value)
  if (known) return known as Value
  const keep = <Copy extends object>(clone: Copy) => {
    copies.set(value, clone)
    return clone
  }
  if (value instanceof Date) return keep(new Date(value)) as Value
  if (value instanceof RegExp) return keep(new RegExp(value)) as Value
  if (value instanceof Map) {
    const clone = keep(new Map<unknown, unknown>())
    for (const [name, entry] of value) clone.set(name, deepClone(entry, copies))
    return clone as Value
  }
  if (value instanceof Set) {
    const clone = keep(new Set<unknown>())
    for (const entry of value) clone.add(deepClone(entry, copies))
    return clone as Value
  }
  const clone = keep(Array.isArray(value) ? ([] as unknown[]) : (Object.create(Object.getPrototypeOf(value) as object | null) as object))
  for (const [name, entry] of Object.entries(value))
    Object.defineProperty(clone, name, { value: deepClone(entry, copies), writable: true, enumerable: true, configurable: true })
  return clone as Value
}
