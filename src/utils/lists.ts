/** Splits a comma-separated text. Missing or empty text gives an empty list. */
export const splitList = (text?: string | null) => (text ?? '').split(',').filter(Boolean)

/** True when a setting enables a feature for this user. `ids`: "all", or user ids, comma-separated. */
export const isShownTo = (ids: string, userId: number) => ids.includes('all') || (userId > 0 && ids.split(',').includes(String(userId)))

/**
 * Adds a page of rows to the rows on screen. A row that is loaded again moves to the end with its new values.
 * With `all` false, returns only the rows that are new.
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
