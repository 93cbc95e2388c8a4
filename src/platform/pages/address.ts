import { nextTick, watch } from 'vue'
import { copy } from '../copy'
import { flushStorage, getStorage } from '../storage'
import { appMoves } from './moves'
import { fullPathOf } from './query'
import { entryPath, goBack, linkedPart, pages, readLink, restore, routeOf, switchTab, type PageEntry, type SavedPage } from './stack'

// The browser's history mirrors the page stack, so that the browser's back button is the phone's.
// Below the lowest page lies a floor entry: only there can "back" on the lowest page be heard.

interface HistoryState {
  /** Place in the history: 0 is the floor, 1 the lowest page. */
  place: number
  pages: SavedPage[]
  /** When it was written, in ms: later entries lie above earlier ones. */
  time: number
  /** The account that opened the pages; empty while nobody is signed in. */
  owner: string
  /** The app has just started anew for a new release. */
  restarted?: true
}

const FLOOR = 0
/** Ids of the entries that the browser holds up to where it stands; the floor first. */
let held: number[] = [FLOOR]
/** By place: how many entries of frames lie above the page's own, as far as they are known. */
let frameSteps: number[] = []
/** Of the entry on which the browser stands. */
let time = 0
let mirroring: Promise<void> | undefined
/** The top page has been given more to keep since it was written. */
let isOutdated = false
let expected: (() => void) | undefined

/** Pages that `openInPlace` leaves, for the way back from there by address. */
interface LeftPages {
  address: string
  pages: SavedPage[]
  owner: string
}
const leftKey = 'leftPages'

const currentOwner = () => String(getStorage<number | string>('userId') ?? '')

/** Pages opened while signed out are restored for everybody. */
const isRestorable = ({ owner }: Pick<LeftPages, 'owner'>) => !owner || owner === currentOwner()

/** Not restored at the start, when nobody or somebody else was signed in. */
let withheld: Pick<LeftPages, 'pages' | 'owner'> | undefined

/** For a disk that answers after the start: only then the account is known. Nothing once the user has moved on. */
export const withheldPages = () => (withheld && isRestorable(withheld) && pages.top.value?.path === entryPath ? withheld.pages : undefined)

const readState = (): HistoryState | undefined => (history.state as { tessaro?: HistoryState } | null)?.tessaro

const hashOf = (entry: PageEntry | undefined) => (entry ? `#${fullPathOf(entry.path, linkedPart(entry.route, entry.query))}` : '#/')

function write(kind: 'pushState' | 'replaceState', place: number, entries: PageEntry[]) {
  const saved = entries.slice(0, place).map(({ path, query }) => ({ path, query: copy({ ...query }) }))
  time = Date.now()
  history[kind]({ tessaro: { place, pages: saved, time, owner: currentOwner() } satisfies HistoryState }, '', hashOf(entries[place - 1]))
}

/**
 * Resolves where the browser then stands. A web page inside a page leaves steps of its own in the history:
 * over these the browser goes without a word, and the caller has to go on.
 */
const travel = (steps: number) =>
  new Promise<number>((resolve) => {
    expected = () => {
      clearTimeout(silence)
      expected = undefined
      resolve(readState()?.place ?? 0)
    }
    const silence = setTimeout(expected, 1500)
    history.go(steps)
  })

/** Brings the browser's history in line with the stack. One run at a time, since going back takes the browser a moment. */
function mirror(): Promise<void> {
  const run = async () => {
    try {
      while (await takeStep());
    } finally {
      // Some browsers refuse entries that come too fast; the next change of the stack catches up.
      mirroring = undefined
    }
  }
  return (mirroring ??= run())
}

function dropAbove(place: number) {
  held = held.slice(0, place + 1)
  frameSteps = frameSteps.slice(0, place + 1)
  // The page below may have been given more to keep while it was covered, such as an address picked for it.
  isOutdated = true
}

/** False when there is nothing left to do. */
async function takeStep(): Promise<boolean> {
  const entries = pages.wholeStack.value
  const wanted = [FLOOR, ...entries.map((entry) => entry.id)]
  let same = 0
  while (same < held.length && held[same] === wanted[same]) same++
  if (same === held.length && same === wanted.length) {
    // A tab may have been given another query.
    if (isOutdated || location.hash !== hashOf(entries.at(-1))) write('replaceState', same - 1, entries)
    isOutdated = false
    return false
  }
  if (same === held.length) {
    write('pushState', same, entries)
    held = wanted.slice(0, same + 1)
    return true
  }
  const place = Math.min(same, wanted.length - 1)
  if (place < held.length - 1) {
    const above = held.slice(place + 1).reduce((sum, _, i) => sum + 1 + (frameSteps[place + 1 + i] ?? 0), 0)
    const reached = await travel(-above)
    dropAbove(reached)
    if (reached !== place) return true
  }
  if (held[place] !== wanted[place]) {
    write('replaceState', place, entries)
    held[place] = wanted[place] ?? FLOOR
  }
  return true
}

/**
 * A web page inside the top page has taken steps of its own. They lie in the same history, and "back" would go through
 * them one by one: an entry above them lets it leave the page instead.
 */
export function coverFrameSteps(steps: number) {
  const place = held.length - 1
  if (mirroring || readState()?.place !== place || place !== pages.wholeStack.value.length) return
  write('pushState', place, pages.wholeStack.value)
  frameSteps[place] = (frameSteps[place] ?? 0) + steps + 1
}

function onTravelled({ hasUAVisualTransition }: PopStateEvent) {
  const before = time
  time = readState()?.time ?? 0
  if (expected) return expected()
  const place = readState()?.place
  if (place === undefined) return openTyped()
  const steps = held.length - 1 - place
  if (steps === 0 && time < before) {
    // Down from such an entry: the browser still stands on the page's own place.
    frameSteps[place] = Math.max(0, (frameSteps[place] ?? 0) - 1)
    const outcome = goBack(1, 'system')
    if (outcome === 'leave') history.back()
    else if (outcome === 'stay') coverFrameSteps(0)
    return void mirror()
  }
  if (steps < 0) {
    // "Forward" to a page that is closed: there is none to show. The way down from there is none that a user took.
    time = before
    history.go(steps)
  }
  if (steps <= 0) return
  dropAbove(place)
  const outcome = goBack(steps, 'system', !hasUAVisualTransition)
  if (outcome === 'leave') history.back()
  else void mirror()
}

/** An address that the user typed or a link on the page set. */
function openTyped() {
  held = [...held, -1]
  void appMoves.openPath(location.hash.replace(/^#/, ''))
  void mirror()
}

export function keepLeftPages() {
  const { pages: saved, owner } = readState() ?? { pages: [], owner: '' }
  sessionStorage.setItem(leftKey, JSON.stringify({ address: location.href, pages: saved, owner } satisfies LeftPages))
}

/** Once, so that "back" to the other site doesn't lead here again. */
function takeLeftPages(): SavedPage[] | undefined {
  // oxlint-disable-next-line no-restricted-properties -- written by this app
  const left = JSON.parse(sessionStorage.getItem(leftKey) ?? 'null') as LeftPages | null
  if (left?.address !== location.href) return undefined
  sessionStorage.removeItem(leftKey)
  if (isRestorable(left)) return left.pages
  withheld = left
  return undefined
}

export function followAddress() {
  const kept = readState()
  const linked = readLink(location.hash.replace(/^#/, ''))
  if (kept?.pages.length) {
    hasRestarted = kept.restarted === true
    time = Date.now()
    history.replaceState({ tessaro: { place: kept.place, pages: kept.pages, time, owner: kept.owner } satisfies HistoryState }, '')
    const isOwn = isRestorable(kept)
    if (!isOwn) withheld = kept
    restore(isOwn ? kept.pages : [{ path: entryPath, query: {} }])
    // Entries of another account match no page: the browser goes back over them.
    held = [FLOOR, ...(isOwn ? pages.wholeStack.value.map((entry) => entry.id) : kept.pages.map(() => -1))]
  } else {
    const left = takeLeftPages()
    history.replaceState({ tessaro: { place: 0, pages: [], time, owner: '' } satisfies HistoryState }, '', '#/')
    if (left?.length) restore(left)
    else if (!linked || withheld) void switchTab(entryPath)
    else if (routeOf(linked.path).tab !== undefined) restore([linked])
    else restore([{ path: entryPath, query: {} }, linked])
  }
  addEventListener('popstate', onTravelled)
  watch(pages.wholeStack, () => void mirror(), { immediate: true })
  watch(
    () => ({ page: pages.top.value, ...pages.top.value?.query }),
    ({ page }, before) => {
      if (page !== before.page) return
      isOutdated = true
      void mirror()
    },
  )
}

let hasRestarted = false

/** This start was one by `restartHere`. */
export const isRestarted = () => hasRestarted

/** Resolves once the browser has everything that the pages keep. */
export async function saveAddress() {
  await nextTick()
  await mirror().catch(() => undefined)
  await flushStorage()
}

/** Starts the app anew where it stands. What is typed into its pages is lost: only when the user wants it. */
export async function restartHere() {
  await saveAddress()
  const state = readState()
  if (state) history.replaceState({ tessaro: { ...state, restarted: true } satisfies HistoryState }, '')
  location.reload()
}
