import type { Reader } from '../records'
import { getStorage, removeStorage, setStorage, storedKeys } from '../storage'

/**
 * What has not reached the service. It lies on the device until it has: writing it was work. Each under a key of its
 * own, as another tab may write at the same time. `start` begins these keys, `timeOf` gives their order.
 */
export function createOutbox<Item extends object>(start: string, read: Reader<Item>, timeOf: (item: Item) => number) {
  const left = storedKeys(start).flatMap((key) => {
    const item = read(getStorage(key))
    return item ? [[key.slice(start.length), item] as const] : []
  })
  const kept = new Map(left.sort(([, a], [, b]) => timeOf(a) - timeOf(b)))

  return {
    list: () => [...kept.values()],
    has: (id: string) => kept.has(id),
    put(id: string, item: Item) {
      kept.set(id, item)
      setStorage(start + id, item)
    },
    remove(id: string) {
      if (kept.delete(id)) removeStorage(start + id)
    },
  }
}
