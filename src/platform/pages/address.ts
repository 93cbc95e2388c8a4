import { nextTick, watch } from 'vue'
import { copy } from '../copy'
import { flushStorage, getStorage } from '../storage'
import { appMoves } from './moves'
import { fullPathOf } from './query'
import { entryPath, goBack, linkedPart, pages, readLink, restore, routeOf, switchTab, type PageEntry, type SavedPage } from './stack'

// The browser's history mirrors the page stack, so that the browser's back button closes pages.
// Below the lowest page lies an extra "floor" entry: without it, "back" on the lowest page would leave the app
// unnoticed.

interface HistoryState {
  /** Position in the history: 0 is the floor, 1 the lowest page. */
  place: number
  pages: SavedPage[]
  /** Time of writing in ms. Tells "back" from "forward": later entries lie above earlier ones. */
  time: number
  /** Id of the account that opened the pages; empty while signed out. */
  owner: string
  /** Set by `restartHere` before it reloads the app. */
  restarted?: true
}

const FLOOR = 0
/** Page ids of the history entries up to the current one. The first is the floor. */
let historyIds: number[] = [FLOOR]
/** By position: the number of known history entries that frames within the page have added above the page's own entry. */
let frameSteps: number[] = []
/** `time` of the current history entry. */
let entryTime = 0
let mirroring: Promise<void> | undefined
/** The top page's query has changed since its history entry was written. */
let isEntryStale = false
let finishTravel: (() => void) | undefined

/** The pages that were open when `openInPlace` left the app. Restored when the user returns by a link. */
interface LeftPages {
  address: string
  pages: SavedPage[]
  owner: string
}
const leftKey = 'leftPages'

const currentOwner = () => String(getStorage<number | string>('userId') ?? '')

/** Pages opened while signed out may be restored for any account. */
const isRestorable = ({ owner }: Pick<LeftPages, 'owner'>) => !owner || owner === currentOwner()

/** Pages that were not restored at the start, because their account was not signed in. */
let withheld: Pick<LeftPages, 'pages' | 'owner'> | undefined

/**
 * Storage may load after the start, and only then is the account known. Returns the pages that can now be restored,
 * or nothing once the user has left the entry page.
 */
export const withheldPages = () => (withheld && isRestorable(withheld) && pages.top.value?.path === entryPath ? withheld.pages : undefined)

const readState = (): HistoryState | undefined => (history.state as { tessaro?: HistoryState } | null)?.tessaro

const hashOf = (entry: PageEntry | undefined) => (entry ? `#${fullPathOf(entry.path, linkedPart(entry.route, entry.query))}` : '#/')

function write(kind: 'pushState' | 'replaceState', place: number, entries: PageEntry[]) {
  const saved = entries.slice(0, place).map(({ path, query }) => ({ path, query: copy({ ...query }) }))
  entryTime = Date.now()
  history[kind](
    { tessaro: { place, pages: saved, time: entryTime, owner: currentOwner() } satisfies HistoryState },
    '',
    hashOf(entries[place - 1]),
  )
}

/**
 * Goes through the history and resolves with the position reached. A frame within a page adds history entries that
 * cause no event here: the promise then resolves after a timeout, and the caller has to continue.
 */
const travel = (steps: number) =>
  new Promise<number>((resolve) => {
    finishTravel = () => {
      clearTimeout(timer)
      finishTravel = undefined
      resolve(readState()?.place ?? 0)
    }
    const timer = setTimeout(finishTravel, 1500)
    history.go(steps)
  })

/** Brings the browser's history in line with the page stack. Only one run at a time, because going back is asynchronous. */
function mirror(): Promise<void> {
  const run = async () => {
    try {
      while (await takeStep());
    } finally {
      // Some browsers limit how often entries may be written. The next change of the stack catches up.
      mirroring = undefined
    }
  }
  return (mirroring ??= run())
}

function dropAbove(place: number) {
  historyIds = historyIds.slice(0, place + 1)
  frameSteps = frameSteps.slice(0, place + 1)
  // The query of the page below may have changed while the page was covered.
  isEntryStale = true
}

/** Returns false when history and page stack match. */
async function takeStep(): Promise<boolean> {
  const entries = pages.wholeStack.value
  const wanted = [FLOOR, ...entries.map((entry) => entry.id)]
  let same = 0
  while (same < historyIds.length && historyIds[same] === wanted[same]) same++
  if (same === historyIds.length && same === wanted.length) {
    // The query of a tab may have changed.
    if (isEntryStale || location.hash !== hashOf(entries.at(-1))) write('replaceState', same - 1, entries)
    isEntryStale = false
    return false
  }
  if (same === historyIds.length) {
    write('pushState', same, entries)
    historyIds = wanted.slice(0, same + 1)
    return true
  }
  const place = Math.min(same, wanted.length - 1)
  if (place < historyIds.length - 1) {
    const above = historyIds.slice(place + 1).reduce((sum, _, i) => sum + 1 + (frameSteps[place + 1 + i] ?? 0), 0)
    const reached = await travel(-above)
    dropAbove(reached)
    if (reached !== place) return true
  }
  if (historyIds[place] !== wanted[place]) {
    write('replaceState', place, entries)
    historyIds[place] = wanted[place] ?? FLOOR
  }
  return true
}

/**
 * A frame within the top page has navigated and added entries to the shared history. "Back" would step through these
 * one by one. A new entry on top lets "back" close the page instead.
 */
export function addEntryAboveFrame(steps: number) {
  const place = historyIds.length - 1
  if (mirroring || readState()?.place !== place || place !== pages.wholeStack.value.length) return
  write('pushState', place, pages.wholeStack.value)
  frameSteps[place] = (frameSteps[place] ?? 0) + steps + 1
}

function onTravelled({ hasUAVisualTransition }: PopStateEvent) {
  const before = entryTime
  entryTime = readState()?.time ?? 0
  if (finishTravel) return finishTravel()
  const place = readState()?.place
  if (place === undefined) return openTyped()
  const steps = historyIds.length - 1 - place
  if (steps === 0 && entryTime < before) {
    // "Back" from an entry that `addEntryAboveFrame` has added: the browser is still on an entry of the same page.
    frameSteps[place] = Math.max(0, (frameSteps[place] ?? 0) - 1)
    const outcome = goBack(1, 'system')
    if (outcome === 'leave') history.back()
    else if (outcome === 'stay') addEntryAboveFrame(0)
    return void mirror()
  }
  if (steps < 0) {
    // "Forward" to a closed page: returns to the current entry. Keeping `time` marks this step as ours and not as "back" by the user.
    entryTime = before
    history.go(steps)
  }
  if (steps <= 0) return
  dropAbove(place)
  const outcome = goBack(steps, 'system', !hasUAVisualTransition)
  if (outcome === 'leave') history.back()
  else void mirror()
}

/** Opens the address that the user typed, or that a link on the page has set. */
function openTyped() {
  historyIds = [...historyIds, -1]
  void appMoves.openPath(location.hash.replace(/^#/, ''))
  void mirror()
}

export function keepLeftPages() {
  const { pages: saved, owner } = readState() ?? { pages: [], owner: '' }
  sessionStorage.setItem(leftKey, JSON.stringify({ address: location.href, pages: saved, owner } satisfies LeftPages))
}

/** Returns the pages only once: later visits of the same address must not restore them again. */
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
    entryTime = Date.now()
    history.replaceState(
      { tessaro: { place: kept.place, pages: kept.pages, time: entryTime, owner: kept.owner } satisfies HistoryState },
      '',
    )
    const isOwn = isRestorable(kept)
    if (!isOwn) withheld = kept
    restore(isOwn ? kept.pages : [{ path: entryPath, query: {} }])
    // The id -1 matches no page. So the browser goes back over the entries of another account.
    historyIds = [FLOOR, ...(isOwn ? pages.wholeStack.value.map((entry) => entry.id) : kept.pages.map(() => -1))]
  } else {
    const left = takeLeftPages()
    history.replaceState({ tessaro: { place: 0, pages: [], time: entryTime, owner: '' } satisfies HistoryState }, '', '#/')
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
      isEntryStale = true
      void mirror()
    },
  )
}

let hasRestarted = false

/** True when `restartHere` caused this start of the app. */
export const isRestarted = () => hasRestarted

/** Resolves when the history entry and the storage are written. */
export async function saveAddress() {
  await nextTick()
  await mirror().catch(() => undefined)
  await flushStorage()
}

/** Reloads the app and restores the open pages. Text typed into them is lost, so ask the user first. */
export async function restartHere() {
  await saveAddress()
  const state = readState()
  if (state) history.replaceState({ tessaro: { ...state, restarted: true } satisfies HistoryState }, '')
  location.reload()
}
