import { chromium, type Browser, type BrowserContext, type Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Fault, LoggedRequest } from '../sandbox/controls'
import { startBuilt } from './world'

export { expect }
export { signIn } from './signIn'

export class Sandbox {
  /** Parts of addresses that were told to fail: what the browser logs about them is no fault of the app. */
  readonly troubled: string[] = []

  constructor(readonly url: string) {}

  private async send<T>(control: string, body?: object): Promise<T> {
    const reply = await fetch(`${this.url}/sandbox/${control}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    })
    if (!reply.ok) throw new Error(`sandbox/${control}: ${await reply.text()}`)
    return reply.json() as Promise<T>
  }

  async reset() {
    this.troubled.length = 0
    await this.send('reset', {})
  }

  /** What the app asked for, oldest first; `path` takes only requests to addresses with this part. */
  async requests(path = ''): Promise<LoggedRequest[]> {
    return (await this.send<LoggedRequest[]>('requests')).filter((request) => request.path.includes(path))
  }

  async fault(fault: Fault) {
    this.troubled.push(fault.path === 'socket' ? '/socket/' : fault.path.replace(/:.*/, ''))
    await this.send('faults', fault)
  }

  clearFaults = () => this.send('faults', {})
  /** Moves the server's clock, in ms from the true time. */
  setClock = (offset: number) => this.send('clock', { offset })

  /** The other side does something: `act(seller, 'accept offer', { offerId })`. */
  act<Result>(userId: number, deed: string, fields: object = {}) {
    return this.send<Result>('act', { ...fields, as: userId, do: deed })
  }
}

interface Tools {
  /** A phone with the app open at its first page, signed out. */
  page: Page
  sandbox: Sandbox
  /** Another phone, for a second person. */
  openPhone: () => Promise<Page>
}

let started: Promise<{ browser: Browser; sandbox: Sandbox }> | undefined

async function start() {
  const { BUILT, CHROMIUM } = process.env
  if (!BUILT || !CHROMIUM) throw new Error('Walks need a built client and a browser: run them with "npm run walks"')
  const [browser, { url }] = await Promise.all([chromium.launch({ executablePath: CHROMIUM, args: ['--no-sandbox'] }), startBuilt(BUILT)])
  return { browser, sandbox: new Sandbox(url) }
}

/** One way of a user through the app. Fails also when the app logs an error on the way. */
export function walk(name: string, run: (tools: Tools) => Promise<void>) {
  test(name, async ({ onTestFinished }) => {
    const { browser, sandbox } = await (started ??= start())
    await sandbox.reset()
    const errors: string[] = []
    const contexts: BrowserContext[] = []
    // Also after a time-out, when the walk itself still waits for something.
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
      page.on('pageerror', (error) => errors.push(String(error)))
      page.on('console', (message) => {
        const { url } = message.location()
        const isExpected = sandbox.troubled.some((part) => url.includes(part) || message.text().includes(part))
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
