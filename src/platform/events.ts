import { onScopeDispose } from 'vue'
import type { IMMessage } from './im'
import { tellAll } from './listeners'

/** Global events and what each carries. Add a line for a new one. */
export interface GlobalEvents {
  /** Whoever keeps something of the signed-in person lets go of it. */
  accountReset: void
  /** The server took the sign-in back. */
  signInEnded: void
  /** The backend has lifted its limit. */
  captchaPassed: void
  isShowCodePopup: { value: boolean }
  /** The user follows somebody, or no longer; `follows`: so many do now. */
  follow: { userId: number; isFollow: boolean; follows: number }
  /** The platform has posted something into a chat: an order, an offer or a plan has moved. Nothing once the chats are back, which may have missed some. */
  news: IMMessage | undefined
  networkChange: unknown
  setSelGiftCard: unknown
  refreshData: unknown
}

type Name = keyof GlobalEvents
const listeners = new Map<Name, Set<(data: never) => void>>()

/** Returns what removes this listener, and only this one. */
export function on<N extends Name>(name: N, listener: (data: GlobalEvents[N]) => void): () => void {
  const own = (data: GlobalEvents[N]) => listener(data)
  const known = listeners.get(name) ?? new Set()
  listeners.set(name, known.add(own))
  return () => void known.delete(own)
}

export function emit<N extends Name>(
  name: N,
  ...[data]: undefined extends GlobalEvents[N] ? [data?: GlobalEvents[N]] : [data: GlobalEvents[N]]
) {
  tellAll(listeners.get(name) ?? [], data as never)
}

/** For components: the listener leaves with them. */
export function useEvent<N extends Name>(name: N, listener: (data: GlobalEvents[N]) => void) {
  onScopeDispose(on(name, listener))
}
