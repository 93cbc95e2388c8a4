/*
 * Fetches a merchant's shipping rules once the page has painted, and exposes `load` so that a
 * failed request can be repeated.
 */
import { reactive, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { whenPainted } from '@/platform/lazyCode'
import { configApi, type ShipRuleGroup } from '@/serve/config'
import { createSingleFlight } from '@/utils/timing'

/** A merchant's own shipping rules, with the shop's introduction. */
export function useShippingRules(groupId: () => number | undefined) {
  const group = shallowRef<ShipRuleGroup>()

  const load = createSingleFlight(async () => {
    const id = groupId()
    // Without an id there is nothing to ask for yet. A loaded group is kept, so further calls send
    // no request.
    if (!id || group.value) return
    const reply = await configApi.getShipRuleDetail(id, { hideLoading: true })
    if (reply?.resultCode === 200 && reply.data) group.value = reply.data
    else toast('获取物流信息失败')
  })

  // `immediate` covers an id known from the start, and the watcher covers one that arrives later.
  watch(groupId, () => void whenPainted().then(load), { immediate: true })
  return reactive({ group, load })
}

export type Shipping = ReturnType<typeof useShippingRules>
