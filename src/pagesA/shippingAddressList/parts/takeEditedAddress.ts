import type { EditedAddress, useCardMsgStore } from '@/store/cardMsg'

/** The paid order whose address is to change. It leaves the store at once, so that no later choice of an address moves it. */
export function takeEditedAddress(store: ReturnType<typeof useCardMsgStore>, orderNo: string | undefined): EditedAddress | undefined {
  const { editAddress } = store
  store.setCurEditAddress()
  return editAddress.orderNo && String(editAddress.orderNo) === String(orderNo) ? (editAddress as EditedAddress) : undefined
}
