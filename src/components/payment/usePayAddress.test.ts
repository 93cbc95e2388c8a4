import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { userApi } from '@/serve/user'
import { hold, noReply } from '@/test-answers'
import { usePayAddress } from './usePayAddress'

const open = vi.hoisted(() => vi.fn())
vi.mock('@/platform/pages', async (load) => ({
  ...(await load<object>()),
  usePage: () => ({ open, query: {}, keep: () => undefined, onTop: { value: true } }),
}))

function enter(picked?: () => void) {
  const address = effectScope().run(() => usePayAddress({ query: () => ({ orderNo: '1' }), picked }))
  if (!address) throw new Error('no address')
  return address
}

test("the previous address can't be used while a new one loads, nor after that failed", async () => {
  const requests = hold(userApi.getAddressDetail)
  const picked = vi.fn()
  const { address, isLoading, take, pick } = enter(picked)
  void take(1)
  await requests.release({ addressId: 1 })
  await pick()
  const [, , { events }] = open.mock.lastCall as [string, object, { events: { updateAddress: (id: number) => Promise<void> } }]

  void events.updateAddress(3)
  expect([address.value?.addressId, isLoading.value]).toEqual([1, true])
  await requests.release(noReply)
  expect([address.value, isLoading.value, dialogs.toast?.text, picked.mock.calls.length]).toEqual([
    undefined,
    false,
    '网络异常，请重新选择收货地址',
    0,
  ])
})

test('the last chosen address wins, whatever the order of responses', async () => {
  const requests = hold(userApi.getAddressDetail)
  const { address, take } = enter()
  for (const id of [1, 2]) void take(id)
  for (const addressId of [2, 1]) await requests.release({ addressId }, addressId - 1)
  expect(address.value?.addressId).toBe(2)
})
