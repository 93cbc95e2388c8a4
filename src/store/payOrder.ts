import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import type { OrderInfo } from '@/serve/order'

/** `img`: the address of its card's picture. */
export type OrderToPay = OrderInfo & { img?: string }

/** What the merged payment opens with. */
export const usePayOrderStore = defineStore('payOrder', {
  state: () => ({ payOrderList: [] as OrderToPay[] }),
  actions: {
    changePayOrderList(orders: OrderToPay[]) {
      this.payOrderList = orders
    },
  },
})

on('accountReset', () => usePayOrderStore().$reset())
