import { computed, ref, shallowRef, watch } from 'vue'
import { counterpartOf } from '@/components/order/readOrder'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type OrderInfo, type OrderLogistics } from '@/serve/order'
import { userApi, type ShippingAddress, type UserProfile } from '@/serve/user'
import { currentUserId } from '@/utils/account'
import { readJson } from '@/utils/query'
import { hasParcels, sortParcels } from './orderParcels'

const quiet = { hideLoading: true }

/** An order with all that its page shows of it. It is read anew whenever the page shows, and when the other side has done something. */
export function useOrderDetail(orderNo: string) {
  const page = usePage()
  const order = shallowRef<OrderInfo>()
  const parcels = shallowRef<OrderLogistics[]>([])
  const warehouse = shallowRef<ShippingAddress>()
  const person = shallowRef<UserProfile>()
  /** What was said about a load that failed. */
  const failure = ref<string>()
  let newest = 0
  let loading = Promise.resolve()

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

  async function read() {
    if (!orderNo) return
    const run = ++newest
    const reply = await orderApi.getOrderDetail(orderNo, quiet)
    // A later one is under way, and knows more.
    if (run !== newest) return loading
    const found = reply?.resultCode === 200 ? reply.data : undefined
    failure.value = found ? undefined : (reply?.message ?? '')
    if (!found) return
    order.value = found
    const other = counterpartOf(found, currentUserId())
    if (hasParcels(found)) void readParcels()
    if (found.diliveryType === DeliveryType.warehouse) void readWarehouse()
    if (other && !person.value) void readPerson(other)
  }

  const load = () => (loading = read())

  page.onShow(() => void load())
  // Each step of an order comes as a card into the chat of its two sides.
  watch(
    () => kits.$UIKitNIM,
    (client, _, onCleanup) => {
      const stop = client?.on('msg', ({ attach }) => {
        const about = readJson<{ orderNo?: string | number }>(attach?.data)?.orderNo
        if (page.onTop.value && about && String(about) === orderNo) void load()
      })
      if (stop) onCleanup(stop)
    },
    { immediate: true },
  )
  // Those that came while the chat was away are not among them.
  watch(
    () => kits.$UIKitNIM?.connectState.value,
    (state) => state === 'connected' && page.onTop.value && void load(),
  )

  const sorted = computed(() => (order.value ? sortParcels(order.value, parcels.value, currentUserId()) : {}))

  return {
    load,
    get order() {
      return order.value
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
    get failure() {
      return failure.value
    },
  }
}
