import { defineStore } from 'pinia'
import type { DeliveryType } from '@/serve/order'

/** A paid order that is to be sent elsewhere, while its new address is being chosen. */
export interface EditedAddress {
  orderNo: string
  /** The other side, who has to agree. */
  userId: number
  /** Where it goes now; -1 nowhere yet. */
  addressId: number
  diliveryType: DeliveryType
}

/** What chats and orders hand each other. Not kept for the next start: an address chosen then would move an old order. */
export const useCardMsgStore = defineStore('cardMsg', {
  state: () => ({
    editAddress: {} as Partial<EditedAddress>,
  }),
  actions: {
    setCurEditAddress(change?: EditedAddress) {
      this.editAddress = change ?? {}
    },
  },
})
