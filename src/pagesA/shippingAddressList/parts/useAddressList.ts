/*
 * Loads the user's addresses and lets the user delete one or make it the default. A new default is
 * shown at once by an override that hides the flags of the rows, and the override is lifted when
 * the request and any reload are over. The rows themselves are never edited here; changes reach
 * them by reloading the list.
 */
import { ref } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { confirm, toast } from '@/platform/dialogs'
import { userApi, type ShippingAddress } from '@/serve/user'
import { prepareUpdate } from '@/services/prepareUpdate'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

/**
 * The user's addresses, and the actions on them. `complete` opens an address for editing, after the backend has refused its region.
 */
export function useAddressList(complete: (address: ShippingAddress) => unknown) {
  const list = usePagedList({
    load: (_page, _size, loadOptions) => userApi.getAddressList(undefined, loadOptions),
    // The reply holds the whole list, so page and size are ignored and no further page is asked
    // for.
    rows: (rows) => ({ rows, more: false }),
    keyOf: ({ addressId }) => addressId,
    ownRecords: true,
  })
  /** Id of the address shown as default while the request runs. */
  const nextDefault = ref<number>()

  // While the override is set, the old default loses its mark at the same moment as the new one
  // gets it.
  const isDefault = ({ addressId, defaultFlag }: ShippingAddress) =>
    nextDefault.value === undefined ? defaultFlag === 1 : addressId === nextDefault.value

  const makeDefault = createSingleFlight(async (address: ShippingAddress) => {
    if (address.defaultFlag === 1) return
    nextDefault.value = address.addressId
    const change = await prepareUpdate({
      before: address,
      read: () => userApi.getAddressDetail(address.addressId),
      toFields: (stored) => stored,
      editedFields: { ...address, defaultFlag: 1 },
      toBody: (now) => ({ ...now, addressId: String(address.addressId), isResolve: true }),
    })
    const reply = change && (await userApi.updateAddress(change))
    // Without a response, the address may have become the default.
    if (reply?.resultCode !== 500) await list.refresh()
    // Must follow the refresh: the old rows still have their former flags, so clearing it earlier
    // would briefly show the old default again. After a 500 there is no reload, and the mark
    // returns to the old default.
    nextDefault.value = undefined
    // Nothing was sent in this case. Without this return, the missing reply would be reported as a
    // network error.
    if (!change) return
    if (reply?.resultCode === 500) {
      const question = { content: '该地址格式不对，请重新完善所选地址省市区信息', confirmText: '去修改' }
      if (await confirm(question)) complete(address)
    } else if (!reply) toast('网络异常，请重试')
    else if (reply.resultCode !== 200) toast(reply.message)
  })

  // The list is reloaded after a refused deletion too, because the outcome isn't looked at here.
  const remove = createSingleFlight(async ({ addressId }: ShippingAddress) => {
    if (!(await confirm({ content: '是否确定删除该地址？' }))) return
    await tellOutcome(userApi.deleteAddress(addressId), '删除成功')
    await list.refresh()
  })

  return { list, isDefault, makeDefault, remove }
}
