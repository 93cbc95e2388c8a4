import { createApp, defineComponent, h, nextTick, onMounted } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PagePath } from '@/routes'
import { back, open, openPages, openPath, relaunch, replace, switchTab, usePage, type Page } from '.'
import { parseTarget, queryText } from './query'
import PageHost from './PageHost.vue'
import { pressArrow } from './stack'
import { startPages } from './start'

const log: string[] = []
let latest: Page
let prepare: (page: Page) => void = () => undefined

/** Writes down what its page goes through, under the query's `name`. */
const Witness = defineComponent(() => {
  const page = usePage()
  const name = String(page.query.name ?? 'home')
  latest = page
  log.push(`${name} load`)
  onMounted(() => log.push(`${name} mounted`))
  page.onShow(() => log.push(`${name} show`))
  page.onReady(() => log.push(`${name} ready`))
  page.onHide(() => log.push(`${name} hide`))
  page.onUnload(() => log.push(`${name} unload`))
  prepare(page)
  return () => h('p', name)
})

const unbuilt: PagePath = 'pages/poster/index'
const auction = '/pages/auction/index'
let app: ReturnType<typeof createApp>

beforeEach(async () => {
  prepare = () => undefined
  history.replaceState(null, '', '#/')
  startPages((path) => (path === unbuilt ? undefined : Promise.resolve(Witness)))
  app = createApp(PageHost)
  app.mount(document.body.appendChild(document.createElement('div')))
  await relaunch('/pages/appHome/index')
  log.length = 0
})

afterEach(() => app.unmount())

test('pages hear their events in order, and a covered page stays alive', async () => {
  await open(auction, { name: 'a' })
  await open(auction, { name: 'b' })
  await back()
  await nextTick()
  expect(log).toEqual([
    'home hide', 'a load', 'a mounted', 'a show', 'a ready',
    'a hide', 'b load', 'b mounted', 'b show', 'b ready',
    'b hide', 'b unload', 'a show',
  ])
  await replace(auction, { name: 'c' })
  expect(openPages().map((page) => page.fullPath)).toEqual(['/pages/appHome/index', '/pages/auction/index?name=c'])
  log.length = 0
  await switchTab('/pages/my/index', { name: 'my' })
  expect(log).toEqual(['c hide', 'c unload', 'my load', 'my mounted', 'my show', 'my ready'])
})

test('values in a query arrive whole', async () => {
  const record = { title: '100% PSA & #1=A?', list: [1] }
  await open(auction, { text: '100% PSA & #1=A?', record, missing: undefined })
  expect(latest.query).toMatchObject({ text: '100% PSA & #1=A?', record })
  expect(parseTarget(`/x?${queryText({ text: '100% PSA & #1=A?', record })}`).query).toEqual({ text: '100% PSA & #1=A?' })
  expect(parseTarget('/pages/x/index?a=%E5%8D%A1&b=100%&c=1=2&d').query).toEqual({ a: '卡', b: '100%', c: '1=2', d: '' })
  await openPath('/pages/auction/index?name=from%20outside')
  expect(latest.query.name).toBe('from outside')
  expect(await openPath('/pages/nowhere/index')).toBe(false)
  expect(await openPath('/constructor')).toBe(false)
})

test('opener and opened page talk, also before the other side listens', async () => {
  const told = vi.fn()
  prepare = (page) => page.opener.emit('hasEdit', 1)
  const opened = await open(auction, {}, { events: { hasEdit: told } })
  expect(told).toHaveBeenCalledExactlyOnceWith(1)
  opened.emit('start', 'early')
  opened.emit('start', 'later')
  const heard: unknown[] = []
  latest.opener.on('start', (data) => heard.push(data))
  expect(heard).toEqual(['early', 'later'])
})

test('back closes overlays first, then asks the page', async () => {
  const asked: string[] = []
  prepare = (page) => page.onBack((from) => void asked.push(from))
  await open(auction)
  const close = vi.fn()
  latest.coverBack(close)
  pressArrow()
  expect(close).toHaveBeenCalledOnce()
  expect(openPages()).toHaveLength(2)
  prepare = (page) => page.onBack(() => true)
  await open(auction)
  await back()
  expect(openPages()).toHaveLength(3)
  expect(asked).toEqual([])
})

test('a page that is not built says so, and the arrow of a linked page leads home', async () => {
  await open(`/${unbuilt}`)
  expect(document.body.textContent).toContain('这个页面还没有建好')
  await relaunch(auction)
  expect(openPages()).toHaveLength(1)
  pressArrow()
  expect(openPages().map((page) => page.route)).toEqual(['pages/appHome/index'])
})
