import { computed, nextTick, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import { routes, tabItems, type BarButton, type PagePath, type PageRoute, type PageTarget } from '@/routes'
import { callSafely, tellAll } from '../listeners'
import { releaseFinger } from '../taps'
import { createChannel, silentEnd, type ChannelEnd } from './channel'
import { fullPathOf, parseTarget, type Query } from './query'

export type BackOrigin = 'arrow' | 'system' | 'code'

interface HookArguments {
  show: []
  ready: []
  hide: []
  unload: []
  query: [query: Query]
  tabTap: [index: number]
  barButton: [index: number]
  pullDown: []
  pageScroll: [top: number]
}

type Hooks = { [Name in keyof HookArguments]: Set<(...args: HookArguments[Name]) => void> }

export interface PageEntry {
  readonly id: number
  readonly path: PagePath
  readonly route: PageRoute
  query: Query
  readonly look: { title: string; buttons: (BarButton & { hidden?: boolean })[]; pulling: boolean }
  /** Nothing until the page's code has arrived. */
  readonly component: ShallowRef<Component | undefined>
  readonly problem: ShallowRef<'' | 'missing' | 'failed'>
  readonly hooks: Hooks
  readonly backHooks: Set<(from: BackOrigin) => boolean | void>
  /** Closers of the overlays that lie open on the page, the newest last. */
  readonly covers: Set<() => void>
  readonly opener: ChannelEnd
  /** Its opening animation is over, so that it hides what lies beneath. */
  readonly settled: ShallowRef<boolean>
  mounted: boolean
  shown: boolean
  whenOpen: (() => void)[]
}

/** Brings a page's component; nothing when the page is not built. */
export type PageLoader = (path: PagePath) => Promise<Component> | undefined

export const entryPath: PagePath = 'pages/appHome/index'

const SLIDE = 260

let load: PageLoader
let lastId = 0

const tabs = shallowReactive(new Map<number, PageEntry>())
const state = shallowReactive({ tab: -1, stack: [] as PageEntry[], closing: [] as PageEntry[], inFront: true })

const currentTab = computed(() => tabs.get(state.tab))
const wholeStack = computed(() => (currentTab.value ? [currentTab.value, ...state.stack] : state.stack))
const top = computed(() => wholeStack.value.at(-1))

/** Pages that can be seen: the top one, and what shines through beneath it. */
const visible = computed(() => {
  const seen = new Set<PageEntry>()
  for (const entry of [...wholeStack.value].reverse()) {
    seen.add(entry)
    if (!entry.route.over && entry.settled.value) break
  }
  return seen
})

/** What the host draws and the address mirrors. Changed only here. */
export const pages = { tabs, state, currentTab, wholeStack, top, visible }

export function loadPagesBy(given: PageLoader) {
  load = given
}

export const routeOf = (path: PagePath): PageRoute => routes[path]

export const isPagePath = (path: string): path is PagePath => Object.hasOwn(routes, path)

function fire<Name extends keyof HookArguments>(entry: PageEntry, name: Name, ...args: HookArguments[Name]) {
  tellAll<HookArguments[Name]>(entry.hooks[name], ...args)
}

function createEntry(path: PagePath, query: Query, opener: ChannelEnd = silentEnd): PageEntry {
  const route = routeOf(path)
  return {
    id: ++lastId,
    path,
    route,
    query: shallowReactive({ ...query }),
    look: shallowReactive({ title: route.title ?? '', buttons: [...(route.buttons ?? [])], pulling: false }),
    component: shallowRef(),
    problem: shallowRef(''),
    hooks: {
      show: new Set(),
      ready: new Set(),
      hide: new Set(),
      unload: new Set(),
      query: new Set(),
      tabTap: new Set(),
      barButton: new Set(),
      pullDown: new Set(),
      pageScroll: new Set(),
    },
    backHooks: new Set(),
    covers: shallowReactive(new Set()),
    opener,
    settled: shallowRef(false),
    mounted: false,
    shown: false,
    whenOpen: [],
  }
}

/** Fetches the page's code. Called when the page is first drawn, and again by its "retry". */
export async function loadPage(entry: PageEntry) {
  const loading = load(entry.path)
  if (!loading) {
    entry.problem.value = 'missing'
    return finishOpening(entry)
  }
  entry.problem.value = ''
  try {
    entry.component.value = await loading
  } catch {
    entry.problem.value = 'failed'
    finishOpening(entry)
  }
}

export async function pageMounted(entry: PageEntry) {
  // It broke while it was drawn: what was mounted is an empty place.
  if (entry.problem.value) return finishOpening(entry)
  entry.mounted = true
  updateShown()
  await nextTick()
  fire(entry, 'ready')
  finishOpening(entry)
}

function finishOpening(entry: PageEntry) {
  for (const done of entry.whenOpen.splice(0)) done()
}

/** Tells pages that came to the front or left it. Hide goes first. */
function updateShown() {
  const front = state.inFront ? top.value : undefined
  for (const entry of [...tabs.values(), ...state.stack]) {
    if (entry.shown && entry !== front) {
      entry.shown = false
      fire(entry, 'hide')
    }
  }
  if (front?.mounted && !front.shown) {
    front.shown = true
    fire(front, 'show')
  }
}

export function setInFront(inFront: boolean) {
  state.inFront = inFront
  updateShown()
}

function settleSoon(entry: PageEntry) {
  setTimeout(() => (entry.settled.value = true), SLIDE)
}

function close(entries: PageEntry[], animated = true) {
  for (const entry of entries) {
    if (entry.shown) fire(entry, 'hide')
    entry.shown = false
    fire(entry, 'unload')
    finishOpening(entry)
  }
  const last = entries.at(-1)
  if (!animated || !last) return
  state.closing = [...state.closing, last]
  setTimeout(() => (state.closing = state.closing.filter((entry) => entry !== last)), SLIDE)
}

const opened = (entry: PageEntry) =>
  entry.mounted || entry.problem.value ? Promise.resolve() : new Promise<void>((resolve) => entry.whenOpen.push(resolve))

/** Resolves when the top page stands. */
export const topOpened = () => (top.value ? opened(top.value) : Promise.resolve())

export type OpenedPage = ChannelEnd

interface OpenOptions {
  /** Listeners for what the opened page sends back. */
  events?: Record<string, (data: unknown) => void>
}

function connect({ events = {} }: OpenOptions) {
  const channel = createChannel()
  for (const [name, listener] of Object.entries(events)) channel.opener.on(name, listener)
  return channel
}

export async function open(target: PageTarget, query: Query = {}, options: OpenOptions = {}): Promise<OpenedPage> {
  const path = target.slice(1) as PagePath
  if (routeOf(path).tab !== undefined) {
    await switchTab(target, query)
    return silentEnd
  }
  const channel = connect(options)
  const entry = createEntry(path, query, channel.opened)
  state.stack = [...state.stack, entry]
  settleSoon(entry)
  updateShown()
  await opened(entry)
  return channel.opener
}

export async function replace(target: PageTarget, query: Query = {}): Promise<OpenedPage> {
  const old = state.stack.at(-1)
  const path = target.slice(1) as PagePath
  if (!old || routeOf(path).tab !== undefined) return open(target, query)
  const channel = createChannel()
  const entry = createEntry(path, query, channel.opened)
  entry.settled.value = true
  state.stack = [...state.stack.slice(0, -1), entry]
  close([old], false)
  updateShown()
  await opened(entry)
  return channel.opener
}

function closeAll() {
  const all = [...tabs.values(), ...state.stack]
  tabs.clear()
  state.tab = -1
  state.stack = []
  close(all, false)
}

/** Closes every page, tabs included, and starts anew. */
export async function relaunch(target: PageTarget, query: Query = {}): Promise<void> {
  closeAll()
  const path = target.slice(1) as PagePath
  if (routeOf(path).tab !== undefined) return switchTab(target, query)
  const entry = createEntry(path, query)
  entry.settled.value = true
  state.stack = [entry]
  await opened(entry)
}

export async function switchTab(target: PageTarget, query: Query = {}): Promise<void> {
  const path = target.slice(1) as PagePath
  const index = routeOf(path).tab
  if (index === undefined) throw new Error(`${path} is no tab`)
  const above = state.stack
  let entry = tabs.get(index)
  const known = entry
  if (!entry) {
    entry = createEntry(path, query)
    entry.settled.value = true
    tabs.set(index, entry)
  }
  state.tab = index
  state.stack = []
  close(above)
  if (known && Object.keys(query).length > 0) {
    known.query = query
    fire(known, 'query', query)
  }
  updateShown()
  await opened(entry)
}

/** The arrow and the system key close what lies open on the page first; then the page itself may take the step. */
function isConsumed(entry: PageEntry, from: BackOrigin): boolean {
  const cover = from === 'code' ? undefined : [...entry.covers].at(-1)
  if (cover) {
    entry.covers.delete(cover)
    cover()
    return true
  }
  return [...entry.backHooks].reverse().some((hook) => callSafely(() => hook(from)) === true)
}

/** Answers "stay" when the page took the step itself, "leave" when there is nothing to go back to. */
export function goBack(count: number, from: BackOrigin): 'went' | 'stay' | 'leave' {
  const entry = top.value
  if (!entry) return 'leave'
  if (from !== 'code') releaseFinger()
  if (isConsumed(entry, from)) return 'stay'
  const lowest = currentTab.value ? 0 : 1
  const keep = Math.max(lowest, state.stack.length - count)
  const leaving = state.stack.slice(keep)
  if (leaving.length === 0) return 'leave'
  state.stack = state.stack.slice(0, keep)
  close(leaving)
  updateShown()
  return 'went'
}

export async function back(count = 1): Promise<void> {
  const below = wholeStack.value.at(-1 - count) ?? wholeStack.value[0]
  if (goBack(count, 'code') === 'went' && below) await opened(below)
}

/** The arrow of the bar. On the only page it leads to the entry page: a linked page is no dead end. */
export function pressArrow() {
  if (goBack(1, 'arrow') === 'leave') void switchTab(`/${entryPath}`)
}

const followText = (go: typeof open | typeof replace) => async (text: string): Promise<boolean> => {
  const { path, query } = parseTarget(text)
  if (!isPagePath(path)) return false
  await go(`/${path}`, query)
  return true
}

/** A target that came as text; false when there is no such page. */
export const openPath = followText(open)
export const replacePath = followText(replace)

const describe = (entry: PageEntry) => ({ route: entry.path as string, fullPath: fullPathOf(entry.path, entry.query) })

/** Bottom to top. */
export const openPages = () => wholeStack.value.map(describe)

export const topPage = () => (top.value ? describe(top.value) : undefined)

export interface SavedPage {
  path: string
  query: Query
}

/** Puts back the pages of before a reload. Covered ones wake when they are seen. */
export function restore(saved: SavedPage[]) {
  const entries = saved.filter((page) => isPagePath(page.path)).map((page) => createEntry(page.path as PagePath, page.query))
  for (const entry of entries) entry.settled.value = true
  const first = entries[0]
  if (first?.route.tab !== undefined) {
    tabs.set(first.route.tab, first)
    state.tab = first.route.tab
    entries.shift()
  }
  state.stack = entries.filter((entry) => entry.route.tab === undefined)
}

export function tapTab(index: number) {
  const path = tabItems[index]?.path
  const known = tabs.get(index)
  if (path && state.tab !== index) void switchTab(`/${path}`)
  if (known) fire(known, 'tabTap', index)
}

export function tapBarButton(entry: PageEntry, index: number) {
  fire(entry, 'barButton', index)
}

export function pullDown(entry: PageEntry) {
  entry.look.pulling = true
  fire(entry, 'pullDown')
}

export function scrollPage(entry: PageEntry, scrolled: number) {
  fire(entry, 'pageScroll', scrolled)
}
