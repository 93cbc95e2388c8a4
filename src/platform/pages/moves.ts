import type { PagePath, PageTarget, routes } from '@/routes'
import type { ChannelEnd } from './channel'
import type { HeardBy, QueryOf, SentBy } from './contracts'
import { fullPathOf, type Query } from './query'
import { back, whenOnTop, open, readLink, relaunch, replace, switchTab, type Listeners, type PageEntry } from './stack'

type OpenedPage<T extends PageTarget = PageTarget> = ChannelEnd<HeardBy<T>, SentBy<T>>

export interface OpenOptions<T extends PageTarget> {
  /** Listeners for what the opened page sends back. */
  events?: { [Name in keyof SentBy<T>]?: (data: SentBy<T>[Name]) => void }
}

/** The query is optional when the page requires no values. */
type QueryArguments<T extends PageTarget, More extends unknown[] = []> =
  Record<never, never> extends QueryOf<T> ? [query?: QueryOf<T>, ...More] : [query: QueryOf<T>, ...More]

/** Arguments of `open` after the target. */
export type OpenArguments<T extends PageTarget> = QueryArguments<T, [options?: OpenOptions<T>]>

type TabTarget = { [Path in PagePath]: (typeof routes)[Path] extends { tab: number } ? `/${Path}` : never }[PagePath]

/**
 * Navigation on behalf of one page. While another page covers it, calls wait until it is on top again. Once it is
 * closed, they do nothing. So a late response never moves a user who has gone on to another page.
 */
export interface Moves {
  /** The page's path and query as text. */
  fullPath(): string
  /** Adds values to the page's query, which survives a reload. `undefined` removes a value. */
  keep(values: Query): void
  /** Resolves when the page is rendered, or with nothing when it failed to load. */
  open<T extends PageTarget>(target: T, ...query: OpenArguments<T>): Promise<OpenedPage<T> | undefined>
  /** Replaces this page. */
  replace<T extends PageTarget>(target: T, ...query: QueryArguments<T>): Promise<OpenedPage<T> | undefined>
  /** Closes `count` pages. Resolves with the navigation of the page then on top, or with nothing when none was closed. */
  back(count?: number): Promise<Moves | undefined>
  /** Closes all pages, tabs included, and opens the target. Resolves with false when it failed to load. */
  relaunch<T extends PageTarget>(target: T, ...query: QueryArguments<T>): Promise<boolean>
  /** Closes all pages above the tabs. Resolves with false when the tab failed to load. */
  switchTab<T extends TabTarget>(target: T, ...query: QueryArguments<T>): Promise<boolean>
  /** Opens a page by a path from the backend or a link. Resolves with false when the path is unknown or not open to links. */
  openPath(text: string): Promise<boolean>
}

type Schedule = <Result>(move: () => Promise<Result>) => Promise<Result | undefined>

/** Types at run time. `Moves` checks queries and events at compile time. */
interface UncheckedMoves {
  open(target: PageTarget, query?: Query, options?: { events?: Listeners }): Promise<ChannelEnd | undefined>
  replace(target: PageTarget, query?: Query): Promise<ChannelEnd | undefined>
  relaunch(target: PageTarget, query?: Query): Promise<boolean>
  switchTab(target: PageTarget, query?: Query): Promise<boolean>
}

const pathOf = (target: PageTarget) => target.slice(1) as PagePath

function createMoves(schedule: Schedule, openPage: typeof open = (...page) => schedule(() => open(...page))) {
  const moves: UncheckedMoves = {
    open: (target, query, options) => openPage(pathOf(target), query, options?.events),
    replace: (target, query) => schedule(() => replace(pathOf(target), query)),
    relaunch: async (target, query) => (await schedule(() => relaunch(pathOf(target), query))) ?? false,
    switchTab: async (target, query) => (await schedule(() => switchTab(pathOf(target), query))) ?? false,
  }
  return {
    ...(moves as Pick<Moves, keyof UncheckedMoves>),
    async openPath(text: string) {
      const link = readLink(text)
      if (link) await openPage(link.path, link.query)
      return link !== undefined
    },
  }
}

export function movesOf(entry: PageEntry): Moves {
  /** Opens a page only once when two taps or two responses ask for it. */
  const openOnce: typeof open = (path, query, listeners) => {
    const name = JSON.stringify([path, query])
    const opening = entry.recentOpens.get(name) ?? whenOnTop(entry, () => open(path, query, listeners))
    entry.recentOpens.set(name, opening)
    return opening
  }
  return {
    ...createMoves((move) => whenOnTop(entry, move), openOnce),
    fullPath: () => fullPathOf(entry.path, entry.query),
    keep(values) {
      for (const [name, value] of Object.entries(values)) {
        if (value === undefined) delete entry.query[name]
        else entry.query[name] = value
      }
    },
    async back(count) {
      const below = await whenOnTop(entry, () => back(count))
      return below && movesOf(below)
    },
  }
}

/** Navigation that belongs to no page, such as a forced sign-out or a tapped push message. */
export const appMoves = createMoves((move) => move())
