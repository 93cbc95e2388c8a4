import { computed, onScopeDispose, reactive, ref, shallowRef, toRaw, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useFollowing, type Refreshed, type NoRefreshReason } from '@/components/page/useFollowing'
import { toast } from '@/platform/dialogs'
import { whenUntouched } from '@/platform/userInput'
import { dataOf, isUnanswered, type LoadOptions, type Loaded } from '@/serve/operation'
import { measuredNow } from '@/utils/clock'
import { countUserChanges } from '@/utils/userChanges'
import { attempt, pageOptions, silentOptions } from '@/serve/request'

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
   * Asks for one page, counted from 1, and tells each operation how.
   * `since` is the server's time in ms at which the first of these pages was asked for, for backends that page through a frozen list.
   */
  load(page: number, size: number, loadOptions: LoadOptions, since: number): Loaded<Data>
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
  /** A row that the user has taken out here, and may put back: it keeps its place until the list is loaded anew. */
  keepRow?(row: Row): boolean
  /** The user's own business, newest first: new rows join at its top, and what the user has done elsewhere can take rows away. */
  ownBusiness?: boolean
  /** Reads one row in view that is no longer listed, such as an auction that has ended. Nothing for one that needs no reading. */
  readUnlisted?(row: Row, loadOptions: LoadOptions): Loaded<object> | undefined
  /** Somebody waits for this user in these rows, which are in view, or the user's money is at stake: they are polled. */
  pollWhile?(rows: readonly Row[]): boolean
  /** Why they are not even looked at again when their page, their tab or the app comes back, as all others are. */
  noRefresh?: NoRefreshReason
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
  /** The component tells which rows are on the screen. */
  lookAt?(first: number, last: number): void
  /** The question changed: starts over. True once the rows are here. */
  reload(): Promise<boolean>
  /** The same question again, from the top. Rows stay if it fails. */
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
export type ScrolledRows<Row> = Pick<
  PagedRows<Row>,
  'rows' | 'keys' | 'state' | 'refusal' | 'outdated' | 'question' | 'lookAt' | 'loadMore'
>

/** The same, where it can also be pulled down. Lists of other rows may take turns. */
export type PulledRows<Row> = ScrolledRows<Row> & Pick<PagedRows<Row>, 'refresh'>

interface LoadedRows<Row> extends PagedRows<Row> {
  /** The user has changed something: reads the rows anew, in the background. */
  renew(): Promise<boolean>
}

/** Auctions also say when they were read: that alone is no change. */
const contentOf = (row: unknown) => JSON.stringify(row, (key, value: unknown) => (key === 'readAt' ? undefined : value))
const isSame = (row: unknown, other: unknown) => row === other || contentOf(row) === contentOf(other)

/** So many pages in a row without one new row are the end, whatever the backend says. */
const barrenPages = 4

export function usePagedList<Data, Row extends object = RowOf<Data>>(options: PagedListOptions<Data, Row>): LoadedRows<Row> {
  const { load, keyOf, size = 10, query, when = () => true, keepRow = () => false, readUnlisted, pollWhile, noRefresh } = options
  const isOwn = options.ownBusiness === true
  const rowsOf = options.rows ?? ((data: Data) => data as unknown as Row[])
  const found = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const rows = computed(() => [...found.value.values()])
  const keys = computed<readonly RowKey[]>((before) => {
    const now = [...found.value.keys()]
    return before?.length === now.length && now.every((key, index) => key === before[index]) ? before : now
  })
  const state = ref<ListState>('first')
  const refusal = ref('')
  // Questions are numbered, so that everybody sees which one the rows answer.
  const asked = ref(0)
  const answered = ref(0)

  // Requests are numbered: an answer counts only while its request is the newest.
  let newest = 0
  let running: Promise<boolean> | undefined
  /** So many rows of the backend lie behind the next page. */
  let reached = 0
  let since = 0
  let barren = 0

  function run(work: (own: number) => Promise<boolean>): Promise<boolean> {
    const own = ++newest
    const answer = async () => {
      // What a page changes in one go is one question.
      await Promise.resolve()
      const arrived = own === newest && (await work(own))
      // Whoever waits for it waits for the newest.
      if (own !== newest) return running ?? false
      running = undefined
      return arrived
    }
    return (running = answer())
  }

  /** Nothing when the page did not come. */
  async function askPage(page: number, time: number, loadOptions: LoadOptions) {
    const count = toValue(size)
    const reply = await attempt(() => load(page, count, loadOptions, time))
    if (reply?.resultCode !== 200) return { reply }
    const answer = (reply.data && rowsOf(reply.data, page * count)) ?? []
    return { ...(Array.isArray(answer) ? { rows: answer, more: answer.length >= count } : answer), isBlank: reply.data === undefined }
  }

  async function askFirst(own: number) {
    const before = state.value === 'more' ? 'idle' : state.value
    state.value = 'first'
    const [time, deeds] = [measuredNow(), countUserChanges()]
    const page = await askPage(1, time, pageOptions)
    if (own !== newest) return false
    if (!('rows' in page)) {
      const rowsStay = answered.value === asked.value && found.value.size > 0
      if (!rowsStay) found.value = new Map()
      state.value = rowsStay ? before : 'failed'
      refusal.value = page.reply?.message ?? ''
      // Rows that stay hide it; a refusal has been shown.
      if (rowsStay && isUnanswered(page.reply)) toast('刷新失败，请检查网络后重试')
      return false
    }
    barren = 0
    knownDeeds = deeds
    answered.value = asked.value
    takePage(1, new Map(), page, time)
    return true
  }

  async function askMore(own: number) {
    state.value = 'more'
    const next = Math.floor(reached / toValue(size)) + 1
    const page = await askPage(next, since, pageOptions)
    if (own !== newest) return false
    if ('rows' in page) takePage(next, found.value, page, since)
    else {
      state.value = 'failed'
      refusal.value = page.reply?.message ?? ''
    }
    return 'rows' in page
  }

  /** What is the same stays the same object: nothing is drawn anew. */
  function sameOr(row: Row): Row {
    const old = found.value.get(keyOf(row))
    return old && JSON.stringify(toRaw(old)) === JSON.stringify(row) ? old : (reactive(row) as Row)
  }

  /** A row that comes again keeps its place. */
  function takePage(page: number, known: ReadonlyMap<RowKey, Row>, { rows: fresh, more }: { rows: Row[]; more: boolean }, time: number) {
    const merged = new Map(known)
    for (const row of fresh) merged.set(keyOf(row), sameOr(row))
    barren = merged.size > known.size ? 0 : barren + 1
    found.value = merged
    reached = page * toValue(size)
    since = time
    state.value = more && barren < barrenPages ? 'idle' : merged.size > 0 ? 'end' : 'empty'
  }

  function begin() {
    state.value = 'first'
    return when() ? run(askFirst) : Promise.resolve(false)
  }

  function reload() {
    asked.value++
    drop()
    return begin()
  }

  function refresh() {
    return running && state.value === 'first' ? running : when() ? run(askFirst) : Promise.resolve(false)
  }

  function loadMore() {
    if (state.value === 'failed' && found.value.size === 0) return refresh()
    return (state.value === 'idle' || state.value === 'failed') && when() ? run(askMore) : Promise.resolve(false)
  }

  function drop() {
    newest += 1
    running = undefined
  }

  function clear() {
    drop()
    answered.value = ++asked.value
    found.value = new Map()
    state.value = 'first'
  }

  // In the background

  /** Indexes of the rows that the user looks at; all, until somebody tells which. */
  const view = shallowRef({ first: 0, last: Infinity })
  let isOver = false
  /** Counts what was changed here: an answer that was asked for before may not know it yet. */
  let changes = 0
  /** The user's deeds that the rows know of; nothing when the page says that there are others. */
  let knownDeeds: number | undefined = countUserChanges()

  const inView = () => rows.value.slice(view.value.first, view.value.last + 1)

  /** Rows keep their places. Only after a deed of the user they are read anew, from the top to those in view. */
  async function refreshInView(): Promise<Refreshed> {
    if (running) await running
    if (isOver || state.value === 'first' || !when()) return true
    const [own, known, deeds, count, before] = [newest, changes, countUserChanges(), toValue(size), found.value]
    if (before.size > 0 && state.value === 'failed') state.value = 'idle'
    if (before.size > 0 && noRefresh) return true
    const isStale = knownDeeds === undefined || (isOwn && knownDeeds !== deeds)
    const isAnew = before.size === 0 || (isStale && !rows.value.some(keepRow))
    const pageOf = (index: number) => Math.floor(Math.max(0, Math.min(index, before.size - 1)) / count) + 1
    const [first, time] = isAnew ? [1, measuredNow()] : [pageOf(view.value.first), since]
    const fresh: Row[] = []
    let more = true
    let page = first
    for (; more && page <= pageOf(view.value.last); page++) {
      const answer = await askPage(page, time, silentOptions)
      // An empty success says nothing about so many rows.
      if (!('rows' in answer) || (answer.isBlank && before.size > 1)) return false
      fresh.push(...answer.rows)
      more = answer.more
    }
    const elsewhere = isAnew ? [] : await findMissing(fresh)
    await whenUntouched()
    if (own !== newest || known !== changes) return refreshInView()
    if (isAnew) {
      takePage(page - 1, new Map(), { rows: fresh, more }, time)
      answered.value = asked.value
      knownDeeds = deeds
    } else updateRows(fresh, elsewhere, (first - 1) * count)
    refusal.value = ''
    return (before.size === found.value.size && [...before].every(([key, row]) => isSame(row, found.value.get(key)))) || 'changed'
  }

  /** Rows in view that the backend doesn't list there any more, as they stand now. */
  async function findMissing(fresh: readonly Row[]): Promise<Row[]> {
    const listed = new Set(fresh.map(keyOf))
    const missing = inView().filter((row) => !listed.has(keyOf(row)) && !keepRow(row))
    const replies = await Promise.all(missing.map((row) => attempt(async () => readUnlisted?.(row, silentOptions))))
    return missing.flatMap((row, index) => {
      const now = dataOf(replies[index])
      return now ? ({ ...toRaw(row), ...now } as Row) : []
    })
  }

  /** `above`: so many rows of the backend lie before the fresh ones. */
  function updateRows(fresh: readonly Row[], elsewhere: readonly Row[], above: number) {
    const places = new Map(keys.value.map((key, index) => [key, index]))
    const isKnown = (row: Row) => places.has(keyOf(row))
    // What stands behind all known rows comes with the next page.
    const lastKnown = Math.max(0, fresh.map(isKnown).lastIndexOf(true))
    const end = state.value === 'end' ? fresh.length : lastKnown
    const joining = isOwn && above === 0 ? fresh.slice(0, end).filter((row) => !isKnown(row)) : []
    const now = new Map(joining.map((row) => [keyOf(row), reactive(row) as Row]))
    for (const [key, row] of found.value) now.set(key, row)
    for (const row of [...fresh, ...elsewhere].filter(isKnown)) now.set(keyOf(row), sameOr(row))
    found.value = now
    // Rows have left the backend's list, above the fresh ones or among them: the next page begins earlier, or some would be missed.
    const listed = new Set(fresh.map(keyOf))
    const gone = [...places.keys()].slice(above, above + fresh.length).filter((key) => !listed.has(key)).length
    const added = fresh.slice(0, lastKnown).filter((row) => !isKnown(row)).length
    const moved = Math.min(...fresh.map((row, index) => (places.get(keyOf(row)) ?? Infinity) - above - index))
    // Without any known row nobody can say how many have left.
    const left = Math.max(gone - added, moved < Infinity ? moved : 2 * gone)
    reached = left > 0 ? Math.min(reached, Math.max(reached, places.size) - left) : reached + joining.length
  }

  const follow = useFollowing(refreshInView, { when, pollWhile: pollWhile && (() => pollWhile(inView())), refreshOnNotice: isOwn })
  onScopeDispose(() => {
    isOver = true
    drop()
  })

  function renew() {
    changes += 1
    knownDeeds = undefined
    return follow()
  }

  function update(key: RowKey, change: Partial<Row> | ((row: Row) => void)) {
    const row = found.value.get(key)
    if (!row) return
    changes += 1
    const wasKept = keepRow(row)
    if (typeof change === 'function') change(row)
    else Object.assign(row, change)
    // The backend's rows behind it move up.
    reached += Number(wasKept) - Number(keepRow(row))
  }

  function remove(key: RowKey) {
    const left = new Map(found.value)
    if (!left.delete(key)) return
    changes += 1
    found.value = left
    // The next page starts in one that was loaded, or a row would be missed.
    reached -= 1
    if (left.size === 0 && state.value === 'end') state.value = 'empty'
  }

  if (query) watch(() => JSON.stringify(query()), reload)
  watch(when, (isShown) => isShown && state.value === 'first' && !running && void begin(), { immediate: true })
  // Whoever comes back to a tab finds what belongs there now.
  if (isOwn) watch(when, (isShown) => !isShown && (knownDeeds = undefined))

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
    lookAt(first, last) {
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
