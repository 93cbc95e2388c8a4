import { pageOptions } from '@/serve/request'
import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import { homeApi, type CardPriceItem } from '@/serve/home'

let lastLoad = 0

/** The user's favourite cards of the catalogue. */
export const useCollectionStore = defineStore('CollectionStore', {
  state: () => ({ cardList: [] as CardPriceItem[] }),
  actions: {
    async getCardList(loadOptions = pageOptions) {
      const load = ++lastLoad
      const reply = await homeApi.getCollection(undefined, loadOptions)
      // A later load knows more than this one.
      if (load === lastLoad && reply?.resultCode === 200)
        this.cardList = (reply.data?.itemsInfo ?? []).map((item) => ({ ...item, isFavorite: true }))
      return reply
    },
    /** Type 0 adds the card, any other removes it. The caller's row changes once the backend has agreed. */
    async handleCollection(type: number, item: Pick<CardPriceItem, 'cardItemId' | 'id' | 'isFavorite'>) {
      const itemId = item.cardItemId ?? item.id
      if (itemId === undefined) return
      const reply = await (type === 0 ? homeApi.addCollection({ itemId }) : homeApi.delCollection(itemId))
      this.follow(item, reply?.resultCode === 200 ? type === 0 : Boolean(item.isFavorite))
    },
    /** The backend has agreed to what the user's heart says about a card. */
    follow(item: Pick<CardPriceItem, 'isFavorite'>, isFavorite: boolean) {
      item.isFavorite = isFavorite
      void this.getCardList()
    },
  },
})

on('accountReset', () => {
  // What is on its way belongs to the earlier person.
  lastLoad += 1
  useCollectionStore().$reset()
})
