import { shallowRef } from 'vue'
import { confirm } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { userApi, type ShippingAddress } from '@/serve/user'

interface PayAddressOptions {
  /** What it is for. */
  query: () => { orderNo: string; payOrderList?: boolean } | { isPrePay: true }
  /** The user took another one. */
  picked?: (address: ShippingAddress) => unknown
}

/** Where the cards go. A later choice wins over whatever is still being read. */
export function usePayAddress({ query, picked }: PayAddressOptions) {
  const page = usePage()
  const address = shallowRef<ShippingAddress>()
  let last = 0

  /** Nothing when it can't be read, or when another one was chosen meanwhile. */
  async function take(addressId: number | string): Promise<ShippingAddress | undefined> {
    const own = ++last
    const reply = await userApi.getAddressDetail(addressId)
    if (own !== last || reply?.resultCode !== 200 || !reply.data) return undefined
    return (address.value = reply.data)
  }

  async function takeDefault() {
    const own = ++last
    const reply = await userApi.getDefaultAddress()
    if (own === last && reply?.resultCode === 200 && reply.data?.addressId) address.value = reply.data as ShippingAddress
  }

  const events = {
    async updateAddress(addressId: number) {
      const taken = await take(addressId)
      if (taken) await picked?.(taken)
    },
  }

  return {
    address,
    take,
    takeDefault,
    pick: () => page.open('/pagesA/shippingAddressList/index', { ...query(), selAddressId: address.value?.addressId }, { events }),
    /** The backend can't send anything there: parts of the address are missing. */
    async complete() {
      const isWanted = await confirm({ content: '该地址格式不对，请重新完善所选地址省市区信息', confirmText: '去修改' })
      if (isWanted) await page.open('/pagesA/addShippingAddress/index', { ...query(), data: address.value }, { events })
    },
  }
}
