import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import PageHost from '@/platform/pages/PageHost.vue'
import { relaunch } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { walletApi } from '@/serve/wallet'
import { useTopUp } from './useTopUp'

test('before the wallet pays again, what it may have paid already is named', async () => {
  let topUp: ReturnType<typeof useTopUp> | undefined
  const Page = {
    setup() {
      topUp = useTopUp({ title: '充值', resultPage: () => '/' })
      return () => undefined
    },
  }
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))
  void relaunch('pages/appHome/index')
  await vi.waitUntil(() => topUp)
  const send = vi.spyOn(walletApi, 'rechargeSubmit').mockResolvedValue(undefined)

  await topUp?.submit('100', 'wallet')
  const again = topUp?.submit('50', 'wallet')
  await vi.waitUntil(() => dialogs.questions[0])
  expect([dialogs.questions[0]?.content, send.mock.calls.length]).toEqual(['钱包可能已支付 ￥100.00，请先核对余额明细', 1])
  dialogs.questions[0]?.answer(false)
  await again
  expect(send).toHaveBeenCalledTimes(1)
})
