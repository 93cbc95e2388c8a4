import { decodeText } from './decode'

// Reads untrusted records, such as those written by other people's apps. A schema describes the expected fields.
// Fields of a wrong type are dropped, the rest is kept. The record's type is derived from the schema.

/** Returns the value when it has the expected type, else undefined. */
export type Reader<T> = (value: unknown) => T | undefined
/** The type that a reader returns. */
export type Read<From extends (value: unknown) => unknown> = Exclude<ReturnType<From>, undefined>

type Fields = Record<string, (value: unknown) => unknown>
/** Names of fields whose reader never returns undefined. */
type AlwaysPresent<F extends Fields> = { [Name in keyof F]: undefined extends ReturnType<F[Name]> ? never : Name }[keyof F]
type RecordOf<F extends Fields, Present extends keyof F> = { [Name in Present]: Read<F[Name]> } & {
  [Name in Exclude<keyof F, Present>]?: Read<F[Name]>
}

/** Accepts texts and numbers, because ids and codes arrive as either. */
export const asText = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined

export function asNumber(value: unknown): number | undefined {
  const number = typeof value === 'object' || (typeof value === 'string' && !value.trim()) ? Number.NaN : Number(value)
  return Number.isFinite(number) ? number : undefined
}

/** A code, kept as number or text as received. */
export const asCode = (value: unknown): number | string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? value : undefined

/** Any value but null. The caller has to check it. */
export const asUnknown = (value: unknown): unknown => value ?? undefined

export const asFlag = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined)

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Accepts any object without checks. Only for data composed by the backend or this app, never for data that users write. */
export const asTrusted = <T extends object>(value: unknown): T | undefined =>
  typeof value === 'object' && value !== null ? (value as T) : undefined

// @__NO_SIDE_EFFECTS__
export function asOneOf<const T extends string>(...known: readonly T[]): Reader<T> {
  return (value) => known.find((one) => one === value)
}

/** Returns `other` when the value can't be read, so that the field always exists. */
// @__NO_SIDE_EFFECTS__
export function or<T>(read: Reader<T>, other: NoInfer<T>): (value: unknown) => T {
  return (value) => read(value) ?? other
}

/** Drops entries that can't be read. */
// @__NO_SIDE_EFFECTS__
export function asListOf<T>(read: Reader<T>): Reader<T[]> {
  return (value) => (Array.isArray(value) ? value.map(read).filter((entry) => entry !== undefined) : undefined)
}

/** A record with arbitrary keys, such as ids. */
// @__NO_SIDE_EFFECTS__
export function asMapOf<T>(read: Reader<T>): Reader<Record<string, T>> {
  return (value) => {
    if (!isRecord(value)) return undefined
    const entries = Object.entries(value).map(([name, entry]) => [name, read(entry)] as const)
    return Object.fromEntries(entries.filter((entry): entry is [string, T] => entry[1] !== undefined))
  }
}

/** `required` lists the fields without which the whole record is undefined. */
// @__NO_SIDE_EFFECTS__
export function asRecord<F extends Fields, Must extends keyof F & string = never>(
  fields: F,
  ...required: Must[]
): Reader<RecordOf<F, Must | AlwaysPresent<F>>> {
  const readers = Object.entries(fields)
  return (value) => {
    if (!isRecord(value)) return undefined
    const record: Record<string, unknown> = {}
    for (const [name, read] of readers) {
      const field = read(value[name])
      if (field !== undefined) record[name] = field
    }
    return required.every((name) => name in record) ? (record as RecordOf<F, Must | AlwaysPresent<F>>) : undefined
  }
}

/** Removes all null values from a record in place, so that defaults for missing values apply. */
export function dropNulls<T>(record: T): T {
  if (typeof record !== 'object' || record === null) return record
  for (const [name, value] of Object.entries(record)) {
    if (value === null && !Array.isArray(record)) Reflect.deleteProperty(record, name)
    else dropNulls(value)
  }
  return record
}

/** Reads a record that arrives as an object, as JSON text, or as URL-encoded JSON text. */
export function readJson<T>(value: unknown, read: Reader<T>): T | undefined {
  if (typeof value !== 'string') return read(value)
  for (const text of [value, decodeText(value)]) {
    try {
      // oxlint-disable-next-line no-restricted-properties -- checked by `read`
      return read(dropNulls(JSON.parse(text)))
    } catch {
      continue
    }
  }
  return undefined
}
