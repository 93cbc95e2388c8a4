/*
 * Checks which address `usePayAddress` leaves in place after slow, failed or refused requests.
 * Held requests let a test choose the order of the responses, while the shared `open` mock and
 * `dialogs` show where the user was sent and what was asked.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { userApi } from '@/serve/user'
import { answer, fail, hold, noReply } from '@/test-answers'
import { usePayAddress } from './usePayAddress'

/**
 * Hoisted, because `vi.mock` moves above the imports and its factory uses `open`.
 */
const open = vi.hoisted(() => vi.fn())
vi.mock('@/platform/pages', async (load) => ({
  ...(await load<object>()),
  usePage: () => ({ open, query: {}, keep: () => undefined, onTop: { value: true } }),
}))

/**
 * Runs in an effect scope because there is no component to own the effects. `run` can return
 * undefined, hence the check.
 */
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
  // The opened page reports the picked address through this event, so the test takes the handler
  // from the call and plays that page's part.
  const [, , { events }] = open.mock.lastCall as [string, object, { events: { updateAddress: (id: number) => Promise<void> } }]

  void events.updateAddress(3)
  // The old record stays visible while address 3 loads, and `isLoading` marks it as not usable.
  // After the failure it is gone, and `picked` was not called.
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
  // Index 1 releases the request for address 2 first; the late response for address 1 must not
  // replace it.
  for (const addressId of [2, 1]) await requests.release({ addressId }, addressId - 1)
  expect(address.value?.addressId).toBe(2)
})

// Only the address reported as deleted is cleared. Without a response the old record stays, and
// the user is asked to complete it.
test.each([
  [
    'was deleted on another phone',
    fail(404, '地址不存在'),
    '该地址已删除，请选择其他收货地址',
    '/pagesA/shippingAddressList/index',
    undefined,
  ],
  ['is incomplete', { addressId: 1 }, '该地址格式不对，请重新完善所选地址省市区信息', '/pagesA/addShippingAddress/index', 1],
  ['is unknown without a network', noReply, '该地址格式不对，请重新完善所选地址省市区信息', '/pagesA/addShippingAddress/index', 1],
  ['is outside the delivery area', { addressId: 1 }, '该地址暂不支持配送', '/pagesA/shippingAddressList/index', 1, '该地址暂不支持配送'],
])('a refused address that %s', async (_, record, question, route, left, message = '请完善收货地址的省市区') => {
  answer(userApi.getAddressDetail, { addressId: 1 })
  const { address, take, complete } = enter()
  await take(1)
  // Replaced after `take`, so the outcome depends on what the backend says now and not on the
  // record loaded before.
  answer(userApi.getAddressDetail, record)
  // Not awaited yet: it only finishes after the question below has been answered.
  const completing = complete(message)
  await vi.waitFor(() => expect(dialogs.questions[0]?.content).toBe(question))
  dialogs.questions[0]?.answer(true)
  await completing
  expect([open.mock.lastCall?.[0], address.value?.addressId]).toEqual([route, left])
})
