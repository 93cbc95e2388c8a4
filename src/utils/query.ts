import { decodeText } from '@/platform/decode'

// Query values arrive as they were passed, but as text after a link or a reload.

export const readText = (value: unknown): string => (value === undefined || value === null ? '' : String(value))

export function readNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() === '' ? Number.NaN : Number(value ?? Number.NaN)
  return Number.isFinite(number) ? number : undefined
}

/** Takes out of a record what it says null to: that is missing, and what stands in for missing values holds. */
export function dropNulls<T>(record: T): T {
  if (typeof record !== 'object' || record === null) return record
  for (const [name, value] of Object.entries(record)) {
    if (value === null && !Array.isArray(record)) Reflect.deleteProperty(record, name)
    else dropNulls(value)
  }
  return record
}

/** A record that arrives plain, as JSON text, or as JSON text that is still encoded. */
export function readJson<T>(value: unknown): T | undefined {
  if (typeof value !== 'string') return value === null || value === undefined ? undefined : (value as T)
  for (const text of [value, decodeText(value)]) {
    try {
      return dropNulls(JSON.parse(text) as T)
    } catch {
      continue
    }
  }
  return undefined
}
