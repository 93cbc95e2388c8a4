import { reactive } from 'vue'
import { createAddressProposal } from '@/components/address/addressChange'
import { toast } from '@/platform/dialogs'
import type { OpenArguments, Page } from '@/platform/pages'
import { isUnanswered } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { userApi, type NewAddress, type ShippingAddress } from '@/serve/user'
import { prepareUpdate } from '@/services/prepareUpdate'
import { tellOutcome } from '@/services/outcome'
import { backWithAddress, isPageBelow } from '@/services/returnTo'
import type { EditedAddress } from '@/store/cardMsg'
import { findSame, groupFields, readDraft, toSend } from './draft'

export interface AddressFormQuery {
  /** The address to change. Missing for a new one. */
  data?: ShippingAddress
  /** The order that needs the address. */
  orderNo?: string | 0
  /** The address is for several orders that are paid together. */
  payOrderList?: boolean
  /** The address is for an order that doesn't exist yet. */
  isPrePay?: boolean
  /** Set for a paid order: the other side must accept the new address. */
  edit?: EditedAddress
  isNoFromChat?: number
}

type FormPage = Page<unknown, { updateAddress: number }>
type PayingPage = '/pages/order/creatOrder/index' | '/pages/order/payOrderList/index'

export function useAddressForm(page: FormPage, { data, orderNo, payOrderList, isPrePay, edit, isNoFromChat }: AddressFormQuery) {
  const draft = reactive(readDraft(data))
  // The stored address. If a step after the first save fails, the next attempt changes this address instead of adding another.
  let stored = data
  const proposal = edit && createAddressProposal(page, edit, { depth: 2, fromChat: !isNoFromChat })

  async function add(sent: NewAddress): Promise<number | undefined> {
    const reply = await userApi.addAddress(sent)
    if (reply?.resultCode !== 200 && !isUnanswered(reply)) return undefined
    const id = reply?.data?.addressId ?? findSame((await userApi.getAddressList())?.data ?? [], sent)?.addressId
    if (!id) toast('网络异常，请重试')
    return id
  }

  /** Creates or updates the address and returns its id. */
  async function store(sent: NewAddress): Promise<number | undefined> {
    if (!stored) {
      const addressId = await add(sent)
      if (addressId) stored = { ...sent, addressId }
      return addressId
    }
    const { addressId } = stored
    const change = await prepareUpdate({
      before: stored,
      read: () => userApi.getAddressDetail(addressId),
      toFields: (found) => groupFields(toSend(readDraft(found))),
      editedFields: groupFields(sent),
      toBody: ({ place, phone, ...rest }) => ({ ...rest, ...place, ...phone, addressId: String(addressId) }),
    })
    return change && (await tellOutcome(userApi.updateAddress(change))) ? addressId : undefined
  }

  /** Returns to the payment page if it lies `depth` pages below, where it has kept the user's choices. Otherwise opens it. */
  async function openPaymentPage<T extends PayingPage>(target: T, query: OpenArguments<T>[0] & object, id: number, depth: number) {
    if (!isPageBelow(target, {}, depth)) return void (await page.replace(target, ...([query] as never)))
    await backWithAddress(page, id, depth)
  }

  /** Sets this address for an order whose payment failed because of its address. */
  async function correctOrder(order: string, id: number) {
    const reply = await orderApi.postChgAddressCard({ orderNo: order, addressId: id })
    if (reply?.resultCode === 200) await openPaymentPage('/pages/order/creatOrder/index', { orderNo: order }, id, 1)
    else toast(isUnanswered(reply) ? '网络异常，请重试' : (reply?.message ?? ''))
  }

  async function save() {
    const sent = toSend(draft)
    const addressId = await store(sent)
    if (!addressId) return
    if (proposal) await proposal.send({ ...sent, addressId })
    else if (data && orderNo && !payOrderList) await correctOrder(orderNo, addressId)
    else if (data && (payOrderList || isPrePay)) await backWithAddress(page, addressId)
    else if (data) {
      page.opener.emit('updateAddress', addressId)
      await page.back()
    } else if (payOrderList) await openPaymentPage('/pages/order/payOrderList/index', { addressId }, addressId, 2)
    else if (!orderNo) await page.back()
    else await openPaymentPage('/pages/order/creatOrder/index', { orderNo, addressId }, addressId, 2)
  }

  return { draft, save }
}
