import { defineStore } from 'pinia'
import { on } from '@/platform/events'

/** A card on offer in a group, as the page that shows and makes them takes it. */
export interface GroupTradeCard {
  scene?: string
  /** The group's id. */
  to?: string
  img?: string
  title?: string
  price?: number | string
  /** JSON text of the offered cards. */
  msg?: string
  canEdit?: boolean
  fromUserId?: number | string
  tradeId?: number | string
}

/** What the group trade page opens with. */
export const useTradeStore = defineStore('trade', {
  state: () => ({
    /** Where a new card goes. */
    groupTrade: {} as { scene?: string; to?: string },
    /** Empty for a new card. */
    curGroupCard: {} as GroupTradeCard,
  }),
  actions: {
    setGroupTrade(chat?: { scene: string; to: string } | null) {
      if (chat) this.groupTrade = chat
    },
    clearGroupTrade() {
      this.groupTrade = {}
    },
    setCurGroupCard(card?: GroupTradeCard | null) {
      this.curGroupCard = card ?? {}
    },
  },
})

on('accountReset', () => useTradeStore().$reset())
