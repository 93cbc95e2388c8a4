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
