import { shallowReactive } from 'vue'
import type { IMMessage } from '../messages'
import { recallNoticeOf } from '../reading'
import { placeFor } from './order'

/** Messages on their way stand behind all others, in the order of writing, until the server gives them their time. */
const onItsWay = 1e13
const placeOf = ({ place, time, status }: IMMessage) => (status === 'sending' ? time + onItsWay : (place ?? time))
const byPlace = (a: IMMessage, b: IMMessage) => placeOf(a) - placeOf(b)

const none: readonly IMMessage[] = []

/**
 * The messages at hand, for each chat in order of time, each once. A change replaces the chat's list,
 * so that whoever shows it compares two references; nothing but that chat is touched.
 */
export function createChatLog() {
  const lists = shallowReactive(new Map<string, readonly IMMessage[]>())
  const known = new Map<string, IMMessage>()

  function without(list: IMMessage[], message: IMMessage) {
    // Times are all but unique: the search ends right behind the message.
    let at = placeFor(list, message, byPlace) - 1
    while (at >= 0 && list[at] !== message) at -= 1
    if (at >= 0) list.splice(at, 1)
    return at
  }

  function putInto(list: IMMessage[], message: IMMessage) {
    const old = known.get(message.idClient)
    known.set(message.idClient, message)
    const at = old ? without(list, old) : -1
    if (old && at >= 0 && placeOf(old) === placeOf(message)) list.splice(at, 0, message)
    else list.splice(placeFor(list, message, byPlace), 0, message)
  }

  return {
    list: (sessionId: string) => lists.get(sessionId) ?? none,
    find: (idClient: string) => known.get(idClient),
    sessionIds: () => [...lists.keys()],

    /** Messages of one chat. */
    put(sessionId: string, messages: readonly IMMessage[]) {
      const fresh = messages.filter(({ idClient }) => !known.has(recallNoticeOf(idClient)))
      const list = [...(lists.get(sessionId) ?? none)]
      if (fresh.length > 64 && fresh.every(({ idClient }) => !known.has(idClient))) {
        for (const message of fresh) known.set(message.idClient, message)
        lists.set(sessionId, [...list, ...fresh].sort(byPlace))
        return
      }
      for (const message of fresh) putInto(list, message)
      lists.set(sessionId, list)
    },

    replace(old: IMMessage, message: IMMessage) {
      const list = [...(lists.get(old.sessionId) ?? none)]
      const current = known.get(old.idClient)
      if (current) without(list, current)
      known.delete(old.idClient)
      putInto(list, message)
      lists.set(old.sessionId, list)
    },

    forget(sessionId: string) {
      for (const { idClient } of lists.get(sessionId) ?? none) known.delete(idClient)
      lists.delete(sessionId)
    },

    clear() {
      known.clear()
      lists.clear()
    },
  }
}

export type ChatLog = ReturnType<typeof createChatLog>
