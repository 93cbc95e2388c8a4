import { computed, shallowRef, watch } from 'vue'
import { counterpartOf } from '@/components/order/readOrder'
import { useRecord } from '@/components/page/useRecord'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type OrderLogistics } from '@/serve/order'
import { userApi, type ShippingAddress, type UserProfile } from '@/serve/user'
import { currentUserId } from '@/utils/account'
import { readJson } from '@/utils/query'
import { hasParcels, sortParcels } from './orderParcels'

const quiet = { hideLoading: true }

/** An order with all that its page shows of it. It is read anew whenever the page shows, and when the other side has done something. */
export function useOrderDetail(orderNo: string) {
  const page = usePage()
  const record = useRecord({ load: () => orderApi.getOrderDetail(orderNo), when: () => orderNo !== '', reloadsOnReturn: true })
  const parcels = shallowRef<OrderLogistics[]>([])
  const warehouse = shallowRef<ShippingAddress>()
  const person = shallowRef<UserProfile>()

  async function readParcels() {
    const reply = await orderApi.getLogistic(orderNo, quiet)
    if (reply?.resultCode === 200 && reply.data?.list?.length) parcels.value = reply.data.list
  }

  async function readWarehouse() {
    const reply = await orderApi.getReceiveAddress({ orderNo }, quiet)
    if (reply?.resultCode === 200) warehouse.value = reply.data
  }

  async function readPerson(userId: number) {
    const reply = await userApi.getOtherUserInfo(userId)
    if (reply?.resultCode === 200) person.value = reply.data
  }

  watch(
    () => record.data,
    (order) => {
      if (!order) return
      const other = counterpartOf(order, currentUserId())
      if (hasParcels(order)) void readParcels()
      if (order.diliveryType === DeliveryType.warehouse) void readWarehouse()
      if (other && !person.value) void readPerson(other)
    },
  )

  // Each step of an order comes as a card into the chat of its two sides.
  watch(
    () => kits.$UIKitNIM,
    (client, _, onCleanup) => {
      const stop = client?.on('msg', ({ attach }) => {
        const about = readJson<{ orderNo?: string | number }>(attach?.data)?.orderNo
        if (page.onTop.value && about && String(about) === orderNo) void record.renew()
      })
      if (stop) onCleanup(stop)
    },
    { immediate: true },
  )
  // Those that came while the chat was away are not among them.
  watch(
    () => kits.$UIKitNIM?.connectState.value,
    (state) => state === 'connected' && page.onTop.value && void record.renew(),
  )

  const sorted = computed(() => (record.data ? sortParcels(record.data, parcels.value, currentUserId()) : {}))

  return {
    record,
    get order() {
      return record.data
    },
    get parcels() {
      return sorted.value
    },
    get warehouse() {
      return warehouse.value
    },
    /** The other side; nothing while nobody knows. */
    get person() {
      return person.value
    },
  }
}
