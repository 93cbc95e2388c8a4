/*
 * Seeds the sandbox with a given number of chats, opens the chat list and lets five accounts write
 * to the signed-in one in turn. The first five messages only prepare the list; the next 20 are
 * measured, as processor time per message and as the longest single task. Each run starts by
 * resetting the sandbox, so two runs must not overlap.
 */
import { collector } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'

const writers = 5
const news = 20

/** Measures the processor time for a new message while the chat list is open, on a slowed phone. */
async function measure({ openPhone, sandbox, url }, sessions) {
  await sandbox.reset()
  await sandbox.act(collector, 'add long chat history', { sessions, messages: 2 * sessions })
  const page = await openPhone()
  await page.goto(url)
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  await page.waitForFunction(() => globalThis.kits?.$UIKitStore?.connectStore.connectState === 'connected')
  const write = async (n) => {
    // The sender follows from the number: message 7 comes from account 20,002, because 7 % 5 is 2.
    await sandbox.act(20_000 + (n % writers), 'write', { to: collector, text: `新消息 ${n}` })
    await page.waitForTimeout(700)
  }
  // The first message of each person adds a row to the list, which isn't measured.
  for (let n = 0; n < writers; n += 1) await write(n)

  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Performance.enable')
  const readProcessorMs = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    // The metric is a running total in seconds, so only the difference of two readings counts. A
    // rise from 4.0 to 4.8 means 800 ms, or 40 ms for each of 20 messages.
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration').value
  }
  await page.evaluate(() => {
    // Kept on the global object because a later `evaluate` reads it. Browsers report only tasks
    // longer than 50 ms, so it stays 0 when there are none.
    globalThis.longest = 0
    const note = (list) => (globalThis.longest = Math.max(globalThis.longest, ...list.getEntries().map(({ duration }) => duration)))
    new PerformanceObserver(note).observe({ type: 'longtask' })
  })
  const before = await readProcessorMs()
  for (let n = 0; n < news; n += 1) await write(n)
  const each = ((await readProcessorMs()) - before) / news
  const longest = await page.evaluate(() => globalThis.longest)
  await page.context().close()
  return [
    { what: `one more message, with ${sessions} chats`, value: each, limit: 60, unit: 'ms' },
    { what: `one more message, with ${sessions} chats: longest stop`, value: longest, limit: 60, unit: 'ms' },
  ]
}

/**
 * Runs one after the other, as both use the same sandbox.
 */
export default async (tools) => [...(await measure(tools, 5)), ...(await measure(tools, 500))]
