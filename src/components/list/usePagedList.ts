import { computed, nextTick, onScopeDispose, reactive, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useFollowing, type Stays } from '@/components/page/useFollowing'
import { toast } from '@/platform/dialogs'
import { whenUntouched } from '@/platform/fingers'
import { fetchLater } from '@/platform/later'
import { isUnanswered, type Ask, type Loaded } from '@/serve/operation'
import { measuredNow } from '@/utils/clock'
import { attempt, quietly, silently } from '@/utils/request'
import { createDebounce } from '@/utils/timing'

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
  load(page: number, size: number, ask: Ask, since: number): Loaded<Data>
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
  keeps?(row: Row): boolean
  /** Others can change these rows now, which are in view: they are followed. */
  live?(rows: readonly Row[]): boolean
  /** Why they are not even looked at again when their page, their tab or the app comes back, as all others are. */
  stays?: Stays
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
  /** The user has changed a row: asks again for those in view, and for the others once they are seen. */
  renew(): Promise<boolean>
}

/** So many pages in a row without one new row are the end, whatever the backend says. */
const barrenPages = 4

export function usePagedList<Data, Row extends object = RowOf<Data>>(options: PagedListOptions<Data, Row>): LoadedRows<Row> {
  const { load, keyOf, size = 10, query, when = () => true, keeps = () => false, live, stays } = options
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
  async function askPage(page: number, time: number, ask: Ask) {
    const count = toValue(size)
    const reply = await attempt(() => load(page, count, ask, time))
    if (reply?.resultCode !== 200) return { reply }
    const answer = (reply.data && rowsOf(reply.data, page * count)) ?? []
    return Array.isArray(answer) ? { rows: answer, more: answer.length >= count } : answer
  }

  async function askFirst(own: number) {
    const before = state.value === 'more' ? 'idle' : state.value
    state.value = 'first'
    const time = measuredNow()
    const page = await askPage(1, time, quietly)
    if (own !== newest) return false
    if (!('rows' in page)) {
      const isSame = answered.value === asked.value && found.value.size > 0
      if (!isSame) found.value = new Map()
      state.value = isSame ? before : 'failed'
      refusal.value = page.reply?.message ?? ''
      // Rows that stay hide it; a refusal has been shown.
      if (isSame && isUnanswered(page.reply)) toast('刷新失败，请检查网络后重试')
      return false
    }
    barren = 0
    shift = 0
    old.clear()
    answered.value = asked.value
    takePage(1, new Map(), page, time)
    return true
  }

  async function askMore(own: number) {
    state.value = 'more'
    const next = Math.floor(reached / toValue(size)) + 1
    const page = await askPage(next, since, quietly)
    if (own !== newest) return false
    if ('rows' in page) takePage(next, found.value, page, since)
    else {
      state.value = 'failed'
      refusal.value = page.reply?.message ?? ''
    }
    return 'rows' in page
  }

  /** A row that comes again moves to the end with its page; a page without any new row changes no order. */
  function takePage(page: number, known: ReadonlyMap<RowKey, Row>, { rows: fresh, more }: { rows: Row[]; more: boolean }, time: number) {
    const merged = new Map(known)
    const moves = !rows.value.some(keeps) && fresh.some((row) => !known.has(keyOf(row)))
    for (const row of fresh) {
      const key = keyOf(row)
      if (moves) merged.delete(key)
      merged.set(key, reactive(row) as Row)
    }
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

  // Following

  /** Indexes of the rows that the user looks at; all, until somebody tells which. */
  const view = shallowRef({ first: 0, last: Infinity })
  /** The backend has so many rows more above them than the list. */
  let shift = 0
  /** Rows that may have changed since they came. */
  let old = new Set<RowKey>()
  let isOver = false
  /** Counts what was changed here: an answer that was asked for before may not know it yet. */
  let changes = 0

  const inView = () => rows.value.slice(view.value.first, view.value.last + 1)
  const isOld = () => (view.value.first === 0 && shift !== 0) || inView().some((row) => old.has(keyOf(row)) && !keeps(row))

  /** Asks again for the rows in view, without a sign of it. */
  async function lookAgain(): Promise<boolean> {
    // What has moved far away takes another turn.
    for (let turn = 0; turn < 4 && (isOld() || (turn === 0 && found.value.size === 0)); turn++) {
      if (running) await running
      if (isOver || state.value === 'first' || !when()) return true
      const [own, known, time] = [newest, changes, measuredNow()]
      const count = toValue(size)
      if (view.value.first === 0) shift = 0
      const pageOf = (index: number) =>
        Math.min(Math.max(Math.floor((index + shift) / count) + 1, 1), Math.ceil(Math.max(reached, found.value.size) / count) || 1)
      // With their neighbours: what is missing at an edge may only have moved beyond it.
      const [first, last] = [pageOf(view.value.first - 1), pageOf(view.value.last + 1)]
      const fresh: Row[] = []
      let more = true
      for (let page = first; page <= last && more; page++) {
        const answer = await askPage(page, time, silently)
        if (!('rows' in answer)) return false
        fresh.push(...answer.rows)
        more = answer.more
      }
      // The first rows don't wait for this code.
      const { followRows } = await fetchLater(() => import('./followRows'))
      await whenUntouched()
      if (own !== newest || known !== changes) continue
      const now = followRows(
        { rows: found.value, state: state.value, reached, shift },
        { first, last, size: count, rows: fresh, more },
        { keyOf, keeps },
      )
      for (const row of fresh) old.delete(keyOf(row))
      found.value = now.rows
      state.value = now.state
      reached = now.reached
      shift = now.shift
      if (reached === last * count) since = time
      answered.value = asked.value
      refusal.value = ''
      // Whoever draws the rows tells which are in view now.
      await nextTick()
    }
    // A backend whose pages don't hold together is not asked for ever.
    for (const row of inView()) old.delete(keyOf(row))
    return true
  }

  let looking: Promise<boolean> | undefined
  const lookOnce = () => (looking ??= lookAgain().finally(() => (looking = undefined)))
  const follow = useFollowing(
    () => {
      if (!stays) old = new Set(keys.value)
      else if (state.value === 'failed') return loadMore()
      return lookOnce()
    },
    { when, live: live && (() => live(inView())) },
  )
  const lookSoon = createDebounce(() => isOld() && void lookOnce(), 300)
  onScopeDispose(() => {
    isOver = true
    drop()
    lookSoon.cancel()
  })

  function renew() {
    changes += 1
    old = new Set(keys.value)
    return follow()
  }

  function update(key: RowKey, change: Partial<Row> | ((row: Row) => void)) {
    const row = found.value.get(key)
    if (!row) return
    changes += 1
    const wasKept = keeps(row)
    if (typeof change === 'function') change(row)
    else Object.assign(row, change)
    // The backend's rows behind it move up.
    reached += Number(wasKept) - Number(keeps(row))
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
      if (isOld()) lookSoon()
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
