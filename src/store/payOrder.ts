import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import type { OrderInfo } from '@/serve/order'

/** `img`: URL of the card's picture. */
export type OrderToPay = OrderInfo & { img?: string }

/** The orders to be paid together, for the payment page. */
export const usePayOrderStore = defineStore('payOrder', {
  state: () => ({ payOrderList: [] as OrderToPay[] }),
  actions: {
    changePayOrderList(orders: OrderToPay[]) {
      this.payOrderList = orders
    },
  },
})

on('accountReset', () => usePayOrderStore().$reset())
