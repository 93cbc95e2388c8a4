import { tellAll } from '../listeners'

type Listener = (data: unknown) => void
type Loose = Record<string, unknown>

/** One end of the channel between a page and its opener. `Sent` and `Heard` map event names to their data. */
export interface ChannelEnd<Sent = Loose, Heard = Loose> {
  emit<Name extends keyof Sent & string>(name: Name, ...data: undefined extends Sent[Name] ? [data?: Sent[Name]] : [data: Sent[Name]]): void
  on<Name extends keyof Heard & string>(name: Name, listener: (data: Heard[Name]) => void): () => void
}

/** One direction of a channel. Buffers events until their first listener is added. */
function createLine() {
  const listeners = new Map<string, Set<Listener>>()
  const waiting = new Map<string, unknown[]>()
  return {
    send(name: string, data?: unknown) {
      const known = listeners.get(name)
      if (known) tellAll(known, data)
      else waiting.set(name, [...(waiting.get(name) ?? []), data])
    },
    listen(name: string, listener: Listener) {
      const known = listeners.get(name) ?? new Set()
      listeners.set(name, known.add(listener))
      const kept = waiting.get(name) ?? []
      waiting.delete(name)
      for (const data of kept) tellAll([listener], data)
      return () => void known.delete(listener)
    },
  }
}

export function createChannel(): { opener: ChannelEnd; opened: ChannelEnd } {
  const toOpened = createLine()
  const toOpener = createLine()
  return {
    opener: { emit: toOpened.send, on: toOpener.listen },
    opened: { emit: toOpener.send, on: toOpened.listen },
  }
}

/** Opener of pages that no other page has opened. Does nothing. */
export const silentEnd: ChannelEnd = { emit: () => undefined, on: () => () => undefined }
