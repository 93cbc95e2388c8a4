/** Returns the index at which to insert `item` into a sorted list, after equal items. Checks the end first, where most items belong. */
export function insertionIndex<Item>(list: readonly Item[], item: Item, compare: (a: Item, b: Item) => number): number {
  const last = list.at(-1)
  if (last === undefined || compare(last, item) <= 0) return list.length
  let [low, high] = [0, list.length]
  while (low < high) {
    const middle = (low + high) >> 1
    const other = list[middle]
    if (other !== undefined && compare(other, item) <= 0) low = middle + 1
    else high = middle
  }
  return low
}
