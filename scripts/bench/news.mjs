import { collector } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'

const news = 20

/** Ms that a message costs while the list of chats lies open, on a phone with a processor four times slower. */
async function measure({ openPhone, sandbox, url }, sessions) {
  await sandbox.reset()
  await sandbox.act(collector, 'live long', { sessions, messages: 2 * sessions })
  const page = await openPhone()
  await page.goto(url)
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  await page.waitForFunction(() => globalThis.kits?.$UIKitStore?.connectStore.connectState === 'connected')
  await page.waitForTimeout(3000)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Performance.enable')
  const worked = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration').value
  }
  await page.evaluate(() => {
    globalThis.longest = 0
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) globalThis.longest = Math.max(globalThis.longest, duration)
    }).observe({ type: 'longtask' })
  })
  const before = await worked()
  for (let n = 0; n < news; n += 1) {
    await sandbox.act(20_000 + (n % 5), 'write', { to: collector, text: `新消息 ${n}` })
    await page.waitForTimeout(700)
  }
  const each = ((await worked()) - before) / news
  const longest = await page.evaluate(() => globalThis.longest)
  await page.context().close()
  return { each, longest }
}

export default async function measureNews(tools) {
  const [few, many] = [await measure(tools, 5), await measure(tools, 500)]
  return [
    { what: 'a message, with 5 chats', value: few.each, limit: 50, unit: 'ms' },
    { what: 'a message, with 500 chats', value: many.each, limit: 50, unit: 'ms' },
    { what: 'longest stop of the page by one, with 5 chats', value: few.longest, limit: 50, unit: 'ms' },
    { what: 'longest stop of the page by one, with 500 chats', value: many.longest, limit: 50, unit: 'ms' },
  ]
}
