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
  /** The page is the top one and the app is in front. */
  readonly onTop: Readonly<Ref<boolean>>
  readonly opener: ChannelEnd<Sent, Heard>
  /** False for a page that a link or a reload has opened: nobody hears it, or hands it anything. */
  readonly hasOpener: boolean
  /** The user has left the page for good. Read it from the page: taken out of it, it keeps its first value. */
  readonly isClosed: boolean
  onShow: Listen
  onReady: Listen
  onHide: Listen
  onUnload: Listen
  /** A tab that stands already was switched to with a new query. */
  onQuery: Listen<[query: Q]>
  onTabTap: Listen<[index: number]>
  onBarButton: Listen<[index: number]>
  /** True from the hook: the page took the step itself. */
  onBack(hook: (from: BackOrigin) => boolean | void): void
  /** An overlay lies open: "back" closes it before the page. Returns what to call when it closed by itself. */
  coverBack(close: () => void): () => void
  /** Where overlays stand, above all else of the page: a selector for `Teleport`. */
  readonly overlays: string
  keep(values: Partial<Q>): void
  setTitle(title: string): void
  setBarButton(index: number, change: Partial<BarButton> & { hidden?: boolean }): void
}

/** The page in which a component stands. Hooks leave with the component. With the page's name: its declared query and channel. */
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
    coverBack: (close) => coverEntry(entry, close),
    overlays: `#overlays-${entry.id}`,
    setTitle: (title) => (entry.look.title = title),
    setBarButton(index, change) {
      entry.look.buttons = entry.look.buttons.map((button, at) => (at === index ? { ...button, ...change } : button))
    },
  }
}

function coverEntry(entry: PageEntry, close: () => void) {
  // A closer of its own for each overlay, even if two hand in the same function.
  const cover = () => close()
  entry.covers.add(cover)
  holdTaps()
  return () => {
    entry.covers.delete(cover)
    holdTaps()
  }
}

/** For overlays that belong to the app and not to a page, such as dialogs. */
export function coverBack(close: () => void): () => void {
  return pages.top.value ? coverEntry(pages.top.value, close) : () => undefined
}

/** For what covers the whole app, such as a picture viewer: it goes with "back", and when another page comes. */
export function coverPage(close: () => void): () => void {
  const uncover = coverBack(close)
  const stop = watch(pages.top, (page) => void (page?.route.over || close()))
  return () => {
    stop()
    uncover()
  }
}
