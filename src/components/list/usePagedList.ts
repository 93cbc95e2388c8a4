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
  /** Where the rows lie in the data, if those are more than the rows. Nothing there is an empty page. */
  rows?(data: Data): RowPage<Row> | null | undefined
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
  /** The rows answer an earlier question than the one that was asked last. */
  readonly outdated: boolean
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
export type ScrolledRows<Row> = Pick<PagedRows<Row>, 'rows' | 'keys' | 'state' | 'outdated' | 'loadMore'>

interface LoadedRows<Row> extends PagedRows<Row> {
  /** The user has changed a row: asks again for what the list held, after a request that runs and may not know it yet. */
  renew(): Promise<boolean>
}

/** So many pages in a row without one new row are the end, whatever the backend says. */
const barrenPages = 4
/** A list that comes back asks for what it held, so that the user finds the place; but never for more pages than these. */
const mostAgain = 5

export function usePagedList<Data, Row extends object = RowOf<Data>>(options: PagedListOptions<Data, Row>): LoadedRows<Row> {
  const { load, keyOf, size = 10, query, when = () => true, reloadsOnReturn = false } = options
  const rowsOf = options.rows ?? ((data: Data) => data as unknown as Row[])
  const found = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const rows = computed(() => [...found.value.values()])
  const keys = computed(() => [...found.value.keys()])
  const state = ref<ListState>('first')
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
        const [page, last] = firstIsDue ? [1, again ? Math.min(nextPage - 1, mostAgain) : 1] : [nextPage, nextPage]
        firstIsDue = false
        again = false
        arrived = await ask(page, last)
      } while (firstIsDue && when())
    } finally {
      running = undefined
    }
    return arrived
  }

  async function ask(page: number, last: number) {
    const question = (runningFor = asked.value)
    const before = state.value
    state.value = page === 1 ? 'first' : 'more'
    const time = page === 1 ? measuredNow() : since
    const count = toValue(size)
    let merged: ReadonlyMap<RowKey, Row> | undefined = page === 1 ? new Map() : undefined
    for (let at = page; ; at++) {
      const reply = await askQuietly(() => load(at, count, time))
      if (question !== asked.value) return false
      if (reply?.resultCode !== 200) {
        const keeps = page === 1 && answered.value === question && found.value.size > 0
        if (answered.value !== question) found.value = new Map()
        state.value = keeps ? before : 'failed'
        // Rows that stay hide it; a refusal has been shown.
        if (keeps && isUnanswered(reply)) toast('刷新失败，请检查网络后重试')
        return false
      }
      const answer = (reply.data && rowsOf(reply.data)) ?? []
      const { rows: fresh, more } = Array.isArray(answer) ? { rows: answer, more: answer.length >= count } : answer
      const known: ReadonlyMap<RowKey, Row> = merged ?? found.value
      merged = merge(known, fresh)
      barren = merged.size > known.size ? 0 : barren + 1
      if (more && at < last) continue
      found.value = merged
      answered.value = question
      nextPage = at + 1
      since = time
      state.value = more && barren < barrenPages ? 'idle' : merged.size > 0 ? 'end' : 'empty'
      return true
    }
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
    get outdated() {
      return answered.value !== asked.value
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
