/** Converts the named fields to numbers, with 0 for missing ones: some backends omit a 0 or send numbers as text. */
export const fillNumbers =
  <Row extends object>(...names: (keyof Row & string)[]) =>
  (rows: Row | readonly Row[] | null | undefined) => {
    for (const row of [rows ?? []].flat() as Row[]) for (const name of names) Reflect.set(row, name, Number(Reflect.get(row, name) ?? 0))
  }
