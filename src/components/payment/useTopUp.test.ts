import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import PageHost from '@/platform/pages/PageHost.vue'
import { relaunch } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import { walletApi } from '@/serve/wallet'
import { useTopUp } from './useTopUp'

test('a top-up whose reply got lost is sent again only when the user says so', async () => {
  let topUp: ReturnType<typeof useTopUp> | undefined
  const Page = {
    setup() {
      topUp = useTopUp({ resultPage: () => '/' })
      return () => undefined
    },
  }
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))
  void relaunch('pages/appHome/index')
  await vi.waitUntil(() => topUp)
  const send = vi.spyOn(walletApi, 'rechargeSubmit').mockResolvedValue(undefined)

  await topUp?.submit('100', 'ALIPAY')
  for (const [choice, sent] of [
    [-1, 1],
    [1, 2],
  ] as const) {
    const again = topUp?.submit('100', 'ALIPAY')
    await vi.waitUntil(() => dialogs.choice)
    dialogs.choice?.answer(choice)
    await again
    expect(send).toHaveBeenCalledTimes(sent)
  }
})
