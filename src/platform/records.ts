import { decodeText } from './decode'

// What other people's apps have written may hold anything. It is read by a description of what the code relies on:
// a field of another kind is missing, and costs nothing else. The type of the record follows from the description.

/** Hands on what has its kind; nothing for all else. */
export type Reader<T> = (value: unknown) => T | undefined
/** What a reader hands on. */
export type Read<From extends (value: unknown) => unknown> = Exclude<ReturnType<From>, undefined>

type Fields = Record<string, (value: unknown) => unknown>
/** Fields whose reader always has something to hand on. */
type Sure<F extends Fields> = { [Name in keyof F]: undefined extends ReturnType<F[Name]> ? never : Name }[keyof F]
type RecordOf<F extends Fields, There extends keyof F> = { [Name in There]: Read<F[Name]> } & {
  [Name in Exclude<keyof F, There>]?: Read<F[Name]>
}

/** Ids and codes travel as numbers and as texts: either is read as what is asked for. */
export const asText = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined

export function asNumber(value: unknown): number | undefined {
  const number = typeof value === 'object' || (typeof value === 'string' && !value.trim()) ? Number.NaN : Number(value)
  return Number.isFinite(number) ? number : undefined
}

/** One whose form matters, as it came. */
export const asCode = (value: unknown): number | string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? value : undefined

/** Unread: whoever knows what it should be reads it. */
export const asUnknown = (value: unknown): unknown => value ?? undefined

export const asFlag = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined)

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** For what only the backend or this app composes: its type is taken at its word. Nothing that people write may pass here. */
export const asTrusted = <T extends object>(value: unknown): T | undefined =>
  typeof value === 'object' && value !== null ? (value as T) : undefined

// @__NO_SIDE_EFFECTS__
export function asOneOf<const T extends string>(...known: readonly T[]): Reader<T> {
  return (value) => known.find((one) => one === value)
}

/** Never nothing: the field is always there. */
// @__NO_SIDE_EFFECTS__
export function or<T>(read: Reader<T>, other: NoInfer<T>): (value: unknown) => T {
  return (value) => read(value) ?? other
}

/** Without the entries that can't be read. */
// @__NO_SIDE_EFFECTS__
export function asListOf<T>(read: Reader<T>): Reader<T[]> {
  return (value) => (Array.isArray(value) ? value.map(read).filter((entry) => entry !== undefined) : undefined)
}

/** By names that nobody knows beforehand. */
// @__NO_SIDE_EFFECTS__
export function asMapOf<T>(read: Reader<T>): Reader<Record<string, T>> {
  return (value) => {
    if (!isRecord(value)) return undefined
    const entries = Object.entries(value).map(([name, entry]) => [name, read(entry)] as const)
    return Object.fromEntries(entries.filter((entry): entry is [string, T] => entry[1] !== undefined))
  }
}

/** `must`: what is nothing without these. */
// @__NO_SIDE_EFFECTS__
export function asRecord<F extends Fields, Must extends keyof F & string = never>(
  fields: F,
  ...must: Must[]
): Reader<RecordOf<F, Must | Sure<F>>> {
  const readers = Object.entries(fields)
  return (value) => {
    if (!isRecord(value)) return undefined
    const record: Record<string, unknown> = {}
    for (const [name, read] of readers) {
      const field = read(value[name])
      if (field !== undefined) record[name] = field
    }
    return must.every((name) => name in record) ? (record as RecordOf<F, Must | Sure<F>>) : undefined
  }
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
export function readJson<T>(value: unknown, read: Reader<T>): T | undefined {
  if (typeof value !== 'string') return read(value)
  for (const text of [value, decodeText(value)]) {
    try {
      // oxlint-disable-next-line no-restricted-properties -- this is where it is read
      return read(dropNulls(JSON.parse(text)))
    } catch {
      continue
    }
  }
  return undefined
}
