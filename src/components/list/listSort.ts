/** Sort order of a list. `up`: ascending. */
export interface ListSort<Key extends string = string> {
  key: Key
  up: boolean
}

/** The sort order after a tap on `key`: descending, then ascending, then descending again, or unsorted with `canBeUnsorted`. */
export function nextSort<Key extends string>(sort: ListSort<Key> | undefined, key: Key, canBeUnsorted = false): ListSort<Key> | undefined {
  if (sort?.key !== key) return { key, up: false }
  return sort.up && canBeUnsorted ? undefined : { key, up: !sort.up }
}
