import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import type { OfferedCard, WantedCard } from '@/serve/cardListing'

const noDelivery = '请选择发货方式'

/** The draft of an exchange listing. Cleared when the listing is published, or when a card is saved in the card editor. */
export const usePublishCardStore = defineStore('publishCard', {
  state: () => ({
    cardList: [] as OfferedCard[],
    wantCardList: [] as WantedCard[],
    requestData: {
      /** The listing being edited; 0 for a new one. */
      listingId: 0,
      /** 1 篮球, 2 足球, 3 TGA, 4 橄榄球, 5 棒球; 0 when none is chosen. */
      sportId: 0,
      sellCardIds: '',
      wantCardIds: '',
      comment: '',
      /** Yuan. Text while the user types, then a number. */
      margin: '' as number | string,
      shippingMethods: noDelivery,
      /** 0 by mail, 1 in person. */
      diliveryType: 0,
    },
    /** `checkedOne`: by mail, `checkedTwo`: in person. At most one is true. */
    checkboxData: { checkedOne: false, checkedTwo: false },
    /** Id of the selected row in catalogue searches. */
    selectId: 0,
  }),
  actions: {
    addCard(card: OfferedCard | WantedCard, kind?: 'want' | 'trade') {
      if (kind === 'want') this.wantCardList.push(card as WantedCard)
      else this.cardList.push(card as OfferedCard)
    },
    delCard(index: number, kind?: 'want' | 'trade') {
      const list = kind === 'want' ? this.wantCardList : this.cardList
      list.splice(index, 1)
    },
    updateCardList(cards: OfferedCard[]) {
      this.cardList = cards
    },
    updateWantCardList(cards: WantedCard[]) {
      this.wantCardList = cards
    },
    updateSelectId(id: number) {
      this.selectId = id
    },
    /** Keeps the sport and the delivery type for the next listing. */
    clearCard() {
      this.cardList = []
      this.wantCardList = []
      Object.assign(this.requestData, {
        listingId: 0,
        sellCardIds: '',
        wantCardIds: '',
        comment: '',
        margin: '',
        shippingMethods: noDelivery,
      })
      this.checkboxData = { checkedOne: false, checkedTwo: false }
      this.selectId = 0
    },
  },
})

on('accountReset', () => usePublishCardStore().$reset())
