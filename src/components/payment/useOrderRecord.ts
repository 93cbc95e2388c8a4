import { ref, shallowRef } from 'vue'
import { fetchOrder } from '@/components/order/fetchOrder'
import { orderApi, type OrderInfo } from '@/serve/order'
import { isPaidOrClosed } from './paymentState'

/** The order that a page takes the payment for. `firstOrderNo` is empty while the order has not been made. */
export function useOrderRecord(firstOrderNo: string) {
  const orderNo = ref(firstOrderNo)
  const order = shallowRef<OrderInfo>()
  /** The backend's message when the order could not be loaded. */
  const failure = ref<string>()

  /** Requests the order, but leaves it to the caller to store it in `order`. */
  async function load(): Promise<OrderInfo | undefined> {
    failure.value = undefined
    const reply = await orderApi.getOrderDetail(orderNo.value, { hideLoading: true })
    if (reply?.resultCode === 200 && reply.data) return reply.data
    failure.value = reply?.message ?? ''
    return undefined
  }

  /** Updates the order in the background. Returns undefined, and keeps the old record, when there is no response. */
  async function refresh(number = orderNo.value): Promise<OrderInfo | undefined> {
    const now = await fetchOrder(number)
    if (now) order.value = now
    return now
  }

  return {
    orderNo,
    order,
    failure,
    load,
    refresh,
    /** Options for `usePaying`. */
    payingOptions: {
      orderNo: () => orderNo.value,
      async isPaid(number: string) {
        const now = await refresh(number)
        return now && isPaidOrClosed(now)
      },
      resultPage: () => `/pages/order/orderDetail?orderNo=${orderNo.value}`,
    },
  }
}

export type OrderRecord = ReturnType<typeof useOrderRecord>
