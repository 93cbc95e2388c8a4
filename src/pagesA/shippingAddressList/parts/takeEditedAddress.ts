import type { EditedAddress, useCardMsgStore } from '@/store/cardMsg'

/**
 * Returns the paid order whose address the user wants to change. Also removes it from the store, so that a later selection of an
 * address can't change it.
 */
export function takeEditedAddress(store: ReturnType<typeof useCardMsgStore>, orderNo: string | undefined): EditedAddress | undefined {
  const { editAddress } = store
  store.setCurEditAddress()
  return editAddress.orderNo && String(editAddress.orderNo) === String(orderNo) ? (editAddress as EditedAddress) : undefined
}
