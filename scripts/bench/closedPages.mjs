import { collector } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'
import { startPhones } from '../phone.mjs'

const targets = [
  ['/pages/auction/index', { auctionItemId: 500_009 }],
  ['/pages/auction/rules/index'],
  ['/pages/auction/margin/index'],
  ['/pages/login/index'],
  ['/pages/protocol/index', { type: 'trade' }],
]

/** Measures the memory, DOM nodes and listeners that remain after 30 pages were opened and closed. */
export default async function closedPages({ url }) {
  // Compilation is disabled, because compiled code stays in memory and would hide leaks of the app.
  const phones = await startPhones({ flags: ['--js-flags=--jitless,--no-lazy-feedback-allocation'] })
  const page = await phones.openPhone()
  await page.goto(url)
  await signIn(page, collector)
  await page.locator('[role=article]').first().waitFor()
  const tools = await page.context().newCDPSession(page)

  async function openAndClose(count) {
    for (let round = 0; round < count; round += 1) {
      await page.evaluate((target) => void globalThis.openPage(...target), targets[round % targets.length])
      const opened = page.locator('.page').nth(1)
      await opened.and(page.locator('.still')).waitFor()
      await page.evaluate(() => history.back())
      await opened.waitFor({ state: 'detached' })
    }
  }

  async function measureMemory() {
    // Closed pages release some objects only after a moment.
    await page.waitForTimeout(1000)
    await tools.send('HeapProfiler.collectGarbage')
    const [{ usedSize }, { nodes, jsEventListeners }] = await Promise.all([
      tools.send('Runtime.getHeapUsage'),
      tools.send('Memory.getDOMCounters'),
    ])
    return { memory: usedSize / 1024, nodes, listeners: jsEventListeners }
  }

  // Warm up first: code and data that all pages share stay in memory.
  await openAndClose(2 * targets.length)
  const before = await measureMemory()
  await openAndClose(30)
  const after = await measureMemory()
  await phones.close()
  return [
    { what: '30 pages opened and closed: memory left', value: after.memory - before.memory, limit: 30, unit: 'KB' },
    { what: '30 pages opened and closed: DOM nodes left', value: after.nodes - before.nodes, limit: 0, unit: '' },
    { what: '30 pages opened and closed: listeners left', value: after.listeners - before.listeners, limit: 0, unit: '' },
  ]
}
