import { effectScope, nextTick, ref, watch } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import type { Loaded } from '@/serve/operation'
import { usePagedList, type PagedListOptions } from './usePagedList'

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
  page.onTop = ref(true)
  vi.mocked(toast).mockClear()
})
afterEach(() => void vi.useRealTimers())

/** A list whose requests are answered by hand. */
function setUp(options: Partial<PagedListOptions<Item[], Item>> = {}) {
  const requests: { page: number; answer(reply: Answer): Promise<void> }[] = []
  const settle = async () => {
    for (let i = 0; i < 10; i++) await nextTick()
    await vi.dynamicImportSettled()
    for (let i = 0; i < 10; i++) await nextTick()
  }
  const load = (asked: number) =>
    new Promise<Answer>((resolve) => {
      requests.push({ page: asked, answer: (reply) => (resolve(reply), settle()) })
    })
  const list = effectScope().run(() => usePagedList({ load, keyOf: (row) => row.id, size: 2, ...options }))
  if (!list) throw new Error('no list')
  /** The newest request: with rows, or not at all. */
  const answer = (rows: Item[] | undefined) => requests.at(-1)?.answer(rows && success(rows))
  return { list, requests, answer, settle, ids: () => list.rows.map((row) => row.id) }
}

test('another question goes out at once, without the reply to the one before', async () => {
  const sort = ref('price')
  const { list, requests, answer, settle, ids } = setUp({ query: () => sort.value })
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  sort.value = 'end'
  await settle()
  expect([list.outdated, requests.map((request) => request.page)]).toEqual([true, [1, 2, 1]])
  await answer(items(9))
  await requests[1]?.answer(success(items(3, 4)))
  expect([ids(), list.state, list.outdated]).toEqual([[9], 'end', false])
})

test('a refresh during a load is dropped, and ends with it', async () => {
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

test('a page that did not come is asked for again; a failed refresh keeps the rows, a failed new question does not', async () => {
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
  expect(requests.map((request) => request.page)).toEqual([1, 1, 2, 2])

  void list.refresh()
  await settle()
  await answer(undefined)
  expect([ids(), list.state]).toEqual([[1, 2, 3, 4], 'idle'])
  void list.loadMore()
  await settle()
  expect(requests.at(-1)?.page).toBe(3)
  await answer(items(5, 6))

  void list.reload()
  await settle()
  await answer(undefined)
  expect([ids(), list.state]).toEqual([[], 'failed'])
})

test.each([
  ['moves to the end with a page that brings new ones', items(2, 3), [1, 2, 3]],
  ['moves behind rows that stood after it', items(1, 3), [2, 1, 3]],
  ['stays where it is when the page brings nothing new', items(2, 1), [1, 2]],
])('a row that comes again %s', async (_, second, expected) => {
  const { list, answer, settle, ids } = setUp()
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  await answer(second)
  expect(ids()).toEqual(expected)
})

test('after a removal no row of the backend is missed', async () => {
  const stored = items(1, 2, 3, 4, 5)
  const { list, settle, ids } = setUp({ load: async (number, size) => success(stored.slice((number - 1) * size, number * size)) })
  await settle()
  await list.loadMore()
  stored.splice(1, 1)
  list.remove(2)
  while (list.state === 'idle') await list.loadMore()
  expect([ids(), list.state]).toEqual([[1, 3, 4, 5], 'end'])
})

test('a list behind a tab asks when it is shown, and again when its question changed meanwhile', async () => {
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

test('a refresh that got no answer says so, unless the failure itself is seen or a refusal has been shown', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  await answer(undefined)
  void list.refresh()
  await settle()
  await answer(items(1, 2))
  void list.refresh()
  await settle()
  await requests.at(-1)?.answer(refusal)
  expect(toast).not.toHaveBeenCalled()
  void list.refresh()
  await settle()
  await answer(undefined)
  expect(toast).toHaveBeenCalledOnce()
  expect(ids()).toEqual([1, 2])
})

test('a list that comes back changes in one go, without a sign of it, and what is the same stays the same', async () => {
  const tab = ref(0)
  const { list, requests, answer, settle, ids } = setUp({ when: () => tab.value === 0 })
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  await answer(items(3, 4))
  const [, second] = list.rows

  for (const cover of [(is: boolean) => (tab.value = is ? 1 : 0), (is: boolean) => (page.onTop.value = !is)]) {
    requests.length = 0
    cover(true)
    await settle()
    cover(false)
    await settle()
    await answer(items(9, 1))
    expect([ids().length, list.state]).toEqual([4, 'idle'])
    await answer(items(2, 4))
    expect([ids(), requests.map((request) => request.page), list.state]).toEqual([[9, 1, 2, 4], [1, 2], 'idle'])
  }
  expect(list.rows[2]).toBe(second)
  void list.loadMore()
  await settle()
  expect(requests.at(-1)?.page).toBe(3)
})

/** A list of many pages in a window of six rows, which keeps its first row in place as `PagedList` does. */
async function scrollTo(place: number, stored: Item[], options: Partial<PagedListOptions<Item[], Item>> = {}) {
  vi.useFakeTimers()
  const load = vi.fn(async (number: number, size: number) =>
    success(stored.slice((number - 1) * size, number * size).map((row) => ({ ...row }))),
  )
  const { list, settle, ids } = setUp({ load, size: 5, ...options })
  await settle()
  while (list.state === 'idle') await list.loadMore()
  let top: unknown
  const look = async (index: number) => {
    top = list.keys[index]
    list.lookAt?.(index, index + 5)
    await vi.advanceTimersByTimeAsync(400)
  }
  watch(
    () => list.keys,
    (keys) =>
      list.lookAt?.(
        Math.max(
          0,
          keys.findIndex((key) => key === top),
        ),
        Math.max(
          0,
          keys.findIndex((key) => key === top),
        ) + 5,
      ),
  )
  await look(place)
  load.mockClear()
  return {
    list,
    load,
    look,
    ids,
    inView: () =>
      ids()
        .slice(ids().indexOf(Number(top)))
        .slice(0, 6),
  }
}

const forty = () => items(...Array.from({ length: 40 }, (_, index) => index + 1))

test.each<[string, (stored: Item[]) => unknown]>([
  ['nothing has changed', () => 0],
  ['a row in view has left', (stored) => stored.splice(23, 1)],
  ['the last rows have left', (stored) => stored.splice(24)],
  ['one in view has moved to the top', (stored) => stored.unshift(...stored.splice(23, 1))],
  ['one far below has moved to the top', (stored) => stored.unshift(...stored.splice(35, 1))],
  ['new ones came in above', (stored) => stored.unshift(...items(91, 92, 93, 94, 95, 96, 97))],
  ['many above have left', (stored) => stored.splice(0, 17)],
  ['all of them are others', (stored) => stored.splice(0, 40, ...items(81, 82, 83, 84, 85, 86, 87))],
])('however long it is, a list that comes back follows where it is seen: %s', async (_, change) => {
  const stored = forty()
  const { list, load, look, ids, inView } = await scrollTo(20, stored)
  page.onTop.value = false
  await nextTick()
  change(stored)
  page.onTop.value = true
  await vi.advanceTimersByTimeAsync(400)
  expect(load.mock.calls.length).toBeLessThanOrEqual(6)
  const now = stored.map(({ id }) => id)
  expect(now.join()).toContain(inView().join())
  // The rest follows as it is seen.
  for (let index = 0; index < list.keys.length; index += 4) await look(index)
  while (list.state === 'idle') await list.loadMore()
  expect(ids()).toEqual(now)
  load.mockClear()
  for (let index = 0; index < list.keys.length; index += 4) await look(index)
  expect(load).not.toHaveBeenCalled()
})

test('what others can change is followed in view; what the user has just changed is not undone by an answer that did not know it', async () => {
  const stored = forty()
  const { list, load, look } = await scrollTo(20, stored, { live: (rows) => rows.some(({ id }) => id === 22) })
  stored[21] = { id: 22, from: 'others' }
  await vi.advanceTimersByTimeAsync(5000)
  expect(list.rows[21]?.from).toBe('others')
  expect(load.mock.calls.map(([number]) => number)).toEqual([4, 5, 6])

  load.mockImplementationOnce(async () => {
    list.update(22, { from: 'me' })
    stored[21] = { id: 22, from: 'me' }
    return success(items(16, 17, 18, 19, 20))
  })
  await vi.advanceTimersByTimeAsync(5000)
  expect(list.rows[21]?.from).toBe('me')

  await look(0)
  load.mockClear()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(load, 'nothing in view can change').not.toHaveBeenCalled()
})

test('a lost answer leaves the rows alone and says nothing; a list that stays is not asked for', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  const still = setUp({ stays: 'dealt' })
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

test('a row that was changed while the next page loads is read anew, and the list keeps its length', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  await answer(items(1, 2))
  void list.loadMore()
  await settle()
  void list.renew()
  await answer(items(3, 4))
  await answer(items(2, 3))
  await answer(items(4, 5))
  expect([ids(), requests.map((request) => request.page)]).toEqual([
    [2, 3, 4, 5],
    [1, 2, 1, 2],
  ])
})

test('clearing drops the running answer; the next refresh is asked for all the same', async () => {
  const { list, requests, answer, settle, ids } = setUp()
  await settle()
  list.clear()
  void list.refresh()
  await answer(items(1))
  expect([ids(), requests.length]).toEqual([[], 2])
  await answer(items(2))
  expect(ids()).toEqual([2])
})

test('a backend that answers every page alike comes to an end', async () => {
  const { list, settle } = setUp({ load: async () => success(items(1, 2)) })
  await settle()
  for (let i = 0; i < 20 && list.state === 'idle'; i++) await list.loadMore()
  expect(list.state).toBe('end')
})
