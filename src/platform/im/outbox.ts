import type { Reader } from '../records'
import { getStorage, removeStorage, setStorage, storedKeys } from '../storage'

/**
 * Items that have not reached the server, stored on the device until they have. Each has its own key (`keyPrefix` plus
 * id), because several tabs may write at the same time. `timeOf` defines their order.
 */
export function createOutbox<Item extends object>(keyPrefix: string, read: Reader<Item>, timeOf: (item: Item) => number) {
  const stored = storedKeys(keyPrefix).flatMap((key) => {
    const item = read(getStorage(key))
    return item ? [[key.slice(keyPrefix.length), item] as const] : []
  })
  const kept = new Map(stored.sort(([, a], [, b]) => timeOf(a) - timeOf(b)))

  return {
    list: () => [...kept.values()],
    has: (id: string) => kept.has(id),
    put(id: string, item: Item) {
      kept.set(id, item)
      setStorage(keyPrefix + id, item)
    },
    remove(id: string) {
      if (kept.delete(id)) removeStorage(keyPrefix + id)
    },
  }
}
