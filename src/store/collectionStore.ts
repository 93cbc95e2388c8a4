import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import { homeApi, type CardPriceItem } from '@/serve/home'

let lastLoad = 0

/** The user's favourite cards of the catalogue. */
export const useCollectionStore = defineStore('CollectionStore', {
  state: () => ({ cardList: [] as CardPriceItem[] }),
  actions: {
    async getCardList() {
      const load = ++lastLoad
      const reply = await homeApi.getCollection()
      // A later load knows more than this one
      if (load !== lastLoad || reply?.resultCode !== 200) return
      this.cardList = (reply.data?.itemsInfo ?? []).map((item) => ({ ...item, isFavorite: true }))
    },
    /** Type 0 adds the card, any other removes it. The caller's own row changes as soon as the server agrees. */
    async handleCollection(type: number, item: Pick<CardPriceItem, 'cardItemId' | 'id' | 'isFavorite'>) {
      const itemId = item.cardItemId ?? item.id
      if (itemId === undefined) return
      const reply = await (type === 0 ? homeApi.addCollection({ itemId }) : homeApi.delCollection(itemId))
      if (reply?.resultCode === 200) item.isFavorite = type === 0
      void this.getCardList()
    },
  },
})

on('accountReset', () => useCollectionStore().$reset())
