import { ref } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { confirm, toast } from '@/platform/dialogs'
import { userApi, type ShippingAddress } from '@/serve/user'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

/** The user's addresses, and what can be done with them. `complete` opens one whose region the backend does not take. */
export function useAddressList(complete: (address: ShippingAddress) => unknown) {
  const list = usePagedList({
    load: () => userApi.getAddressList(),
    rows: (rows) => ({ rows, more: false }),
    keyOf: ({ addressId }) => addressId,
  })
  /** Shown as the default one while the backend is being told. */
  const nextDefault = ref<number>()

  const isDefault = ({ addressId, defaultFlag }: ShippingAddress) => (nextDefault.value === undefined ? defaultFlag === 1 : addressId === nextDefault.value)

  const makeDefault = createSingleFlight(async (address: ShippingAddress) => {
    if (address.defaultFlag === 1) return
    nextDefault.value = address.addressId
    const reply = await userApi.updateAddress({ ...address, addressId: String(address.addressId), defaultFlag: 1, isResolve: true })
    if (reply?.resultCode === 200) await list.refresh()
    nextDefault.value = undefined
    if (reply?.resultCode === 500) {
      const question = { content: '该地址格式不对，请重新完善所选地址省市区信息', confirmText: '去修改' }
      if (await confirm(question)) complete(address)
    } else if (!reply) toast('网络异常，请重试')
    else if (reply.resultCode !== 200) toast(reply.message)
  })

  const remove = createSingleFlight(async ({ addressId }: ShippingAddress) => {
    if (!(await confirm({ content: '是否确定删除该地址？' }))) return
    await tellOutcome(userApi.deleteAddress(addressId), '删除成功')
    await list.refresh()
  })

  return { list, isDefault, makeDefault, remove }
}
