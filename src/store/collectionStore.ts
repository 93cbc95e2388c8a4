import { pageOptions } from '@/serve/request'
import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import { homeApi, type CardPriceItem } from '@/serve/home'

let lastLoad = 0

/** The user's favourite cards from the catalogue. */
export const useCollectionStore = defineStore('CollectionStore', {
  state: () => ({ cardList: [] as CardPriceItem[] }),
  actions: {
    async getCardList(loadOptions = pageOptions) {
      const load = ++lastLoad
      const reply = await homeApi.getCollection(undefined, loadOptions)
      // A newer request replaces this one.
      if (load === lastLoad && reply?.resultCode === 200)
        this.cardList = (reply.data?.itemsInfo ?? []).map((item) => ({ ...item, isFavorite: true }))
      return reply
    },
    /** Type 0 adds the card, any other type removes it. Updates the caller's row after the backend's response. */
    async handleCollection(type: number, item: Pick<CardPriceItem, 'cardItemId' | 'id' | 'isFavorite'>) {
      const itemId = item.cardItemId ?? item.id
      if (itemId === undefined) return
      const reply = await (type === 0 ? homeApi.addCollection({ itemId }) : homeApi.delCollection(itemId))
      this.applyFavorite(item, reply?.resultCode === 200 ? type === 0 : Boolean(item.isFavorite))
    },
    /** Call after the backend has saved a favourite: updates the row and reloads the list. */
    applyFavorite(item: Pick<CardPriceItem, 'isFavorite'>, isFavorite: boolean) {
      item.isFavorite = isFavorite
      void this.getCardList()
    },
  },
})

on('accountReset', () => {
  // Pending responses belong to the previous account.
  lastLoad += 1
  useCollectionStore().$reset()
})
