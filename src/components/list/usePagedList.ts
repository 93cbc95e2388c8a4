import { computed, onScopeDispose, reactive, ref, shallowRef, toRaw, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useAutoRefresh, type RefreshResult, type NoRefreshReason } from '@/components/page/useAutoRefresh'
import { toast } from '@/platform/dialogs'
import { whenUntouched } from '@/platform/userInput'
import { dataOf, isUnanswered, type LoadOptions, type Loaded } from '@/serve/operation'
import { measuredNow } from '@/utils/clock'
import { countUserChanges } from '@/utils/userChanges'
import { attempt, pageOptions, silentOptions } from '@/serve/request'

export type RowKey = string | number

/**
 * - `first`: the first page is loading or not requested yet; rows of the previous query may still be shown
 * - `idle`: there are more pages, `more`: the next one is loading
 * - `failed`: the last page failed, `loadMore` retries it
 * - `end`: all rows are loaded, `empty`: there are none
 */
export type ListState = 'first' | 'idle' | 'more' | 'failed' | 'end' | 'empty'

/** A page with fewer rows than requested is the last one, unless `more` is given. */
export type RowPage<Row> = Row[] | { rows: Row[]; more: boolean }

/** Row type of responses whose data is just an array of rows. */
type RowOf<Data> = Data extends readonly (infer Row extends object)[] ? Row : never

export interface PagedListOptions<Data, Row> {
  /**
   * Requests one page, counted from 1. Pass `loadOptions` to each operation. `since`: server time in ms when the first page was requested,
   * for backends that page through a frozen list.
   */
  load(page: number, size: number, loadOptions: LoadOptions, since: number): Loaded<Data>
  /**
   * Returns the rows of the data, if it holds more than rows. Null or undefined is an empty page. `requestedCount`: number of rows
   * requested with this page and all pages before.
   */
  rows?(data: Data, requestedCount: number): RowPage<Row> | null | undefined
  keyOf(row: Row): RowKey
  size?: MaybeRefOrGetter<number>
  /** Tab, sort order, search text and the like. A change reloads the list. */
  query?: () => unknown
  /** No requests are sent while this returns false: for lists in tabs. */
  when?: () => boolean
  /** True for a row that the user has removed here and may put back: it keeps its place until the list is reloaded. */
  keepRow?(row: Row): boolean
  /** The user's own records, newest first. New rows are added at the top, and changes that the user makes elsewhere may remove rows. */
  ownRecords?: boolean
  /** Loads a row in view that has left the backend's list, such as an ended auction. Returns undefined for rows that need no update. */
  readUnlisted?(row: Row, loadOptions: LoadOptions): Loaded<object> | undefined
  /** The list is polled while this is true for the rows in view: somebody waits for the user's answer, or the user's money is at stake. */
  pollWhile?(rows: readonly Row[]): boolean
  /** Set for lists that don't refresh when their page, their tab or the app becomes visible again. */
  noRefresh?: NoRefreshReason
}

export interface PagedRows<Row> {
  /** Rows are reactive: changes to a row are rendered. */
  readonly rows: readonly Row[]
  readonly keys: readonly RowKey[]
  readonly state: ListState
  /** The backend's reason why the last page failed. */
  readonly refusal?: string
  /** The rows belong to the previous query, while the new ones are loading. */
  readonly outdated: boolean
  /** Number of the query that the rows belong to. Undefined for lists whose query never changes. */
  readonly queryId?: number
  /** Called by the list's component with the indexes of the rows on the screen. */
  setVisibleRange?(first: number, last: number): void
  /** Starts over with a new query. Resolves to true once the rows are loaded. */
  reload(): Promise<boolean>
  /** Repeats the query from the first page. The rows stay if this fails. */
  refresh(): Promise<boolean>
  /** Loads the next page, or retries the failed one. */
  loadMore(): Promise<boolean>
  /** Removes all rows without a new request. */
  clear(): void
  update(key: RowKey, change: Partial<Row> | ((row: Row) => void)): void
  /** Removes a row that has also left the backend's list. */
  remove(key: RowKey): void
}

/** The part of a list that is needed to show it and to load more while scrolling. */
export type ScrolledRows<Row> = Pick<
  PagedRows<Row>,
  'rows' | 'keys' | 'state' | 'refusal' | 'outdated' | 'queryId' | 'setVisibleRange' | 'loadMore'
>

/** `ScrolledRows` with pull-to-refresh. One `PagedList` can show several such lists in turn. */
export type RefreshableRows<Row> = ScrolledRows<Row> & Pick<PagedRows<Row>, 'refresh'>

interface LoadedRows<Row> extends PagedRows<Row> {
  /** Refreshes the rows in the background after a change by the user. */
  renew(): Promise<boolean>
}

/** Text for comparing rows. Ignores the time when an auction was read. */
const contentOf = (row: unknown) => JSON.stringify(row, (key, value: unknown) => (key === 'readAt' ? undefined : value))
const isSame = (row: unknown, other: unknown) => row === other || contentOf(row) === contentOf(other)

/** After this many pages in a row without a new row, the list ends, whatever the backend says. */
const maxRepeatedPages = 4

export function usePagedList<Data, Row extends object = RowOf<Data>>(options: PagedListOptions<Data, Row>): LoadedRows<Row> {
  const { load, keyOf, size = 10, query, when = () => true, keepRow = () => false, readUnlisted, pollWhile, noRefresh } = options
  const isOwn = options.ownRecords === true
  const rowsOf = options.rows ?? ((data: Data) => data as unknown as Row[])
  const found = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const rows = computed(() => [...found.value.values()])
  const keys = computed<readonly RowKey[]>((before) => {
    const now = [...found.value.keys()]
    return before?.length === now.length && now.every((key, index) => key === before[index]) ? before : now
  })
  const state = ref<ListState>('first')
  const refusal = ref('')
  // Queries are numbered, to tell which one the rows belong to.
  const queryId = ref(0)
  const shownQueryId = ref(0)

  // Requests are numbered: a response counts only while its request is the newest.
  let newestRequest = 0
  let running: Promise<boolean> | undefined
  /** Number of rows in the backend's list before the next page. */
  let passedRows = 0
  let since = 0
  let repeatedPages = 0

  function run(work: (requestId: number) => Promise<boolean>): Promise<boolean> {
    const requestId = ++newestRequest
    const answer = async () => {
      // Several changes in the same tick cause only one request.
      await Promise.resolve()
      const arrived = requestId === newestRequest && (await work(requestId))
      // A newer request has replaced this one: wait for its result.
      if (requestId !== newestRequest) return running ?? false
      running = undefined
      return arrived
    }
    return (running = answer())
  }

  /** The result has no `rows` when the request failed. */
  async function requestPage(page: number, time: number, loadOptions: LoadOptions) {
    const count = toValue(size)
    const reply = await attempt(() => load(page, count, loadOptions, time))
    if (reply?.resultCode !== 200) return { reply }
    const answer = (reply.data && rowsOf(reply.data, page * count)) ?? []
    return { ...(Array.isArray(answer) ? { rows: answer, more: answer.length >= count } : answer), isBlank: reply.data === undefined }
  }

  async function loadFirst(requestId: number) {
    const before = state.value === 'more' ? 'idle' : state.value
    state.value = 'first'
    const [time, userChanges] = [measuredNow(), countUserChanges()]
    const page = await requestPage(1, time, pageOptions)
    if (requestId !== newestRequest) return false
    if (!('rows' in page)) {
      const rowsStay = shownQueryId.value === queryId.value && found.value.size > 0
      if (!rowsStay) found.value = new Map()
      state.value = rowsStay ? before : 'failed'
      refusal.value = page.reply?.message ?? ''
      // The old rows hide the failure, so show a toast. The request client has already shown refusals.
      if (rowsStay && isUnanswered(page.reply)) toast('刷新失败，请检查网络后重试')
      return false
    }
    repeatedPages = 0
    knownUserChanges = userChanges
    shownQueryId.value = queryId.value
    takePage(1, new Map(), page, time)
    return true
  }

  async function loadNext(requestId: number) {
    state.value = 'more'
    const next = Math.floor(passedRows / toValue(size)) + 1
    const page = await requestPage(next, since, pageOptions)
    if (requestId !== newestRequest) return false
    if ('rows' in page) takePage(next, found.value, page, since)
    else {
      state.value = 'failed'
      refusal.value = page.reply?.message ?? ''
    }
    return 'rows' in page
  }

  /** Returns the old object for an unchanged row, so that it doesn't render again. */
  function reuseRow(row: Row): Row {
    const old = found.value.get(keyOf(row))
    return old && JSON.stringify(toRaw(old)) === JSON.stringify(row) ? old : (reactive(row) as Row)
  }

  /** Adds a page to the known rows. A row that is already listed keeps its place. */
  function takePage(page: number, known: ReadonlyMap<RowKey, Row>, { rows: fresh, more }: { rows: Row[]; more: boolean }, time: number) {
    const merged = new Map(known)
    for (const row of fresh) merged.set(keyOf(row), reuseRow(row))
    repeatedPages = merged.size > known.size ? 0 : repeatedPages + 1
    found.value = merged
    passedRows = page * toValue(size)
    since = time
    state.value = more && repeatedPages < maxRepeatedPages ? 'idle' : merged.size > 0 ? 'end' : 'empty'
  }

  function begin() {
    state.value = 'first'
    return when() ? run(loadFirst) : Promise.resolve(false)
  }

  function reload() {
    queryId.value++
    cancelRequests()
    return begin()
  }

  function refresh() {
    return running && state.value === 'first' ? running : when() ? run(loadFirst) : Promise.resolve(false)
  }

  function loadMore() {
    if (state.value === 'more' && running) return running
    if (state.value === 'failed' && found.value.size === 0) return refresh()
    return (state.value === 'idle' || state.value === 'failed') && when() ? run(loadNext) : Promise.resolve(false)
  }

  function cancelRequests() {
    newestRequest += 1
    running = undefined
  }

  function clear() {
    cancelRequests()
    shownQueryId.value = ++queryId.value
    found.value = new Map()
    state.value = 'first'
  }

  // Background refresh

  /** Indexes of the rows on the screen; all rows until `setVisibleRange` is called. */
  const view = shallowRef({ first: 0, last: Infinity })
  let isDisposed = false
  /** Counts local changes: the response to an earlier request may not include them. */
  let localChanges = 0
  /** Number of user changes that the rows include; undefined when all rows must be loaded again. */
  let knownUserChanges: number | undefined = countUserChanges()

  const inView = () => rows.value.slice(view.value.first, view.value.last + 1)

  /** Updates the rows in view without moving them. After a change by the user, loads all rows again, from the top to those in view. */
  async function refreshInView(): Promise<RefreshResult> {
    if (running) await running
    if (isDisposed || state.value === 'first' || !when()) return true
    const [requestId, known, userChanges, count, before] = [newestRequest, localChanges, countUserChanges(), toValue(size), found.value]
    if (before.size > 0 && state.value === 'failed') state.value = 'idle'
    if (before.size > 0 && noRefresh) return true
    const isStale = knownUserChanges === undefined || (isOwn && knownUserChanges !== userChanges)
    const reloadsAll = before.size === 0 || (isStale && !rows.value.some(keepRow))
    const pageOf = (index: number) => Math.floor(Math.max(0, Math.min(index, before.size - 1)) / count) + 1
    const [first, time] = reloadsAll ? [1, measuredNow()] : [pageOf(view.value.first), since]
    const fresh: Row[] = []
    let more = true
    let page = first
    for (; more && page <= pageOf(view.value.last); page++) {
      const answer = await requestPage(page, time, silentOptions)
      // Don't remove many rows because of a response without data.
      if (!('rows' in answer) || (answer.isBlank && before.size > 1)) return false
      fresh.push(...answer.rows)
      more = answer.more
    }
    const elsewhere = reloadsAll ? [] : await findMissing(fresh)
    await whenUntouched()
    if (requestId !== newestRequest || known !== localChanges) return refreshInView()
    if (reloadsAll) {
      takePage(page - 1, new Map(), { rows: fresh, more }, time)
      shownQueryId.value = queryId.value
      knownUserChanges = userChanges
    } else updateRows(fresh, elsewhere, (first - 1) * count)
    refusal.value = ''
    return (before.size === found.value.size && [...before].every(([key, row]) => isSame(row, found.value.get(key)))) || 'changed'
  }

  /** Loads the rows in view that are missing in `fresh`. */
  async function findMissing(fresh: readonly Row[]): Promise<Row[]> {
    const listed = new Set(fresh.map(keyOf))
    const missing = inView().filter((row) => !listed.has(keyOf(row)) && !keepRow(row))
    const replies = await Promise.all(missing.map((row) => attempt(async () => readUnlisted?.(row, silentOptions))))
    return missing.flatMap((row, index) => {
      const now = dataOf(replies[index])
      return now ? ({ ...toRaw(row), ...now } as Row) : []
    })
  }

  /** `above`: number of rows in the backend's list before the fresh ones. */
  function updateRows(fresh: readonly Row[], elsewhere: readonly Row[], above: number) {
    const places = new Map(keys.value.map((key, index) => [key, index]))
    const isKnown = (row: Row) => places.has(keyOf(row))
    // New rows after all known ones belong to the next page.
    const lastKnown = Math.max(0, fresh.map(isKnown).lastIndexOf(true))
    const end = state.value === 'end' ? fresh.length : lastKnown
    const joining = isOwn && above === 0 ? fresh.slice(0, end).filter((row) => !isKnown(row)) : []
    const now = new Map(joining.map((row) => [keyOf(row), reactive(row) as Row]))
    for (const [key, row] of found.value) now.set(key, row)
    for (const row of [...fresh, ...elsewhere].filter(isKnown)) now.set(keyOf(row), reuseRow(row))
    found.value = now
    // When rows have left the backend's list, the others have moved up: start the next page earlier, or some would be skipped.
    const listed = new Set(fresh.map(keyOf))
    const gone = [...places.keys()].slice(above, above + fresh.length).filter((key) => !listed.has(key)).length
    const added = fresh.slice(0, lastKnown).filter((row) => !isKnown(row)).length
    const moved = Math.min(...fresh.map((row, index) => (places.get(keyOf(row)) ?? Infinity) - above - index))
    // Without a known row among the fresh ones, the number of removed rows is only a guess.
    const left = Math.max(gone - added, moved < Infinity ? moved : 2 * gone)
    passedRows = left > 0 ? Math.min(passedRows, Math.max(passedRows, places.size) - left) : passedRows + joining.length
  }

  const refreshNow = useAutoRefresh(refreshInView, { when, pollWhile: pollWhile && (() => pollWhile(inView())), refreshOnNotice: isOwn })
  onScopeDispose(() => {
    isDisposed = true
    cancelRequests()
  })

  function renew() {
    localChanges += 1
    knownUserChanges = undefined
    return refreshNow()
  }

  function update(key: RowKey, change: Partial<Row> | ((row: Row) => void)) {
    const row = found.value.get(key)
    if (!row) return
    localChanges += 1
    const wasKept = keepRow(row)
    if (typeof change === 'function') change(row)
    else Object.assign(row, change)
    // The row has left the backend's list or returned to it, which moves all rows after it.
    passedRows += Number(wasKept) - Number(keepRow(row))
  }

  function remove(key: RowKey) {
    const left = new Map(found.value)
    if (!left.delete(key)) return
    localChanges += 1
    found.value = left
    // The backend's rows after it have moved up: without this, the next page would skip one.
    passedRows -= 1
    if (left.size === 0 && state.value === 'end') state.value = 'empty'
  }

  if (query) watch(() => JSON.stringify(query()), reload)
  watch(when, (isShown) => isShown && state.value === 'first' && !running && void begin(), { immediate: true })
  // When the tab is shown again, load all rows again: some may no longer belong in this tab.
  if (isOwn) watch(when, (isShown) => !isShown && (knownUserChanges = undefined))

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
      return shownQueryId.value !== queryId.value
    },
    get queryId() {
      return shownQueryId.value
    },
    setVisibleRange(first, last) {
      if (first !== view.value.first || last !== view.value.last) view.value = { first, last }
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
