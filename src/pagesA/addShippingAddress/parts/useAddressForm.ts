import { reactive } from 'vue'
import { createAddressProposal } from '@/components/address/addressChange'
import { toast } from '@/platform/dialogs'
import type { OpenArguments, Page } from '@/platform/pages'
import { isUnanswered } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { userApi, type NewAddress, type ShippingAddress } from '@/serve/user'
import { joinChange } from '@/services/joinChange'
import { tellOutcome } from '@/services/outcome'
import { backWithAddress, isPageBelow } from '@/services/returnTo'
import type { EditedAddress } from '@/store/cardMsg'
import { findSame, groupFields, readDraft, toSend } from './draft'

export interface AddressFormQuery {
  /** The one to change; absent for a new one. */
  data?: ShippingAddress
  /** The order that it is for. */
  orderNo?: string | 0
  /** It is for several orders that are paid together. */
  payOrderList?: boolean
  /** It is for an order that doesn't exist yet. */
  isPrePay?: boolean
  /** The order is paid: the other side has to agree. */
  edit?: EditedAddress
  isNoFromChat?: number
}

type FormPage = Page<unknown, { updateAddress: number }>
type PayingPage = '/pages/order/creatOrder/index' | '/pages/order/payOrderList/index'

export function useAddressForm(page: FormPage, { data, orderNo, payOrderList, isPrePay, edit, isNoFromChat }: AddressFormQuery) {
  const draft = reactive(readDraft(data))
  // Once it is stored, what follows may still fail: the next attempt changes it, and adds no second one.
  let stored = data
  const proposal = edit && createAddressProposal(page, edit, { depth: 2, fromChat: !isNoFromChat })

  async function add(sent: NewAddress): Promise<number | undefined> {
    const reply = await userApi.addAddress(sent)
    if (reply?.resultCode !== 200 && !isUnanswered(reply)) return undefined
    const id = reply?.data?.addressId ?? findSame((await userApi.getAddressList())?.data ?? [], sent)?.addressId
    if (!id) toast('网络异常，请重试')
    return id
  }

  /** Returns its id. */
  async function store(sent: NewAddress): Promise<number | undefined> {
    if (!stored) {
      const addressId = await add(sent)
      if (addressId) stored = { ...sent, addressId }
      return addressId
    }
    const { addressId } = stored
    const change = await joinChange({
      before: stored,
      read: () => userApi.getAddressDetail(addressId),
      fill: (found) => groupFields(toSend(readDraft(found))),
      form: groupFields(sent),
      body: ({ place, phone, ...rest }) => ({ ...rest, ...place, ...phone, addressId: String(addressId) }),
    })
    return change && (await tellOutcome(userApi.updateAddress(change))) ? addressId : undefined
  }

  /** The paying page keeps what was chosen on it, if it lies so many pages beneath; otherwise it is opened anew. */
  async function leadToPaying<T extends PayingPage>(target: T, query: OpenArguments<T>[0] & object, id: number, depth: number) {
    if (!isPageBelow(target, {}, depth)) return void (await page.replace(target, ...([query] as never)))
    await backWithAddress(page, id, depth)
  }

  /** An order that could not be paid for its address gets this one. */
  async function correctOrder(order: string, id: number) {
    const reply = await orderApi.postChgAddressCard({ orderNo: order, addressId: id })
    if (reply?.resultCode === 200) await leadToPaying('/pages/order/creatOrder/index', { orderNo: order }, id, 1)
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
    } else if (payOrderList) await leadToPaying('/pages/order/payOrderList/index', { addressId }, addressId, 2)
    else if (!orderNo) await page.back()
    else await leadToPaying('/pages/order/creatOrder/index', { orderNo, addressId }, addressId, 2)
  }

  return { draft, save }
}
