import { computed, nextTick, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import { routes, tabItems, type BarButton, type PagePath, type PageRoute } from '@/routes'
import { callSafely, tellAll } from '../listeners'
import { forgetLastTouch } from '../taps'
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
}

type Hooks = { [Name in keyof HookArguments]: Set<(...args: HookArguments[Name]) => void> }

/**
 * Why a page can't be shown. `outdated`: a new release has removed the page's code. `updating`: the new release is
 * not fully deployed yet.
 */
export type PageProblem = 'offline' | 'outdated' | 'updating' | 'broken'

export interface PageEntry {
  readonly id: number
  readonly path: PagePath
  readonly route: PageRoute
  query: Query
  readonly look: { title: string; buttons: (BarButton & { hidden?: boolean })[] }
  /** Undefined until the page's code is loaded. */
  readonly component: ShallowRef<Component | undefined>
  readonly problem: ShallowRef<'' | PageProblem>
  readonly hooks: Hooks
  readonly backHooks: Set<(from: BackOrigin) => boolean | void>
  /** Functions that close the page's open overlays, the newest last. */
  readonly overlayClosers: Set<() => void>
  readonly opener: ChannelEnd
  /** The opening animation has ended, so the page hides those beneath. */
  readonly settled: ShallowRef<boolean>
  mounted: boolean
  shown: boolean
  closed: boolean
  whenOpen: (() => void)[]
  /** Resolve functions of calls that wait until the page is on top again. */
  pendingMoves: (() => void)[]
  /** Pages opened since this page was last on top, by path and query. */
  readonly recentOpens: Map<string, Promise<ChannelEnd | undefined>>
}

export const entryPath: PagePath = 'pages/appHome/index'

const slideMs = 260

let lastId = 0

const tabs = shallowReactive(new Map<number, PageEntry>())
const state = shallowReactive({ tab: -1, stack: [] as PageEntry[], closing: [] as PageEntry[], inFront: true })

const currentTab = computed(() => tabs.get(state.tab))
const wholeStack = computed(() => (currentTab.value ? [currentTab.value, ...state.stack] : state.stack))
export const top = computed(() => wholeStack.value.at(-1))

/** The visible pages: the top one, and those that show through it. */
const visible = computed(() => {
  const seen = new Set<PageEntry>()
  for (const entry of [...wholeStack.value].reverse()) {
    seen.add(entry)
    if (!entry.route.over && entry.settled.value) break
  }
  return seen
})

/** State of the page stack. Changed only in this file. */
export const pages = { tabs, state, currentTab, wholeStack, top, visible }

export const routeOf = (path: PagePath): PageRoute => routes[path]

export const isPagePath = (path: string): path is PagePath => Object.hasOwn(routes, path)

/** The part of a query that may appear in an address. */
export function linkedPart({ inner, linked }: PageRoute, query: Query): Query {
  if (inner) return {}
  return linked ? Object.fromEntries(Object.entries(query).filter(([key]) => linked.includes(key))) : query
}

/** Parses a path from an address, a link or the backend. Returns nothing when the page is unknown or not open to links. */
export function readLink(text: string): { path: PagePath; query: Query } | undefined {
  const { path, query } = parseTarget(text)
  if (!isPagePath(path) || routeOf(path).inner) return undefined
  return { path, query: linkedPart(routeOf(path), query) }
}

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
    look: shallowReactive({ title: route.title ?? '', buttons: [...(route.buttons ?? [])] }),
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
    },
    backHooks: new Set(),
    overlayClosers: shallowReactive(new Set()),
    opener,
    settled: shallowRef(false),
    mounted: false,
    shown: false,
    closed: false,
    whenOpen: [],
    pendingMoves: [],
    recentOpens: new Map(),
  }
}

export async function pageMounted(entry: PageEntry) {
  // The page failed to render, so only an empty component was mounted.
  if (entry.problem.value) return finishOpening(entry)
  entry.mounted = true
  updateShown()
  await nextTick()
  fire(entry, 'ready')
  finishOpening(entry)
}

export function finishOpening(entry: PageEntry) {
  for (const done of entry.whenOpen.splice(0)) done()
}

/** Sends "hide" to the page that was in front, then "show" to the one that is now. */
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
  top.value?.recentOpens.clear()
  for (const resume of top.value?.pendingMoves.splice(0) ?? []) resume()
}

/** Runs `move` when the page is on top. Waits while another page covers it, and skips `move` when the page gets closed. */
export async function whenOnTop<Result>(entry: PageEntry, move: () => Promise<Result>): Promise<Result | undefined> {
  while (!entry.closed && entry !== top.value) await new Promise<void>((resolve) => entry.pendingMoves.push(resolve))
  return entry.closed ? undefined : move()
}

export function setInFront(inFront: boolean) {
  state.inFront = inFront
  updateShown()
}

function settleAfterAnimation(entry: PageEntry) {
  setTimeout(() => (entry.settled.value = true), slideMs)
}

function close(entries: PageEntry[], animated = true) {
  for (const entry of entries) {
    if (entry.shown) fire(entry, 'hide')
    entry.shown = false
    fire(entry, 'unload')
    entry.closed = true
    finishOpening(entry)
    for (const resume of entry.pendingMoves.splice(0)) resume()
  }
  const last = entries.at(-1)
  if (!animated || !last) return
  state.closing = [...state.closing, last]
  setTimeout(() => (state.closing = state.closing.filter((entry) => entry !== last)), slideMs)
}

/** Waits until the page is rendered. Resolves with false when it failed. */
async function waitUntilOpened(entry: PageEntry): Promise<boolean> {
  if (!entry.mounted && !entry.problem.value) await new Promise<void>((resolve) => entry.whenOpen.push(resolve))
  return entry.mounted
}

/** Resolves when the top page is rendered or has failed. */
export const topOpened = async () => void (top.value && (await waitUntilOpened(top.value)))

export type Listeners = Record<string, (data: unknown) => void>

let listeningPage: PageEntry | undefined

/** The page that owns a dialog opened now: the top page, or the covered page whose channel listener is running. */
export const dialogOwner = () => listeningPage ?? top.value

/** Makes `entry` the owner of dialogs that the listener opens. */
const listenAs =
  (entry: PageEntry | undefined, listener: Listeners[string]): Listeners[string] =>
  (data) => {
    const before = listeningPage
    listeningPage = entry
    try {
      listener(data)
    } finally {
      listeningPage = before
    }
  }

/** Resolves with the opener's end of the channel, or with nothing when the page failed to load. */
export async function open(path: PagePath, query: Query = {}, listeners: Listeners = {}): Promise<ChannelEnd | undefined> {
  if (routeOf(path).tab !== undefined) return (await switchTab(path, query)) ? silentEnd : undefined
  const channel = createChannel()
  for (const [name, listener] of Object.entries(listeners)) channel.opener.on(name, listenAs(top.value, listener))
  const entry = createEntry(path, query, channel.opened)
  state.stack = [...state.stack, entry]
  settleAfterAnimation(entry)
  updateShown()
  return (await waitUntilOpened(entry)) ? channel.opener : undefined
}

export async function replace(path: PagePath, query: Query = {}): Promise<ChannelEnd | undefined> {
  const old = state.stack.at(-1)
  if (!old || routeOf(path).tab !== undefined) return open(path, query)
  const channel = createChannel()
  const entry = createEntry(path, query, channel.opened)
  entry.settled.value = true
  state.stack = [...state.stack.slice(0, -1), entry]
  close([old], false)
  updateShown()
  return (await waitUntilOpened(entry)) ? channel.opener : undefined
}

function closeAll() {
  const all = [...tabs.values(), ...state.stack]
  tabs.clear()
  state.tab = -1
  state.stack = []
  close(all, false)
}

/** Closes all pages, tabs included, and opens this one. */
export async function relaunch(path: PagePath, query: Query = {}): Promise<boolean> {
  closeAll()
  if (routeOf(path).tab !== undefined) return switchTab(path, query)
  const entry = createEntry(path, query)
  entry.settled.value = true
  state.stack = [entry]
  return waitUntilOpened(entry)
}

export async function switchTab(path: PagePath, query: Query = {}): Promise<boolean> {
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
  return waitUntilOpened(entry)
}

/**
 * Returns true when the page has handled "back" itself. The back arrow and the system's back gesture close an open
 * overlay first; then the hooks of the page are asked.
 */
function handleBack(entry: PageEntry, from: BackOrigin): boolean {
  const closeOverlay = from === 'code' ? undefined : [...entry.overlayClosers].at(-1)
  if (closeOverlay) {
    entry.overlayClosers.delete(closeOverlay)
    closeOverlay()
    return true
  }
  return [...entry.backHooks].reverse().some((hook) => callSafely(() => hook(from)) === true)
}

/**
 * Returns "stay" when the page handled "back" itself, and "leave" when there is no page to go back to. Set `animated`
 * to false when the browser has already shown an animation.
 */
export function goBack(count: number, from: BackOrigin, animated = true): 'went' | 'stay' | 'leave' {
  const entry = top.value
  if (!entry) return 'leave'
  if (from !== 'code') forgetLastTouch()
  if (handleBack(entry, from)) return 'stay'
  const lowest = currentTab.value ? 0 : 1
  const keep = Math.max(lowest, state.stack.length - count)
  const leaving = state.stack.slice(keep)
  if (leaving.length === 0) return 'leave'
  state.stack = state.stack.slice(0, keep)
  close(leaving, animated)
  updateShown()
  return 'went'
}

/** Resolves with the page then on top, or with nothing when no page was closed. */
export async function back(count = 1): Promise<PageEntry | undefined> {
  if (goBack(count, 'code') !== 'went') return undefined
  const below = top.value
  if (below) await waitUntilOpened(below)
  return below
}

/** The back arrow of the title bar. On the only page, which a link has opened, it leads to the entry page. */
export function pressArrow() {
  if (goBack(1, 'arrow') === 'leave') void switchTab(entryPath)
}

const describe = (entry: PageEntry) => ({ route: entry.path as string, fullPath: fullPathOf(entry.path, entry.query) })

/** Path and query of all open pages, from bottom to top. */
export const openPages = () => wholeStack.value.map(describe)

export const topPage = () => (top.value ? describe(top.value) : undefined)

export interface SavedPage {
  path: string
  query: Query
}

/** Restores the pages saved before a reload. Covered pages load only when they become visible. */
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

const restorablePages = (): SavedPage[] =>
  wholeStack.value.filter(({ path }) => !path.startsWith('pages/login/')).map(({ path, query }) => ({ path, query: { ...query } }))

/** Recreates the open pages after the account has changed. Sign-in pages are dropped; if nothing is left, the entry page opens. */
export function recreatePages(saved = restorablePages()) {
  closeAll()
  restore(saved.length > 0 ? saved : [{ path: entryPath, query: {} }])
}

export function tapTab(index: number) {
  const path = tabItems[index]?.path
  const known = tabs.get(index)
  if (path && state.tab !== index) void switchTab(path)
  if (known) fire(known, 'tabTap', index)
}

export function tapBarButton(entry: PageEntry, index: number) {
  fire(entry, 'barButton', index)
}
