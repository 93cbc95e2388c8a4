import { ref, shallowRef, watch } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { isNotFound, isUnanswered, type LoadOptions, type Reply } from '@/serve/operation'
import { silentOptions } from '@/serve/request'
import { userApi, type ShippingAddress } from '@/serve/user'

interface PayAddressOptions {
  /** Tells the address pages which order the address is for. */
  query: () => { orderNo: string; payOrderList?: boolean } | { isPrePay: true }
  /** Called after the user has chosen another address. */
  picked?: (address: ShippingAddress) => unknown
}

async function isDeleted({ addressId }: ShippingAddress): Promise<boolean> {
  const reply = await userApi.getAddressDetail(addressId, silentOptions)
  return isNotFound(reply) || (reply?.resultCode === 200 && !reply.data?.addressId)
}

/** The receiver's address for a payment. The latest choice wins over responses to earlier ones. */
export function usePayAddress({ query, picked }: PayAddressOptions) {
  const page = usePage()
  const address = shallowRef<ShippingAddress>()
  const isLoading = ref(false)
  /** The default address got no response, and must be requested again. */
  const isDue = ref(false)
  let newestId = 0

  /** A failed request leaves no address: the parcel must not go to the previous one. */
  async function read(request: Reply<Partial<ShippingAddress>>, isDefault = false): Promise<ShippingAddress | undefined> {
    const requestId = ++newestId
    const isSecond = isDue.value && isDefault
    isLoading.value = true
    const reply = await request
    if (requestId !== newestId) return undefined
    isLoading.value = false
    address.value = reply?.resultCode === 200 && reply.data?.addressId ? (reply.data as ShippingAddress) : undefined
    if (isUnanswered(reply) && !isSecond) toast('网络异常，请重新选择收货地址')
    isDue.value = isDefault && isUnanswered(reply)
    return address.value
  }

  const take = (addressId: number | string) => read(userApi.getAddressDetail(addressId))

  const takeDefault = (loadOptions?: LoadOptions) => read(userApi.getDefaultAddress(undefined, loadOptions), true)
  const isMissing = () => isDue.value && !address.value
  useAutoRefresh(
    async (loadOptions) => {
      if (isMissing() && !isLoading.value) await takeDefault(loadOptions)
      return !isMissing()
    },
    { pollWhile: isMissing },
  )

  let handledId: number | undefined
  const events = {
    async updateAddress(addressId: number) {
      handledId = addressId
      page.keep({ addressId })
      const taken = await take(addressId)
      if (taken) await picked?.(taken)
    },
  }
  watch(
    () => Number(page.query.addressId),
    (addressId) => addressId && addressId !== handledId && void events.updateAddress(addressId),
  )

  const pick = () => page.open('/pagesA/shippingAddressList/index', { ...query(), selAddressId: address.value?.addressId }, { events })

  return {
    address,
    /** The user can't pay while this is true. */
    isLoading,
    take,
    takeDefault: () => takeDefault(),
    pick,
    /**
     * For an address that the backend has refused with `message`: offers to edit an incomplete one, or else to select another. Returns
     * false if it was deleted on another phone.
     */
    async complete(message = ''): Promise<boolean> {
      const refused = address.value
      if (refused && (await isDeleted(refused))) {
        address.value = undefined
        if (await confirm({ content: '该地址已删除，请选择其他收货地址', confirmText: '去选择' })) await pick()
        return false
      }
      if (message && !/省市区|格式|完善|完整/.test(message)) {
        if (await confirm({ content: message, confirmText: '去选择' })) await pick()
        return true
      }
      const isWanted = await confirm({ content: '该地址格式不对，请重新完善所选地址省市区信息', confirmText: '去修改' })
      if (isWanted) await page.open('/pagesA/addShippingAddress/index', { ...query(), data: address.value }, { events })
      return true
    },
  }
}

export type PayAddress = ReturnType<typeof usePayAddress>
