/*
 * Runs `usePayChannels` in a bare effect scope, where the first request fails and an `online`
 * event causes the second. Once a list has arrived, `isKnown` makes a further event send nothing.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { orderApi } from '@/serve/order'
import { hold, noReply } from '@/test-answers'
import { usePayChannels } from './usePayChannels'

// No page exists outside a component, so this stands in for one that stays on top.
vi.mock('@/platform/pages', async (load) => ({ ...(await load<object>()), usePage: () => ({ onTop: { value: true } }) }))

test('failed payment methods are requested again with the network, then no more', async () => {
  const requests = hold(orderApi.getPayChannelList)
  const scope = effectScope()
  const { channels, chosen } = scope.run(usePayChannels) ?? expect.fail()
  await requests.release(noReply)
  expect([channels.value, chosen.value]).toEqual([['ALIPAY'], 'ALIPAY'])
  window.dispatchEvent(new Event('online'))
  await requests.release({ payChannel: ['WECHAT', 'wallet'], defaultChann: 'WECHAT' })
  expect([channels.value, chosen.value]).toEqual([['WECHAT', 'wallet'], 'WECHAT'])
  window.dispatchEvent(new Event('online'))
  expect(requests.sent).toHaveLength(2)
  scope.stop()
})
