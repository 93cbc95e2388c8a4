import { onScopeDispose } from 'vue'
import type { IMMessage } from './im'
import { tellAll } from './listeners'

/** Global events and their data. */
export interface GlobalEvents {
  /** The account has changed or signed out: everything kept for it must be cleared. */
  accountReset: void
  /** The server has ended the sign-in. */
  signInEnded: void
  /** The captcha is solved, so the backend accepts requests again. */
  captchaPassed: void
  isShowCodePopup: { value: boolean }
  /** The user has followed or unfollowed somebody. `follows` is the new number of followed people. */
  follow: { userId: number; isFollow: boolean; follows: number }
  /**
   * The platform has posted a message about an order, an offer or a plan. Sent without data after a reconnect, when
   * messages may have been missed.
   */
  news: IMMessage | undefined
  networkChange: unknown
  setSelGiftCard: unknown
  refreshData: unknown
}

type Name = keyof GlobalEvents
const listeners = new Map<Name, Set<(data: never) => void>>()

/** Returns a function that removes this listener. */
export function on<N extends Name>(name: N, listener: (data: GlobalEvents[N]) => void): () => void {
  const ownListener = (data: GlobalEvents[N]) => listener(data)
  const known = listeners.get(name) ?? new Set()
  listeners.set(name, known.add(ownListener))
  return () => void known.delete(ownListener)
}

export function emit<N extends Name>(
  name: N,
  ...[data]: undefined extends GlobalEvents[N] ? [data?: GlobalEvents[N]] : [data: GlobalEvents[N]]
) {
  tellAll(listeners.get(name) ?? [], data as never)
}

/** For components: removes the listener on unmount. */
export function useEvent<N extends Name>(name: N, listener: (data: GlobalEvents[N]) => void) {
  onScopeDispose(on(name, listener))
}
