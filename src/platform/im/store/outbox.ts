import { getStorage, setStorage } from '../../storage'
import type { IMMessage } from '../messages'

const key = 'unsentTexts'

/** Texts that have not reached the service, kept on the device until they have: writing them was work. */
export function createOutbox(account: string) {
  const kept = new Map((getStorage<Record<string, IMMessage[]>>(key)?.[account] ?? []).map((message) => [message.idClient, message]))

  const save = () => setStorage(key, { ...getStorage<Record<string, IMMessage[]>>(key), [account]: [...kept.values()] })

  return {
    texts: () => [...kept.values()],
    /** Takes in where a message stands. */
    follow(message: IMMessage) {
      if (message.status === 'sent') {
        if (kept.delete(message.idClient)) save()
      } else if (message.type === 'text') {
        kept.set(message.idClient, message)
        save()
      }
    },
    /** Its chat was cleared, or deleted. */
    forget(sessionId: string) {
      for (const message of kept.values()) if (message.sessionId === sessionId) kept.delete(message.idClient)
      save()
    },
  }
}
