import { chromium, type Browser, type BrowserContext, type Locator, type Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Moves } from '../src/platform/pages'
import { Sandbox } from './sandbox'
import { startBuilt } from './world'

export { expect }
export { signIn } from './signIn'

/** The page on top. Covered pages stay in the document, so unscoped locators would find their texts too. */
export const top = (phone: Page) => phone.locator('[data-page]:not([inert])')

declare global {
  /** Opens a page from inside the app, the only way for pages with `inner` in their route. */
  var openPage: Moves['open']
  /** True while an element ignores taps because it has just appeared. */
  var holdsTapOn: (element: Element) => boolean
}

interface Tools {
  /** A phone with the app open at the home page, signed out. */
  page: Page
  sandbox: Sandbox
  /** Another phone, for a second person. */
  openPhone: () => Promise<Page>
}

/** Waits until the app accepts taps on the element. Playwright alone would scroll to reach a blocked element, which can switch tabs. */
function tapWhenAccepted(prototype: Locator) {
  const { tap } = prototype
  prototype.tap = async function (options) {
    await this.waitFor(options)
    // The page may be replaced meanwhile by one with the same button.
    await this.evaluate(async (element) => {
      while (globalThis.holdsTapOn?.(element)) await new Promise(requestAnimationFrame)
    }).catch(() => undefined)
    return tap.call(this, options)
  }
}

/**
 * Lets "back", reloads and new addresses wait until the browser's address is that of the top page. When a page or view closes, the app
 * updates the browser's history only a moment later.
 */
function waitForHistory(page: Page) {
  const { goBack, goto, reload } = page
  const historyUpdated = () =>
    page.waitForFunction(() => {
      const shown = document.querySelector<HTMLElement>('[data-page]:not([inert])')?.dataset.page
      // Other web pages, such as a bank's, have no such element.
      return !shown || location.hash.split('?')[0] === `#/${shown}`
    })
  page.goBack = (options) => historyUpdated().then(() => goBack.call(page, options))
  page.goto = (url, options) => historyUpdated().then(() => goto.call(page, url, options))
  page.reload = (options) => historyUpdated().then(() => reload.call(page, options))
}

let started: Promise<{ browser: Browser; sandbox: Sandbox }> | undefined

async function start() {
  const { BUILT, CHROMIUM } = process.env
  if (!BUILT || !CHROMIUM) throw new Error('Walks need a built client and a browser: run them with "npm run walks"')
  const [browser, { url }] = await Promise.all([chromium.launch({ executablePath: CHROMIUM, args: ['--no-sandbox'] }), startBuilt(BUILT)])
  const page = await browser.newPage()
  // All locators share this prototype.
  tapWhenAccepted(Object.getPrototypeOf(page.locator('html')))
  await page.close()
  return { browser, sandbox: new Sandbox(url) }
}

/** An end-to-end test of one user story. It also fails when the app logs an error. */
export function walk(name: string, run: (tools: Tools) => Promise<void>) {
  test(name, async ({ onTestFinished }) => {
    const { browser, sandbox } = await (started ??= start())
    await sandbox.reset()
    const errors: string[] = []
    const contexts: BrowserContext[] = []
    // Runs after a timeout too, when the walk itself is still waiting.
    onTestFinished(() => Promise.all(contexts.map((context) => context.close())).then(() => undefined))

    const openPhone = async () => {
      const context = await browser.newContext({
        baseURL: sandbox.url,
        viewport: { width: 390, height: 844 },
        deviceScaleFactor: 2,
        hasTouch: true,
        isMobile: true,
        locale: 'zh-CN',
        timezoneId: 'Asia/Shanghai',
      })
      contexts.push(context)
      context.setDefaultTimeout(15_000)
      const page = await context.newPage()
      waitForHistory(page)
      page.on('pageerror', (error) => errors.push(String(error)))
      page.on('console', (message) => {
        const { url } = message.location()
        const isExpected = sandbox.expectedErrors.some((part) => url.includes(part) || message.text().includes(part))
        if (message.type() === 'error' && !isExpected) errors.push(`${message.text()} ${url}`)
      })
      await page.goto('/')
      return page
    }

    try {
      await run({ page: await openPhone(), sandbox, openPhone })
      expect(errors, 'errors that the app logged').toEqual([])
    } catch (error) {
      if (errors.length) console.error(`The app logged:\n${errors.join('\n')}`)
      throw error
    }
  })
}
