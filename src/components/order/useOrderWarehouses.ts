import { shallowRef } from 'vue'
import { orderApi, type Warehouse } from '@/serve/order'

/** The warehouses that a filter of orders offers. Chosen ones that are no longer listed are ignored. */
export function useOrderWarehouses() {
  const warehouses = shallowRef<Warehouse[]>([])

  async function load() {
    const reply = await orderApi.getOrderWarehouseList(undefined, { hideLoading: true })
    if (reply?.data?.length) warehouses.value = reply.data
  }
  void load()

  const ids = () => warehouses.value.map(({ warehouseId }) => warehouseId)
  return {
    load,
    get ids() {
      return ids()
    },
    get options() {
      return warehouses.value.map(({ warehouseId, warehouseName }) => [warehouseId, warehouseName] as const)
    },
    /** Returns the request fields for the chosen warehouses. */
    filterBy(chosen: readonly number[]) {
      const wareconfigIds = chosen.filter((id) => ids().includes(id))
      return wareconfigIds.length > 0 ? { wareconfigIds } : {}
    },
  }
}
