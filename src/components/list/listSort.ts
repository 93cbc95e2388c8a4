/** By what a list is sorted, up or down. */
export interface ListSort<Key extends string = string> {
  key: Key
  up: boolean
}

/** After a tap on one of the sorts: from the highest first, then from the lowest, then again, or no longer by it where a list `canBeUnsorted`. */
export function nextSort<Key extends string>(sort: ListSort<Key> | undefined, key: Key, canBeUnsorted = false): ListSort<Key> | undefined {
  if (sort?.key !== key) return { key, up: false }
  return sort.up && canBeUnsorted ? undefined : { key, up: !sort.up }
}
