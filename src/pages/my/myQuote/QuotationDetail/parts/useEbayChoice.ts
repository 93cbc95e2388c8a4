import { computed, shallowRef } from 'vue'
import { answers, type ThreadAction } from '@/components/offer/thread'
import type { EbayOfferBid } from '@/serve/order'
import type { ThreadState } from './useThread'

/** Answers to offers from eBay, where several people can bid: the owner first selects an action, then an offer. */
export function useEbayChoice(thread: ThreadState) {
  const action = shallowRef<ThreadAction>()
  const chosenId = shallowRef<number>()
  const waiting = computed(() => thread.ebayRows.rows.filter(({ isNeedAnswer }) => isNeedAnswer))
  // Looked up by id, because the rows can reload and the offer can be answered on another phone.
  const chosen = computed(() => waiting.value.find(({ auctionOfferDetailID }) => auctionOfferDetailID === chosenId.value))

  /** The same list, limited to the offers that await an answer. */
  const choices: ThreadState['ebayRows'] = Object.create(thread.ebayRows, {
    rows: { get: () => waiting.value },
    keys: { get: () => waiting.value.map(({ auctionOfferDetailID }) => auctionOfferDetailID) },
  })

  return {
    get list() {
      return action.value ? choices : thread.ebayRows
    },
    get action() {
      return action.value
    },
    get chosen() {
      return chosen.value
    },
    get actions(): ThreadAction[] {
      return thread.isEbay && thread.isOwner && thread.isOpen && waiting.value.length > 0 ? answers : []
    },
    start: (wanted: ThreadAction) => void (action.value = wanted),
    choose: ({ auctionOfferDetailID }: EbayOfferBid) => void (chosenId.value = auctionOfferDetailID),
    leave() {
      action.value = undefined
      chosenId.value = undefined
    },
  }
}
