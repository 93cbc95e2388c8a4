import { getStorage, removeStorage, setStorage, storedKeys } from '../../storage'
import type { IMMessage } from '../messages'

/** As the device keeps it. */
export interface Unsent {
  message: IMMessage
  /** When the user sent it, by the phone's own clock. */
  since: number
}

/** Releases before 1.10 kept all texts in one record. */
const earlierKey = 'unsentTexts'

function takeEarlier(account: string): Unsent[] {
  const { [account]: messages = [], ...others } = getStorage<Record<string, IMMessage[]>>(earlierKey) ?? {}
  if (messages.length > 0) setStorage(earlierKey, others)
  return messages.map((message) => ({ message, since: message.time }))
}

/**
 * What has not reached the service, in the order of writing. It lies on the device until it has: writing it was work.
 * Each under a key of its own, as another tab may write at the same time.
 */
export function createOutbox(account: string) {
  const start = `unsent ${account} `
  const kept = new Map<string, Unsent>()

  function put(unsent: Unsent) {
    kept.set(unsent.message.idClient, unsent)
    setStorage(start + unsent.message.idClient, unsent)
  }

  const earlier = storedKeys(start).flatMap((key) => getStorage<Unsent>(key) ?? [])
  for (const unsent of earlier.sort((a, b) => a.message.time - b.message.time)) kept.set(unsent.message.idClient, unsent)
  for (const unsent of takeEarlier(account)) put(unsent)

  return {
    list: () => [...kept.values()],
    has: (idClient: string) => kept.has(idClient),
    put,
    remove({ idClient }: Pick<IMMessage, 'idClient'>) {
      if (kept.delete(idClient)) removeStorage(start + idClient)
    },
  }
}
