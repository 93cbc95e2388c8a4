/*
 * Drives the page stack through a mounted `PageHost` and compares what pages log, which pages are
 * open and what the address holds. The loader hands out one component, `Witness`, which writes its
 * events to the shared `log` and stores its page in `latest` whenever it is shown. A test assigns
 * `prepare` before it opens a page, because `Witness` calls it during setup. Stack and component
 * cache live in modules and outlast a test, so each test begins with a relaunch to the home tab
 * and an empty log.
 */
import { createApp, defineComponent, h, nextTick, onMounted, reactive } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PagePath } from '@/routes'
import { MissingCode } from '../codeFiles'
import { setAppCovered } from '../system'
import { appMoves, openPages, usePage, type Moves, type Page } from '.'
import { parseTarget, queryText } from './query'
import PageHost from './PageHost.vue'
import { back, goBack, open, pressArrow, relaunch, replace, switchTab } from './stack'
import { startPages } from './start'

const log: string[] = []
/**
 * Belongs to no page, so a call runs at once instead of waiting for a certain page to be on top.
 */
const { openPath } = appMoves
/**
 * Set on "show", not on load, so after going back it is the uncovered page again.
 */
let latest: Page
let prepare: (page: Page) => void = () => undefined

/** Logs the events of its page under the query's `name`. */
const Witness = defineComponent(() => {
  const page = usePage()
  // Any page opened without a `name` logs as "home", so a test that must tell pages apart has to
  // pass one.
  const name = String(page.query.name ?? 'home')
  log.push(`${name} load`)
  onMounted(() => log.push(`${name} mounted`))
  page.onShow(() => {
    latest = page
    log.push(`${name} show`)
  })
  page.onReady(() => log.push(`${name} ready`))
  page.onHide(() => log.push(`${name} hide`))
  page.onUnload(() => log.push(`${name} unload`))
  prepare(page)
  return () => h('p', name)
})

const absent: PagePath = 'pages/poster/index'
const slow: PagePath = 'pages/search/index'
/**
 * Lets the code of `slow` arrive. Set only when the loader is asked for that page; once loaded,
 * the component is cached and the loader is not asked again.
 */
let arrive: (() => void) | undefined
const auction = 'pages/auction/index'
let app: ReturnType<typeof createApp>

async function start() {
  const isOpen = startPages(async (path) => {
    if (path === absent) throw new MissingCode(path, false)
    if (path === slow) await new Promise<void>((resolve) => (arrive = resolve))
    return Witness
  })
  app = createApp(PageHost)
  app.mount(document.body.appendChild(document.createElement('div')))
  // Awaited after the mount, because pages are rendered by the host.
  await isOpen
}

beforeEach(async () => {
  prepare = () => undefined
  // Clears address and saved state before the start, so that nothing from the previous test is
  // restored.
  history.replaceState(null, '', '#/')
  await start()
  await relaunch('pages/appHome/index')
  // Comes last: `relaunch` resolves after the home page's "ready", so its opening events are
  // dropped here.
  log.length = 0
})

afterEach(() => app.unmount())

test('pages receive their events in order, and a covered page stays mounted', async () => {
  await open(auction, { name: 'a' })
  await open(auction, { name: 'b' })
  await back()
  await nextTick()
  // "home hide" precedes "a load" because `open` updates the stack before the new page renders. "a
  // mounted" occurs once, so going back reuses the covered component.
  expect(log).toEqual([
    'home hide',
    'a load',
    'a mounted',
    'a show',
    'a ready',
    'a hide',
    'b load',
    'b mounted',
    'b show',
    'b ready',
    'b hide',
    'b unload',
    'a show',
  ])
  log.length = 0
  for (const isCovered of [true, false]) setAppCovered(isCovered)
  expect(log).toEqual(['a hide', 'a show'])
  await replace(auction, { name: 'c' })
  expect(openPages().map((page) => page.fullPath)).toEqual(['/pages/appHome/index', '/pages/auction/index?name=c'])
  log.length = 0
  await switchTab('pages/my/index', { name: 'my' })
  // Home is missing here: it was already hidden when the first page covered it, and a page gets
  // "hide" only while shown.
  expect(log).toEqual(['c hide', 'c unload', 'my load', 'my mounted', 'my show', 'my ready'])
})

test('query values arrive unchanged', async () => {
  const record = { title: '100% PSA & #1=A?', list: [1] }
  await open(auction, { text: '100% PSA & #1=A?', record, missing: undefined })
  expect(latest.query).toMatchObject({ text: '100% PSA & #1=A?', record })
  // The record is absent from the result because `queryText` leaves out objects. The text survives
  // although it contains separators.
  expect(parseTarget(`/x?${queryText({ text: '100% PSA & #1=A?', record })}`).query).toEqual({ text: '100% PSA & #1=A?' })
  // Malformed percent signs stay as they are, only the first "=" separates key and value, and a
  // key without "=" gets an empty text.
  expect(parseTarget('/pages/x/index?a=%E5%8D%A1&b=100%&c=1=2&d').query).toEqual({ a: '卡', b: '100%', c: '1=2', d: '' })
  await openPath('/pages/auction/index?name=from%20outside')
  expect(latest.query.name).toBe('from outside')
  expect(await openPath('/pages/nowhere/index')).toBe(false)
  // An inherited property name of the route table must not pass as a page.
  expect(await openPath('/constructor')).toBe(false)
})

test('a reload restores all pages with the records in their queries', async () => {
  const record = { title: '100% PSA & #1=A?', images: ['a'] }
  // A reactive proxy can't be cloned, so the saved state has to hold the plain record for the
  // clone below to succeed.
  await open(auction, { name: 'a', record: reactive(record) })
  await open(auction, { name: 'b' })
  await vi.waitFor(() => expect(location.hash).toContain('name=b'))
  // The browser stores a clone.
  history.replaceState(structuredClone(history.state), '')
  app.unmount()
  await start()
  expect(latest.query).toEqual({ name: 'b' })
  // The covered page was restored without being rendered. `back` waits until it is mounted, so
  // `latest` is then its page.
  await back()
  expect(latest.query).toEqual({ name: 'a', record })
})

test('links cannot set values that only the app may pass, and a reload keeps these values', async () => {
  const restart = async () => {
    app.unmount()
    await start()
  }
  const bindPhone = 'pages/login/bindPhone/index'
  history.replaceState(null, '', `#/${bindPhone}?data=%7B%7D`)
  await restart()
  expect(openPages().map((page) => page.route)).toEqual(['pages/appHome/index'])
  expect(await openPath(`/${bindPhone}?type=apple`)).toBe(false)

  await open(bindPhone, { data: { openid: 'mine' }, type: 'apple' })
  // Only the path shows in the address of an inner page; its values must come back from the
  // history state.
  await vi.waitFor(() => expect(location.hash).toBe(`#/${bindPhone}`))
  await restart()
  expect([openPages().at(-1)?.route, latest.query]).toEqual([bindPhone, { data: { openid: 'mine' }, type: 'apple' }])

  latest.keep({ step: 2, type: undefined })
  await nextTick()
  await restart()
  expect(latest.query).toEqual({ data: { openid: 'mine' }, step: 2 })

  await openPath('/pages/appHome/ebay/ebayAuction?auctionItemId=5&usdPrice=1')
  // `usdPrice` is not among the keys that a link may set, and the number arrives as text.
  expect(latest.query).toEqual({ auctionItemId: '5' })
})

test('the address changes when a tab gets another query', async () => {
  // The first call creates the tab's page; the second finds it and replaces its query.
  for (const tabIndex of [0, 1]) await switchTab('pages/cardFriends/index', { tabIndex })
  await nextTick()
  expect([latest.query, location.hash]).toEqual([{ tabIndex: 1 }, '#/pages/cardFriends/index?tabIndex=1'])
})

test('opener and opened page exchange events, also before the other side listens', async () => {
  const told = vi.fn()
  // Emits during setup, before `open` has resolved. The listener is still told, since `open`
  // registers it before creating the page.
  prepare = (page) => page.opener.emit('hasEdit', 1)
  const opened = await open(auction, {}, { hasEdit: told })
  expect(told).toHaveBeenCalledExactlyOnceWith(1)
  opened?.emit('start', 'early')
  opened?.emit('start', 'later')
  const heard: unknown[] = []
  latest.opener.on('start', (data) => heard.push(data))
  expect(heard).toEqual(['early', 'later'])
})

test('navigation waits while its page is covered, and is dropped once the page is closed', async () => {
  const paths = () => openPages().map((page) => page.fullPath.replace('/pages/', ''))
  await open(auction, { name: 'a' })
  const a = latest
  await open('pages/captcha/index')
  // Both calls share one promise in `recentOpens`, so a single page opens.
  const opening = [1, 2].map(() => a.open('/pages/my/myHomePage/index', { userId: 9 }))
  const leaving = a.back()
  expect(paths().at(-1)).toBe('captcha/index')
  // Uncovering `a` resumes its waiting calls in order. The open runs first and covers `a` again,
  // so `leaving` goes back to waiting until the next `back`.
  await back()
  await Promise.all(opening)
  expect(paths()).toEqual(['appHome/index', 'auction/index?name=a', 'my/myHomePage/index?userId=9'])
  await back()
  await leaving
  expect(paths()).toEqual(['appHome/index'])

  await open(auction, { name: 'b' })
  const late = [
    a.open('/pages/login/index'),
    a.replace('/pages/login/index'),
    a.back(),
    a.relaunch('/pages/login/index'),
    a.switchTab('/pages/my/index'),
  ]
  expect(await Promise.all(late)).toEqual([undefined, undefined, undefined, false, false])
  expect(paths()).toEqual(['appHome/index', 'auction/index?name=b'])
})

test('back closes overlays first, then calls the hooks of the page with the origin', async () => {
  const asked: string[] = []
  // `push` returns the new length, so the hook handles the first three requests (1, 2, 3) and lets
  // the fourth through.
  prepare = (page) => page.onBack((from) => asked.push(from) < 4)
  await open(auction)
  const close = vi.fn()
  latest.registerOverlay(close)
  pressArrow()
  // The overlay used up this press, so the hook was not asked.
  expect([close.mock.calls.length, asked]).toEqual([1, []])
  pressArrow()
  goBack(1, 'system')
  await back()
  expect([openPages().length, asked]).toEqual([2, ['arrow', 'system', 'code']])
  await back()
  expect(openPages()).toHaveLength(1)
})

test('an error in a hook stops neither the next page nor going back', async () => {
  const fail = () => {
    throw new Error('a fault of the page')
  }
  const reported: unknown[] = []
  // Runs the reports of hook errors at once and collects what they throw.
  vi.stubGlobal('queueMicrotask', (report: () => void) => {
    try {
      report()
    } catch (error) {
      reported.push(error)
    }
  })
  prepare = (page) => [page.onHide, page.onUnload, page.onBack].forEach((listen) => listen(fail))
  await open(auction, { name: 'a' })
  prepare = () => undefined
  await open(auction, { name: 'b' })
  await back()
  await back()
  vi.unstubAllGlobals()
  expect(log.filter((line) => line.endsWith('show'))).toEqual(['a show', 'b show', 'a show', 'home show'])
  // One from "hide" when `b` covers `a`, then three when `a` closes: back hook, "hide" and
  // "unload".
  expect(reported).toHaveLength(4)
})

test('a page receives taps on its own bar buttons and its own tab', async () => {
  // Covered pages are inert, so the selector finds only buttons of the page on top, or an element
  // of the tab bar.
  const tap = (name: string) => document.querySelector<HTMLElement>(`section:not([inert]) [aria-label="${name}"], nav ${name}`)?.click()
  const heard: string[] = []
  prepare = (page) => {
    page.onTabTap((index) => heard.push(`tab ${index}`))
    page.onBarButton((index) => heard.push(`button ${index}`))
  }
  await open('pages/my/transferCardCabinet/index')
  tap('搜索')
  latest.setBarButton(0, { hidden: true })
  await nextTick()
  tap('更多')
  tap('搜索')
  await switchTab('pages/my/index')
  tap('.selected')
  // Hiding button 0 doesn't shift the others: the second search tap still reports 1. Tapping the
  // selected tab fires the event without switching.
  expect(heard).toEqual(['button 1', 'button 1', 'tab 3'])
})

test('a page that fails to render shows an error at each retry, until it succeeds', async () => {
  for (const method of ['error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
  let tries = 0
  prepare = () => {
    tries += 1
    if (tries < 3) throw new Error('a fault of the page')
  }
  await open(auction, { name: 'a' })
  const retry = () => document.querySelector<HTMLElement>('section:not([inert]) .main-button')
  for (const failed of [1, 2]) {
    // `open` resolves at the first failure already, so later attempts have to be polled for.
    await vi.waitFor(() => expect([tries, Boolean(retry())]).toEqual([failed, true]))
    retry()?.click()
  }
  await vi.waitFor(() => expect(log.filter((line) => line.endsWith('show'))).toEqual(['a show']))
  expect(retry()).toBeNull()
})

test('a page whose code fails to load shows an error, and the arrow of a linked page opens the entry page', async () => {
  await open(absent)
  expect(document.body.textContent).toContain('页面没有打开')
  // Leaves one page without a tab beneath, as a link would. The arrow then finds nothing to go
  // back to.
  await relaunch(auction)
  expect(openPages()).toHaveLength(1)
  pressArrow()
  expect(openPages().map((page) => page.route)).toEqual(['pages/appHome/index'])
})

test('a page closed while its code loads is not mounted', async () => {
  const opening = open(slow, { name: 'closed' })
  await vi.waitFor(() => expect(arrive).toBeDefined())
  // Closing also ends the wait in `open`, which resolves with nothing because the page was not
  // mounted.
  pressArrow()
  arrive?.()
  expect(await opening).toBeUndefined()
  // Gives the late code time to be processed, so that a wrongly mounted page would show up in the
  // log.
  await new Promise((resolve) => void setTimeout(resolve))
  expect(log).toEqual(['home hide', 'home show'])
})

// The compiler checks queries and events.
void (({ open: openPage }: Moves) => [
  // @ts-expect-error unknown key in the query
  openPage('/pages/auction/index', { auctionItemId: 5, price: 7 }),
  // @ts-expect-error wrong type of a value
  openPage('/pages/auction/index', { auctionItemId: {} }),
  // @ts-expect-error required query is missing
  openPage('/pages/auction/margin/index'),
  // @ts-expect-error event that the page doesn't declare
  openPage('/pages/auction/index', { auctionItemId: 5 }, { events: { hasEdit() {} } }),
])
