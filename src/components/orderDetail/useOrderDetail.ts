/*
 * Loads an order and gathers what its detail page shows around it. `useRecord` drives `load`,
 * which fetches the order first, because its status and delivery type decide whether parcels and
 * the warehouse address are requested. A watcher on the loaded order fetches the other side's
 * profile, and the parcels are sorted again when the order or their list changes.
 */
import { isOpenOrder } from '@/components/order/orderState'
import type { LoadOptions } from '@/serve/operation'
import { silentOptions } from '@/serve/request'
import { computed, shallowRef, watch } from 'vue'
import { counterpartOf } from '@/components/order/readOrder'
import { useRecord } from '@/components/page/useRecord'
import { DeliveryType, orderApi, type OrderLogistics } from '@/serve/order'
import { userApi, type ShippingAddress, type UserProfile } from '@/serve/user'
import { currentUserId } from '@/utils/account'
import { sleep } from '@/utils/timing'
import { hasParcels, sortParcels } from './orderParcels'

/** An order with its parcels, warehouse address and other side. */
export function useOrderDetail(orderNo: string) {
  // `load` touches the refs declared below only after its first `await`, so it may be called
  // before they exist.
  const record = useRecord({ load, when: () => orderNo !== '', pollWhile: (order) => isOpenOrder(order) })
  const parcels = shallowRef<OrderLogistics[]>([])
  const warehouse = shallowRef<ShippingAddress>()
  const person = shallowRef<UserProfile>()

  /** Waits up to a second for parcels and address: they stand above the cards, which would jump. */
  async function load(loadOptions: LoadOptions) {
    const reply = await orderApi.getOrderDetail(orderNo, loadOptions)
    const order = reply?.data
    const parts = order ? [hasParcels(order) && readParcels(), order.diliveryType === DeliveryType.warehouse && readWarehouse()] : []
    // A request slower than a second is not cancelled: it fills its ref after `load` has returned.
    await Promise.race([Promise.all(parts), sleep(1000)])
    return reply
  }

  // The backend refuses requests for parcels that don't exist yet: fail silently.
  async function readParcels() {
    const reply = await orderApi.getLogistic(orderNo, silentOptions)
    // A failed or empty reply keeps the parcels of an earlier load.
    if (reply?.resultCode === 200 && reply.data?.list?.length) parcels.value = reply.data.list
  }

  async function readWarehouse() {
    const reply = await orderApi.getReceiveAddress({ orderNo }, silentOptions)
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
      // Once loaded, the profile is not fetched again on reloads; after a failure the next change
      // of the order retries it.
      if (other && !person.value) void readPerson(other)
    },
  )

  const sorted = computed(() => (record.data ? sortParcels(record.data, parcels.value, currentUserId()) : {}))

  return {
    record,
    // Getters read the current value at each access; destructuring the result would freeze it.
    get order() {
      return record.data
    },
    get parcels() {
      return sorted.value
    },
    get warehouse() {
      return warehouse.value
    },
    /** The other side's profile; undefined until loaded. */
    get person() {
      return person.value
    },
  }
}
