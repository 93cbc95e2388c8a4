import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import type { OrderInfo, WareCard } from '@/serve/order'

/** `img`: the address of its card's picture. */
export type OrderToPay = OrderInfo & { img?: string }

/** What the merged payment opens with, and what a paying page finds again after the bank's cashier stood in its place. */
export const usePayOrderStore = defineStore('payOrder', {
  state: () => ({
    payOrderList: [] as OrderToPay[],
    /** Whoever comes back takes it and leaves it empty. */
    bankPayOrderList: [] as OrderToPay[] | WareCard[],
  }),
  actions: {
    changePayOrderList(orders: OrderToPay[]) {
      this.payOrderList = orders
    },
    changeBankPayOrderList(held: OrderToPay[] | WareCard[]) {
      this.bankPayOrderList = held
    },
  },
})

on('accountReset', () => usePayOrderStore().$reset())
