/*
 * Checks that free shipping chosen by the user is withdrawn when the orders left no longer reach
 * the threshold.
 */
import { createPinia, setActivePinia } from 'pinia'
import { shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import type { OrderInfo } from '@/serve/order'
import { useFees } from './useFees'
import { useOfficialDelivery } from './useOfficialDelivery'

vi.mock('@/platform/pages', async (load) => ({ ...(await load<object>()), usePage: () => ({ query: {}, keep: () => undefined }) }))

test('a chosen "包邮" ends with the order that made shipping free', async () => {
  setActivePinia(createPinia())
  // Together 92,000 fen, above the 50,000 in `feeShipMinTotalCost`; the first order alone is
  // 6,000.
  const orders = shallowRef([60, 860].map((yuan) => ({ buyerPay: yuan * 100 }) as OrderInfo))
  const shipFeeDetail = [{ shipFeeFen: 1200, feeShipMinTotalCost: 50_000 }]
  const fees = useFees(() => Promise.resolve({ resultCode: 200, message: '', data: { payAmount: 1, shipFeeDetail } }))
  const { rows } = useOfficialDelivery(() => orders.value, fees)
  const payer = () => rows.value[0]
  for (const chosen of ['stored', 'free']) await payer()?.choose(chosen as never)
  expect(payer()?.chosen).toBe('free')
  // The watcher on the total is synchronous, so the choice is already reset when the next line
  // reads it, without waiting for a tick.
  orders.value = orders.value.slice(0, 1)
  expect(payer()?.chosen).toBe('sender')
})
