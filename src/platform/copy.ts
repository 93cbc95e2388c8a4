/** A deep copy without anything reactive in it, as databases and the browser's history take it. */
export function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  try {
    return structuredClone(value)
  } catch {
    // Reactive records of the screens cannot be cloned as they are.
    // oxlint-disable-next-line no-restricted-properties -- written in the same breath
    return JSON.parse(JSON.stringify(value)) as T
  }
}
