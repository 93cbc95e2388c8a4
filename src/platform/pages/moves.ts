import type { PagePath, PageTarget, routes } from '@/routes'
import type { ChannelEnd } from './channel'
import type { HeardBy, QueryOf, SentBy } from './contracts'
import { fullPathOf, type Query } from './query'
import { back, inTurn, open, readLink, relaunch, replace, switchTab, type Listeners, type PageEntry } from './stack'

type OpenedPage<T extends PageTarget = PageTarget> = ChannelEnd<HeardBy<T>, SentBy<T>>

export interface OpenOptions<T extends PageTarget> {
  /** Listeners for what the opened page sends back. */
  events?: { [Name in keyof SentBy<T>]?: (data: SentBy<T>[Name]) => void }
}

/** The query may be left out where the page needs nothing of it. */
type With<T extends PageTarget, More extends unknown[] = []> =
  Record<never, never> extends QueryOf<T> ? [query?: QueryOf<T>, ...More] : [query: QueryOf<T>, ...More]

/** What goes with a target in `open`. */
export type OpenWith<T extends PageTarget> = With<T, [options?: OpenOptions<T>]>

type TabTarget = { [Path in PagePath]: (typeof routes)[Path] extends { tab: number } ? `/${Path}` : never }[PagePath]

/**
 * Moves belong to the page that asks for them: once it is closed they do nothing, and under another page they wait
 * until it shows again. So no late reply moves a page that the user has gone on to.
 */
export interface Moves {
  /** The page's own route and query as text. */
  fullPath(): string
  /** Adds to the page's own query what a reload has to find; what is `undefined` leaves it. */
  keep(values: Query): void
  /** Resolves when the page stands; with nothing when it does not. */
  open<T extends PageTarget>(target: T, ...query: OpenWith<T>): Promise<OpenedPage<T> | undefined>
  /** In place of this page. */
  replace<T extends PageTarget>(target: T, ...query: With<T>): Promise<OpenedPage<T> | undefined>
  /** Resolves with the moves of the page that then lies on top. */
  back(count?: number): Promise<Moves | undefined>
  /** Closes every page, tabs included, and starts anew. False when the page does not stand. */
  relaunch<T extends PageTarget>(target: T, ...query: With<T>): Promise<boolean>
  /** Closes what lies over the tabs. False when the tab does not stand. */
  switchTab<T extends TabTarget>(target: T, ...query: With<T>): Promise<boolean>
  /** A page that the backend or a link names; false when there is none that they may open. */
  openPath(text: string): Promise<boolean>
}

type Turn = <Result>(move: () => Promise<Result>) => Promise<Result | undefined>

/** As they run: what queries and channels hold is checked where they are called. */
interface UncheckedMoves {
  open(target: PageTarget, query?: Query, options?: { events?: Listeners }): Promise<ChannelEnd | undefined>
  replace(target: PageTarget, query?: Query): Promise<ChannelEnd | undefined>
  relaunch(target: PageTarget, query?: Query): Promise<boolean>
  switchTab(target: PageTarget, query?: Query): Promise<boolean>
}

const pathOf = (target: PageTarget) => target.slice(1) as PagePath

function createMoves(take: Turn, openPage: typeof open = (...page) => take(() => open(...page))) {
  const moves: UncheckedMoves = {
    open: (target, query, options) => openPage(pathOf(target), query, options?.events),
    replace: (target, query) => take(() => replace(pathOf(target), query)),
    relaunch: async (target, query) => (await take(() => relaunch(pathOf(target), query))) ?? false,
    switchTab: async (target, query) => (await take(() => switchTab(pathOf(target), query))) ?? false,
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
  /** Two taps, or two replies, that ask for the same page get one. */
  const openOnce: typeof open = (path, query, listeners) => {
    const name = JSON.stringify([path, query])
    const opening = entry.asked.get(name) ?? inTurn(entry, () => open(path, query, listeners))
    entry.asked.set(name, opening)
    return opening
  }
  return {
    ...createMoves((move) => inTurn(entry, move), openOnce),
    fullPath: () => fullPathOf(entry.path, entry.query),
    keep(values) {
      for (const [name, value] of Object.entries(values)) {
        if (value === undefined) delete entry.query[name]
        else entry.query[name] = value
      }
    },
    async back(count) {
      const below = await inTurn(entry, () => back(count))
      return below && movesOf(below)
    },
  }
}

/** For what belongs to no page: a forced sign-out, a push that was tapped. */
export const appMoves = createMoves((move) => move())
