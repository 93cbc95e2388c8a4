import { chromium } from 'playwright-core'

const kilobit = 1000 / 8

/** Starts a browser. `openPhone` opens a page with a phone's size and touch input; `slow` adds a slow processor and slow 4G. */
export async function startPhones({ flags = [] } = {}) {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM, args: ['--no-sandbox', ...flags] })
  const openPhone = async ({ slow = false } = {}) => {
    const context = await browser.newContext({
      viewport: { width: 390, height: 844 },
      deviceScaleFactor: 2,
      hasTouch: true,
      isMobile: true,
    })
    // The TypeScript loader adds calls of `__name` to functions, also to those that run in the page.
    await context.addInitScript('globalThis.__name ??= (named) => named')
    const page = await context.newPage()
    if (slow) {
      const tools = await context.newCDPSession(page)
      await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
      await tools.send('Network.enable')
      await tools.send('Network.emulateNetworkConditions', {
        offline: false,
        latency: 150,
        downloadThroughput: 1600 * kilobit,
        uploadThroughput: 750 * kilobit,
      })
    }
    return page
  }
  return { openPhone, close: () => browser.close() }
}
