/*
 * Drives `usePagedList` with answers that the test controls, and compares the pages asked for, the
 * rows and the state. `setUp` collects the requests, which stay open until `answer` resolves them,
 * so responses can come late or out of order. `show` instead serves pages from an array that plays
 * the backend, and its `comeBack` changes that array while the page is hidden. `settle` lets the
 * list react to one step before the next.
 */
import { effectScope, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import type { Loaded } from '@/serve/operation'
import { noteUserChange } from '@/utils/userChanges'
import { usePagedList, type PagedListOptions } from './usePagedList'

/**
 * `vi.mock` runs before the imports, so the object it hands out must be hoisted too. `ref` is not
 * imported at that point; `beforeEach` puts a real one in.
 */
const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

interface Item {
  id: number
  from?: string
}

type Answer = Awaited<Loaded<Item[]>>

const items = (...ids: number[]): Item[] => ids.map((id) => ({ id }))
const success = (data: Item[]): Answer => ({ resultCode: 200, message: '', data })
const refusal: Answer = { resultCode: 500, message: '系统繁忙', data: [] }

beforeEach(() => {
  // Lists of earlier tests are never disposed. With a new ref, their watchers don't notice when
  // this test hides the page.
  page.onTop = ref(true)
  vi.mocked(toast).mockClear()
})

/** A list whose requests are answered by the test. */
function setUp(options: Partial<PagedListOptions<Item[], Item>> = {}) {
  const requests: { page: number; answer(reply: Answer): Promise<void> }[] = []
  const settle = async () => {
    // Watchers and awaited promises follow one another over several ticks, and ten leave room for
    // them.
    for (let i = 0; i < 10; i++) await nextTick()
  }
  const load = (asked: number) =>
    new Promise<Answer>((resolve) => {
      requests.push({ page: asked, answer: (reply) => (resolve(reply), settle()) })
    })
  const list = effectScope().run(() => usePagedList({ load, keyOf: (row) => row.id, size: 2, ...options }))
  if (!list) throw new Error('no list')
  /** Answers the newest request with rows, or with a failure. */
  const answer = (rows: Item[] | undefined) => requests.at(-1)?.answer(rows && success(rows))
  return { list, requests, answer, settle, ids: () => list.rows.map((row) => row.id) }
}

test('a new query is sent at once, and the response to the previous one is ignored', async () => {
  const sort = ref('price')
  const { list, requests, answer, settle, ids } = setUp({ query: () => sort.value })
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  sort.value = 'end'
  await settle()
  // Page 2 is still open when the sort changes, and page 1 of the new query does not wait for it.
  expect([list.outdated, requests.map((request) => request.page)]).toEqual([true, [1, 2, 1]])
  await answer(items(9))
  await requests[1]?.answer(success(items(3, 4)))
  expect([ids(), list.state, list.outdated]).toEqual([[9], 'end', false])
})

test('a refresh during a load sends no request and ends with the load', async () => {
  const { list, requests, answer, settle } = setUp()
  await settle()
  const ended = vi.fn<() => void>()
  void list.refresh().then(ended)
  await settle()
  expect(ended).not.toHaveBeenCalled()
  await answer(items(1, 2))
  expect(ended).toHaveBeenCalled()
  expect(requests).toHaveLength(1)
})

test('a failed page is requested again; a failed refresh keeps the rows, a failed reload does not', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  await answer(undefined)
  expect(list.state).toBe('failed')
  void list.loadMore()
  await settle()
  await answer(items(1, 2))
  for (const rows of [undefined, items(3, 4)]) {
    void list.loadMore()
    await settle()
    await answer(rows)
  }
  // Each page was asked for twice because its first try failed: a failure doesn't advance the
  // list.
  expect(requests.map((request) => request.page)).toEqual([1, 1, 2, 2])

  void list.refresh()
  await settle()
  await answer(undefined)
  expect([ids(), list.state]).toEqual([[1, 2, 3, 4], 'idle'])
  void list.loadMore()
  await settle()
  // The failed refresh has not set the list back: two pages are loaded, so the third is next.
  expect(requests.at(-1)?.page).toBe(3)
  await answer(items(5, 6))

  void list.reload()
  await settle()
  await answer(undefined)
  expect([ids(), list.state]).toEqual([[], 'failed'])
})

test('a row that is repeated on a later page keeps its place', async () => {
  const { list, answer, settle, ids } = setUp()
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  await answer(items(1, 3))
  expect(ids()).toEqual([1, 2, 3])
})

test('after a removal no row is skipped', async () => {
  const stored = items(1, 2, 3, 4, 5)
  const { list, settle, ids } = setUp({ load: async (number, size) => success(stored.slice((number - 1) * size, number * size)) })
  await settle()
  await list.loadMore()
  // The backend now has 1, 3, 4, 5. Page 3 would be empty and 5 never seen, so page 2 must be
  // asked for again; it brings 4, which is known, and 5.
  stored.splice(1, 1)
  list.remove(2)
  while (list.state === 'idle') await list.loadMore()
  expect([ids(), list.state]).toEqual([[1, 3, 4, 5], 'end'])
})

test('a list in a tab loads when it is shown, and again when its query has changed meanwhile', async () => {
  const shown = ref(false)
  const text = ref('')
  const { list, requests, answer, settle } = setUp({ when: () => shown.value, query: () => text.value })
  text.value = 'a'
  await settle()
  expect(requests).toHaveLength(0)
  shown.value = true
  await settle()
  await answer(items(1))
  expect([requests.length, list.state]).toEqual([1, 'end'])

  shown.value = false
  await settle()
  text.value = 'b'
  await settle()
  expect(requests).toHaveLength(1)
  shown.value = true
  await settle()
  expect(requests).toHaveLength(2)
})

test('a refresh without a response shows a toast, but not for an empty list or a refusal', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  await answer(undefined)
  void list.refresh()
  await settle()
  await answer(items(1, 2))
  void list.refresh()
  await settle()
  // A refusal is a response, so it must not cause the toast for a missing one.
  await requests.at(-1)?.answer(refusal)
  expect(toast).not.toHaveBeenCalled()
  void list.refresh()
  await settle()
  await answer(undefined)
  expect(toast).toHaveBeenCalledOnce()
  expect(ids()).toEqual([1, 2])
})

/** A list with pages of five, with the rows `first` to `last` on the screen. `comeBack` hides the page while something happens. */
async function show(stored: Item[], [first, last]: [number, number], options: Partial<PagedListOptions<Item[], Item>> = {}) {
  // Hands out copies, so that a change made to a row of the list doesn't reach the stored one, nor
  // the other way round.
  const load = vi.fn(async (number: number, size: number) =>
    success(stored.slice((number - 1) * size, number * size).map((row) => ({ ...row }))),
  )
  const { list, settle, ids } = setUp({ load, size: 5, ...options })
  await settle()
  for (let more = 1; more < 3; more++) await list.loadMore()
  list.setVisibleRange?.(first, last)
  // Drops the three requests of the setup, so that tests see just the later ones.
  load.mockClear()
  async function comeBack(happens: () => unknown) {
    page.onTop.value = false
    // Without this pause, a batched watcher would find the same value as before and not run.
    await settle()
    happens()
    page.onTop.value = true
    await settle()
  }
  return { list, load, settle, ids, comeBack }
}
const many = () => items(...Array.from({ length: 40 }, (_, index) => index + 1))
const upTo = (last: number) =>
  many()
    .slice(0, last)
    .map(({ id }) => id)

test('rows in view are updated in place, even if the backend has moved them, and no later row is skipped', async () => {
  const stored = many()
  const find = vi.fn(({ id }: Item) => Promise.resolve({ resultCode: 200, message: '', data: { id, from: 'elsewhere' } }))
  const { list, load, ids, comeBack } = await show(stored, [5, 8], { readUnlisted: find })
  const ninth = list.rows[8]
  // Rows 1 and 6 leave the backend, so its page 2 now goes from 8 to 12 and lacks 6 and 7, which
  // are in view.
  await comeBack(() => {
    stored[7] = { id: 8, from: 'others' }
    stored.splice(0, 1)
    stored.splice(4, 1)
  })
  expect(load.mock.calls.map(([number]) => number)).toEqual([2])
  // Row 8 is updated from the page; 6 isn't on it and comes from `readUnlisted`.
  expect([ids(), list.rows[7]?.from, list.rows[5]?.from]).toEqual([upTo(15), 'others', 'elsewhere'])
  expect(list.rows[8]).toBe(ninth)
  await list.loadMore()
  await list.loadMore()
  // Page 3 now has 13 to 17 and page 4 has 18 to 22. Going straight to page 4 would skip 16 and
  // 17.
  expect(ids()).toEqual(upTo(22))
})

test("the user's own list adds new rows at the top, and removes rows only after a change by the user", async () => {
  const stored = many()
  const { ids, comeBack } = await show(stored, [0, 3], { ownRecords: true })
  await comeBack(() => stored.splice(0, 1, { id: 99 }))
  // The backend has 99 in place of 1, but 1 stays in the list as the user has changed nothing.
  expect(ids()).toEqual([99, ...upTo(15)])
  await comeBack(noteUserChange)
  // The change by the user leaves just the first page, in which 1 is missing.
  expect(ids()).toEqual([99, 2, 3, 4, 5])
})

test('the response to a request sent before a change by the user does not undo the change', async () => {
  const stored = many()
  const { list, load, comeBack } = await show(stored, [0, 3])
  load.mockImplementationOnce(async () => {
    // The user changes row 2 while the request runs, and the response below still has it without
    // `from`.
    list.update(2, { from: 'me' })
    stored[1] = { id: 2, from: 'me' }
    return success(items(1, 2, 3, 4, 5))
  })
  await comeBack(() => 0)
  expect(list.rows[1]?.from).toBe('me')
})

test('a failed background refresh changes nothing and shows nothing; a list with noRefresh sends no request', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  const still = setUp({ noRefresh: 'random' })
  await settle()
  await answer(items(1, 2))
  await still.answer(items(1, 2))
  page.onTop.value = false
  await settle()
  page.onTop.value = true
  await settle()
  expect([requests.length, still.requests.length]).toEqual([2, 1])
  await answer(undefined)
  expect([ids(), list.state, vi.mocked(toast).mock.calls]).toEqual([[1, 2], 'idle', []])
})

test('a change while the next page loads refreshes the rows, and the list keeps its length', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  // Page 2 is still loading, so the next answer goes to it. Then pages 1 and 2 are asked for
  // again, which keeps four rows.
  void list.renew()
  await answer(items(3, 4))
  await answer(items(2, 3))
  await answer(items(4, 5))
  expect([ids(), requests.map((request) => request.page)]).toEqual([
    [2, 3, 4, 5],
    [1, 2, 1, 2],
  ])
})

test('clearing ignores the running request, and the next refresh sends a new one', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  list.clear()
  void list.refresh()
  // The second request isn't sent yet, so this answers the one that `clear` has given up.
  await answer(items(1))
  expect([ids(), requests.length]).toEqual([[], 2])
  await answer(items(2))
  expect(ids()).toEqual([2])
})

test('a list ends when the backend returns the same page again and again', async () => {
  const { list, settle } = setUp({ load: async () => success(items(1, 2)) })
  await settle()
  // Each page is full, so its size never tells the end. The limit of 20 makes an endless list fail
  // the test instead of running for ever.
  for (let i = 0; i < 20 && list.state === 'idle'; i++) await list.loadMore()
  expect(list.state).toBe('end')
})

test.each<[string, [number, number], (stored: Item[]) => unknown]>([
  ['in view', [0, 3], (stored) => stored.splice(1, 2)],
  ['above and in view', [6, 8], (stored) => [stored.splice(7, 1), stored.splice(1, 1)]],
  ['all rows in view', [11, 14], (stored) => stored.splice(0, 9)],
])('no row is skipped after others have left the list of the backend: %s', async (_, view, happens) => {
  const stored = many()
  const { list, ids, comeBack } = await show(stored, view)
  // In the last case page 3 then has 20 to 24 and shares no row with the 15 known ones, so it
  // can't tell how far they have moved. The second return gives the list another look.
  await comeBack(() => happens(stored))
  await comeBack(() => 0)
  while (list.state === 'idle') await list.loadMore()
  // The rows that left the backend had been loaded before and stay in the list, hence 1 to 40
  // without a gap.
  expect([ids(), list.state]).toEqual([upTo(40), 'end'])
})
