import { watch } from 'vue'
import { copy } from '../copy'
import { fullPathOf, parseTarget } from './query'
import { entryPath, goBack, isPagePath, openPath, pages, restore, routeOf, switchTab, type PageEntry, type SavedPage } from './stack'

// The browser's history mirrors the page stack, so that the browser's back button is the phone's.
// Below the lowest page lies a floor entry: only there can "back" on the lowest page be heard.

interface HistoryState {
  /** Place in the history: 0 is the floor, 1 the lowest page. */
  place: number
  pages: SavedPage[]
}

const FLOOR = 0
/** Ids of the entries that the browser holds up to where it stands; the floor first. */
let held: number[] = [FLOOR]
let working = false
let expected: (() => void) | undefined

const readState = (): HistoryState | undefined => (history.state as { tessaro?: HistoryState } | null)?.tessaro

const hashOf = (entry: PageEntry | undefined) => (entry ? `#${fullPathOf(entry.path, entry.query)}` : '#/')

function write(kind: 'pushState' | 'replaceState', place: number, entries: PageEntry[]) {
  const saved = entries.slice(0, place).map(({ path, query }) => ({ path, query: copy({ ...query }) }))
  history[kind]({ tessaro: { place, pages: saved } satisfies HistoryState }, '', hashOf(entries[place - 1]))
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
async function mirror() {
  if (working) return
  working = true
  try {
    while (await takeStep());
  } finally {
    // Some browsers refuse entries that come too fast; the next change of the stack catches up.
    working = false
  }
}

/** False when there is nothing left to do. */
async function takeStep(): Promise<boolean> {
  const entries = pages.wholeStack.value
  const wanted = [FLOOR, ...entries.map((entry) => entry.id)]
  let same = 0
  while (same < held.length && held[same] === wanted[same]) same++
  if (same === held.length && same === wanted.length) {
    // A tab may have been given another query.
    if (location.hash !== hashOf(entries.at(-1))) write('replaceState', same - 1, entries)
    return false
  }
  if (same === held.length) {
    write('pushState', same, entries)
    held = wanted.slice(0, same + 1)
    return true
  }
  const place = Math.min(same, wanted.length - 1)
  if (place < held.length - 1) {
    const reached = await travel(place - (held.length - 1))
    held = held.slice(0, reached + 1)
    if (reached !== place) return true
  }
  if (held[place] !== wanted[place]) {
    write('replaceState', place, entries)
    held[place] = wanted[place] ?? FLOOR
  }
  return true
}

function onTravelled() {
  if (expected) return expected()
  const place = readState()?.place
  if (place === undefined) return openTyped()
  const steps = held.length - 1 - place
  if (steps <= 0) {
    // "Forward" to a page that is closed: there is none to show.
    if (steps < 0) history.go(steps)
    return
  }
  held = held.slice(0, place + 1)
  const outcome = goBack(steps, 'system')
  if (outcome === 'leave') history.back()
  else void mirror()
}

/** An address that the user typed or a link on the page set. */
function openTyped() {
  held = [...held, -1]
  void openPath(location.hash.replace(/^#/, ''))
  void mirror()
}

export function followAddress() {
  const kept = readState()
  const linked = parseTarget(location.hash.replace(/^#/, ''))
  if (kept?.pages.length) {
    restore(kept.pages)
    held = [FLOOR, ...pages.wholeStack.value.map((entry) => entry.id)]
  } else {
    history.replaceState({ tessaro: { place: 0, pages: [] } satisfies HistoryState }, '', '#/')
    if (!isPagePath(linked.path)) void switchTab(`/${entryPath}`)
    else if (routeOf(linked.path).tab !== undefined) restore([linked])
    else restore([{ path: entryPath, query: {} }, linked])
  }
  addEventListener('popstate', onTravelled)
  watch(pages.wholeStack, () => void mirror(), { immediate: true })
}
