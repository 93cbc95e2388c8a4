import { computed, inject, onScopeDispose, provide, watch, type InjectionKey, type Ref } from 'vue'
import type { BarButton } from '@/routes'
import { holdTaps } from '../taps'
import { silentEnd, type ChannelEnd } from './channel'
import type { DeclaredPage, HeardBy, ReceivedQuery, SentBy } from './contracts'
import { movesOf, type Moves } from './moves'
import type { Query } from './query'
import { pages, type BackOrigin, type PageEntry } from './stack'

const pageKey: InjectionKey<PageEntry> = Symbol('page')

export const providePage = (entry: PageEntry) => provide(pageKey, entry)

type Listen<Arguments extends unknown[] = []> = (hook: (...args: Arguments) => void) => void

export interface Page<Q = Query, Sent = Record<string, unknown>, Heard = Record<string, unknown>> extends Moves {
  readonly query: Q
  /** True while the page is on top and the app is in the foreground. */
  readonly onTop: Readonly<Ref<boolean>>
  readonly opener: ChannelEnd<Sent, Heard>
  /** False when a link or a reload has opened the page: events to the opener are lost. */
  readonly hasOpener: boolean
  /** True once the page is closed. A getter: destructuring would freeze its value. */
  readonly isClosed: boolean
  onShow: Listen
  onReady: Listen
  onHide: Listen
  onUnload: Listen
  /** Called when an open tab is selected again with a new query. */
  onQuery: Listen<[query: Q]>
  onTabTap: Listen<[index: number]>
  onBarButton: Listen<[index: number]>
  /** Return true to keep the page open. */
  onBack(hook: (from: BackOrigin) => boolean | void): void
  /** Registers an open overlay: "back" closes it before the page. Returns a function to call when the overlay closes by itself. */
  registerOverlay(close: () => void): () => void
  /** Selector for `Teleport`: the element for overlays, above the page's content. */
  readonly overlays: string
  keep(values: Partial<Q>): void
  setTitle(title: string): void
  setBarButton(index: number, change: Partial<BarButton> & { hidden?: boolean }): void
}

/**
 * Returns the page that contains the component. Hooks are removed with the component. With the page's path as type
 * parameter, query and events are typed.
 */
export function usePage(): Page
export function usePage<T extends DeclaredPage>(): Page<ReceivedQuery<T>, SentBy<T>, HeardBy<T>>
export function usePage(): Page {
  const entry = inject(pageKey)
  if (!entry) throw new Error('usePage() outside a page')
  return pageOf(entry)
}

function pageOf(entry: PageEntry): Page {
  const listen =
    <Hook>(hooks: Set<Hook>) =>
    (hook: Hook) => {
      hooks.add(hook)
      onScopeDispose(() => hooks.delete(hook))
    }
  return {
    ...movesOf(entry),
    get query() {
      return entry.query
    },
    onTop: computed(() => pages.state.inFront && pages.top.value === entry),
    opener: entry.opener,
    hasOpener: entry.opener !== silentEnd,
    get isClosed() {
      return entry.closed
    },
    onShow: listen(entry.hooks.show),
    onReady: listen(entry.hooks.ready),
    onHide: listen(entry.hooks.hide),
    onUnload: listen(entry.hooks.unload),
    onQuery: listen(entry.hooks.query),
    onTabTap: listen(entry.hooks.tabTap),
    onBarButton: listen(entry.hooks.barButton),
    onBack: listen(entry.backHooks),
    registerOverlay: (close) => addOverlay(entry, close),
    overlays: `#overlays-${entry.id}`,
    setTitle: (title) => (entry.look.title = title),
    setBarButton(index, change) {
      entry.look.buttons = entry.look.buttons.map((button, at) => (at === index ? { ...button, ...change } : button))
    },
  }
}

function addOverlay(entry: PageEntry, close: () => void) {
  // A new function for each overlay, in case two overlays pass the same one.
  const closeOverlay = () => close()
  entry.overlayClosers.add(closeOverlay)
  holdTaps()
  return () => {
    entry.overlayClosers.delete(closeOverlay)
    holdTaps()
  }
}

/** Like `registerOverlay` of the page on top, for overlays of the app itself, such as dialogs. */
export function registerAppOverlay(close: () => void): () => void {
  return pages.top.value ? addOverlay(pages.top.value, close) : () => undefined
}

/** For full-screen overlays such as a picture viewer: "back" closes them, and so does a page that opens on top. */
export function registerFullScreenOverlay(close: () => void): () => void {
  const unregister = registerAppOverlay(close)
  const stop = watch(pages.top, (page) => void (page?.route.over || close()))
  return () => {
    stop()
    unregister()
  }
}
