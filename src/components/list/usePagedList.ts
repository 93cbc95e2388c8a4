import { computed, reactive, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { isUnanswered, type Reply } from '@/serve/operation'
import { measuredNow } from '@/utils/clock'
import { askQuietly } from '@/utils/request'

export type RowKey = string | number

/**
 * - `first`: the first page is on its way, or not asked for yet; rows of the last answer may still stand
 * - `idle`: there is more to load, `more`: it is on its way
 * - `failed`: the last page did not come, `loadMore` tries it again
 * - `end`: all rows are here, `empty`: there are none
 */
export type ListState = 'first' | 'idle' | 'more' | 'failed' | 'end' | 'empty'

/** A page that is shorter than asked for is the last one, unless `more` says something else. */
export type RowPage<Row> = Row[] | { rows: Row[]; more: boolean }

/** The rows of a reply whose data are nothing but them. */
type RowOf<Data> = Data extends readonly (infer Row extends object)[] ? Row : never

export interface PagedListOptions<Data, Row> {
  /**
   * Asks for one page, counted from 1.
   * `since` is the server's time in ms at which the first of these pages was asked for, for backends that page through a frozen list.
   */
  load(page: number, size: number, since: number): Reply<Data>
  /**
   * Where the rows lie in the data, if those are more than the rows. Nothing there is an empty page.
   * `reach`: so many rows are asked for with this page and those before it.
   */
  rows?(data: Data, reach: number): RowPage<Row> | null | undefined
  keyOf(row: Row): RowKey
  size?: MaybeRefOrGetter<number>
  /** What the list is about: tab, sort, search text. When it changes, the list starts anew. */
  query?: () => unknown
  /** Nothing is asked for before this holds: for lists behind tabs. */
  when?: () => boolean
  /** Asks again whenever the list comes back: its tab is shown again, or its page after another one covered it. */
  reloadsOnReturn?: boolean
}

export interface PagedRows<Row> {
  /** Rows are reactive: what is written into one is drawn. */
  readonly rows: readonly Row[]
  readonly keys: readonly RowKey[]
  readonly state: ListState
  /** Why the last page did not come, as far as the backend has said it. */
  readonly refusal?: string
  /** The rows answer an earlier question than the one that was asked last. */
  readonly outdated: boolean
  /** Number of the question that the rows answer. Without one it never changes. */
  readonly question?: number
  /** The component tells which row is the first on the screen. */
  lookAt?(index: number): void
  /** The question changed: starts over, after a request that runs. True once the rows are here. */
  reload(): Promise<boolean>
  /** The same question again; dropped while a request runs. Rows stay if it fails. */
  refresh(): Promise<boolean>
  /** The next page, or once more the one that failed. */
  loadMore(): Promise<boolean>
  /** Takes all rows away and asks for nothing. */
  clear(): void
  update(key: RowKey, change: Partial<Row> | ((row: Row) => void)): void
  /** For a row that is gone from the backend's list too. */
  remove(key: RowKey): void
}

/** What it takes to draw a list that loads as it is scrolled. */
export type ScrolledRows<Row> = Pick<PagedRows<Row>, 'rows' | 'keys' | 'state' | 'refusal' | 'outdated' | 'question' | 'lookAt' | 'loadMore'>

/** The same, where it can also be pulled down. Lists of other rows may take turns. */
export type PulledRows<Row> = ScrolledRows<Row> & Pick<PagedRows<Row>, 'refresh'>

interface LoadedRows<Row> extends PagedRows<Row> {
  /** The user has changed a row: asks again for what the list held, after a request that runs and may not know it yet. */
  renew(): Promise<boolean>
}

/** So many pages in a row without one new row are the end, whatever the backend says. */
const barrenPages = 4
/** A list that comes back asks again for what it held. Of a longer one only for the first page, and for those around the user's place. */
const mostAgain = 5

export function usePagedList<Data, Row extends object = RowOf<Data>>(options: PagedListOptions<Data, Row>): LoadedRows<Row> {
  const { load, keyOf, size = 10, query, when = () => true, reloadsOnReturn = false } = options
  const rowsOf = options.rows ?? ((data: Data) => data as unknown as Row[])
  const found = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const rows = computed(() => [...found.value.values()])
  const keys = computed(() => [...found.value.keys()])
  const state = ref<ListState>('first')
  const refusal = ref('')
  // Questions are numbered: an answer counts only while its question is the newest.
  const asked = ref(0)
  const answered = ref(0)

  let running: Promise<boolean> | undefined
  let runningFor = 0
  let firstIsDue = true
  /** With the first page, those that followed it are asked for again. */
  let again = false
  let nextPage = 1
  let since = 0
  let barren = 0
  /** Index of the row that the user looks at. */
  let place = 0

  function start(): Promise<boolean> {
    if (!running && when()) running = work()
    return running ?? Promise.resolve(false)
  }

  async function work() {
    let arrived = false
    try {
      // What a page changes in one go is one question.
      await Promise.resolve()
      do {
        const held = again && answered.value === asked.value ? nextPage - 1 : 1
        const isLong = firstIsDue && held > mostAgain
        const [page, last] = firstIsDue ? [1, held] : [nextPage, nextPage]
        firstIsDue = false
        again = false
        arrived = await (isLong ? askAround(held) : ask(page, last))
      } while (firstIsDue && when())
    } finally {
      running = undefined
    }
    return arrived
  }

  /** Nothing when the page did not come, or when nobody asks for it any more. */
  async function askPage(page: number, time: number, before: ListState, keepsRows: boolean) {
    const count = toValue(size)
    const reply = await askQuietly(() => load(page, count, time))
    if (runningFor !== asked.value) return undefined
    if (reply?.resultCode !== 200) {
      const keeps = keepsRows && answered.value === runningFor && found.value.size > 0
      if (answered.value !== runningFor) found.value = new Map()
      state.value = keeps ? before : 'failed'
      refusal.value = reply?.message ?? ''
      // Rows that stay hide it; a refusal has been shown.
      if (keeps && isUnanswered(reply)) toast('刷新失败，请检查网络后重试')
      return undefined
    }
    const answer = (reply.data && rowsOf(reply.data, page * count)) ?? []
    return Array.isArray(answer) ? { rows: answer, more: answer.length >= count } : answer
  }

  async function ask(page: number, last: number) {
    runningFor = asked.value
    const before = state.value
    state.value = page === 1 ? 'first' : 'more'
    const time = page === 1 ? measuredNow() : since
    let merged: ReadonlyMap<RowKey, Row> | undefined = page === 1 ? new Map() : undefined
    for (let at = page; ; at++) {
      const answer = await askPage(at, time, before, page === 1)
      if (!answer) return false
      const { rows: fresh, more } = answer
      const known: ReadonlyMap<RowKey, Row> = merged ?? found.value
      merged = merge(known, fresh)
      barren = merged.size > known.size ? 0 : barren + 1
      if (more && at < last) continue
      found.value = merged
      answered.value = runningFor
      nextPage = at + 1
      since = time
      state.value = more && barren < barrenPages ? 'idle' : merged.size > 0 ? 'end' : 'empty'
      return true
    }
  }

  async function askAround(held: number) {
    runningFor = asked.value
    const before = state.value
    state.value = 'first'
    const time = measuredNow()
    const perPage = found.value.size / held
    const near = Math.min(Math.floor(place / perPage), held - mostAgain + 2)
    const stretches = near <= 2 ? [{ first: 1, last: mostAgain }] : [{ first: 1, last: 1 }, { first: near, last: near + mostAgain - 2 }]
    const arrived: { first: number; last: number; fresh: Map<RowKey, Row> }[] = []
    let more = true
    for (const { first, last } of stretches) {
      const fresh = new Map<RowKey, Row>()
      for (let page = first; page <= last && more; page++) {
        const answer = await askPage(page, time, before, true)
        if (!answer) return false
        for (const row of answer.rows) fresh.set(keyOf(row), reactive(row) as Row)
        more = answer.more
      }
      arrived.push({ first, last, fresh })
      if (!more) break
    }
    const { size: count } = found.value
    for (const [index, { first, last, fresh }] of arrived.entries()) {
      const isLast = !more && index === arrived.length - 1
      found.value = exchange(found.value, fresh, Math.round((first - 1) * perPage), Math.round(last * perPage), isLast)
    }
    nextPage -= Math.ceil(Math.max(0, count - found.value.size) / toValue(size))
    since = time
    const reachesEnd = stretches.at(-1)?.last === held ? !more : !more || before === 'end'
    state.value = reachesEnd ? (found.value.size > 0 ? 'end' : 'empty') : 'idle'
    return true
  }

  /** A row that comes again moves to the end with its page; a page without any new row changes no order. */
  function merge(known: ReadonlyMap<RowKey, Row>, fresh: Row[]) {
    const merged = new Map(known)
    const moves = fresh.some((row) => !known.has(keyOf(row)))
    for (const row of fresh) {
      const key = keyOf(row)
      if (moves) merged.delete(key)
      merged.set(key, reactive(row) as Row)
    }
    return merged
  }

  function reload() {
    asked.value++
    state.value = 'first'
    firstIsDue = true
    return start()
  }

  function refresh() {
    if (!running || runningFor !== asked.value) firstIsDue = true
    return start()
  }

  function renew() {
    firstIsDue = true
    again = true
    return start()
  }

  function loadMore() {
    if (state.value === 'failed' && found.value.size === 0) return refresh()
    return state.value === 'idle' || state.value === 'failed' ? start() : Promise.resolve(false)
  }

  function clear() {
    answered.value = ++asked.value
    firstIsDue = false
    nextPage = 1
    found.value = new Map()
    state.value = 'first'
  }

  function update(key: RowKey, change: Partial<Row> | ((row: Row) => void)) {
    const row = found.value.get(key)
    if (!row) return
    if (typeof change === 'function') change(row)
    else Object.assign(row, change)
  }

  function remove(key: RowKey) {
    const left = new Map(found.value)
    if (!left.delete(key)) return
    found.value = left
    // The backend's rows moved up by one: the next page starts in one that was loaded, or a row would be missed.
    nextPage = Math.min(nextPage, Math.floor(left.size / toValue(size)) + 1)
    if (left.size === 0 && state.value === 'end') state.value = 'empty'
  }

  if (query) watch(() => JSON.stringify(query()), reload)
  const onTop = reloadsOnReturn ? usePage().onTop : ref(true)
  watch(
    () => when() && onTop.value,
    (isShown) => {
      if (!isShown) return
      if (found.value.size === 0) firstIsDue = true
      else if (reloadsOnReturn && !firstIsDue) {
        firstIsDue = true
        again = true
      }
      if (firstIsDue) void start()
    },
    { immediate: true },
  )

  return {
    get rows() {
      return rows.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      return state.value
    },
    get refusal() {
      return refusal.value
    },
    get outdated() {
      return answered.value !== asked.value
    },
    get question() {
      return answered.value
    },
    lookAt(index) {
      place = index
    },
    reload,
    refresh,
    renew,
    loadMore,
    clear,
    update,
    remove,
  }
}

/** `fresh` takes the place of the rows `from` … `to`. What is missing at their edge has only moved beyond it. */
function exchange<Row>(known: ReadonlyMap<RowKey, Row>, fresh: ReadonlyMap<RowKey, Row>, from: number, to: number, isEnd: boolean) {
  const before = [...known]
  const places = before.slice(from, to).flatMap(([key], index) => (fresh.has(key) ? [from + index] : []))
  const isOther = ([key]: [RowKey, Row]) => !fresh.has(key)
  const above = from === 0 ? [] : before.slice(0, places[0] ?? from).filter(isOther)
  const below = isEnd ? [] : before.slice((places.at(-1) ?? from - 1) + 1).filter(isOther)
  return new Map([...above, ...fresh, ...below])
}
