import { shallowReactive } from 'vue'
import type { IMMessage } from '../messages'
import { recallNoticeOf } from '../reading'
import { insertionIndex } from './order'

/** Added to the time of pending messages, so that they come last, in the order of writing, until the server sets their time. */
const pendingOffset = 1e13
const sortTimeOf = ({ place, time, status }: IMMessage) => (status === 'sending' ? time + pendingOffset : (place ?? time))
const compareMessages = (a: IMMessage, b: IMMessage) => sortTimeOf(a) - sortTimeOf(b)

const none: readonly IMMessage[] = []

/**
 * All loaded messages by chat, sorted by time, without duplicates. A change replaces the chat's list, so that views
 * can compare references. Other chats' lists are unaffected.
 */
export function createChatLog() {
  const lists = shallowReactive(new Map<string, readonly IMMessage[]>())
  const known = new Map<string, IMMessage>()

  function without(list: IMMessage[], message: IMMessage) {
    // `insertionIndex` returns the position after the message, or a little further in the rare case of equal times.
    let at = insertionIndex(list, message, compareMessages) - 1
    while (at >= 0 && list[at] !== message) at -= 1
    if (at >= 0) list.splice(at, 1)
    return at
  }

  function putInto(list: IMMessage[], message: IMMessage) {
    const old = known.get(message.idClient)
    known.set(message.idClient, message)
    const at = old ? without(list, old) : -1
    if (old && at >= 0 && sortTimeOf(old) === sortTimeOf(message)) list.splice(at, 0, message)
    else list.splice(insertionIndex(list, message, compareMessages), 0, message)
  }

  return {
    list: (sessionId: string) => lists.get(sessionId) ?? none,
    find: (idClient: string) => known.get(idClient),
    sessionIds: () => [...lists.keys()],

    /** Adds or replaces messages of one chat. */
    put(sessionId: string, messages: readonly IMMessage[]) {
      const fresh = messages.filter(({ idClient }) => !known.has(recallNoticeOf(idClient)))
      const list = [...(lists.get(sessionId) ?? none)]
      if (fresh.length > 64 && fresh.every(({ idClient }) => !known.has(idClient))) {
        for (const message of fresh) known.set(message.idClient, message)
        lists.set(sessionId, [...list, ...fresh].sort(compareMessages))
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
