import { shallowRef } from 'vue'
import { answers, type ThreadAction } from '@/components/offer/thread'
import type { EbayOfferBid } from '@/serve/order'
import type { ThreadState } from './useThread'

/** On eBay several people offer: the owner says what to do, then with whose offer. */
export function useEbayChoice(thread: ThreadState) {
  const action = shallowRef<ThreadAction>()
  const chosen = shallowRef<EbayOfferBid>()

  return {
    get action() {
      return action.value
    },
    get chosen() {
      return chosen.value
    },
    get actions(): ThreadAction[] {
      return thread.isEbay && thread.isOwner && thread.isOpen && thread.ebayRows.rows.some(({ isNeedAnswer }) => isNeedAnswer) ? answers : []
    },
    start: (wanted: ThreadAction) => void (action.value = wanted),
    choose: (offer: EbayOfferBid) => void (chosen.value = offer),
    leave() {
      action.value = undefined
      chosen.value = undefined
    },
  }
}
