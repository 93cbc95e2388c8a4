/*
 * Checks how `useRecord` moves between its states when responses fail, come late or arrive after a
 * change by the user. `setUp` runs it in an effect scope with a `load` that never answers by
 * itself: each request leaves its resolver in `requests`, and the test answers it when and in
 * which order it likes. `settle` must run between a step and its check, since requests start and
 * finish over several microtasks. All records share one mocked page, so `comeBack` reaches each of
 * them.
 */
import { effectScope, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import type { Loaded } from '@/serve/operation'
import { useRecord, type RecordOptions } from './useRecord'

interface Post {
  id: number
  liked?: boolean
}
type Answer = Awaited<Loaded<Post>>

const page = vi.hoisted(() => ({ onTop: { value: true } }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ usePage: () => page }))

/**
 * Without an argument this is a success that carries no data, which a first load turns into
 * `missing`.
 */
const success = (data?: Post): Answer => ({ resultCode: 200, message: '', data })
const refusal: Answer = { resultCode: 500, message: '动态已删除' }

beforeEach(() => {
  // A new ref for each test, so that records of earlier tests, whose scopes mostly stay active,
  // don't react to this page.
  page.onTop = ref(true)
  vi.mocked(toast).mockClear()
})

const settle = async () => {
  // One tick is not enough: a request passes through several awaits before its result shows. Ten
  // leave room to spare.
  for (let i = 0; i < 10; i++) await nextTick()
}

/** A record whose requests the test answers, in any order. */
async function setUp(options: Partial<RecordOptions<Post, Post>> = {}) {
  const requests: ((reply: Answer) => void)[] = []
  const load = () => new Promise<Answer>((resolve) => requests.push(resolve))
  const scope = effectScope()
  const record = scope.run(() => useRecord({ load, ...options }))
  if (!record) throw new Error('no record')
  // Answers the newest request unless an index is given.
  const answer = (reply: Answer, request = requests.length - 1) => (requests[request]?.(reply), settle())
  await settle()
  return { record, requests, answer, scope, now: () => [record.state, record.data, record.refusal] }
}

test("retries a failed record; a success without data means that the record doesn't exist", async () => {
  const { record, answer, now } = await setUp()
  expect(now()).toEqual(['first', undefined, ''])
  await answer(refusal)
  expect(now()).toEqual(['failed', undefined, '动态已删除'])
  void record.reload()
  // `reload` resets the state synchronously, but the request itself is sent a microtask later,
  // hence the `settle` before the answer.
  expect(record.state).toBe('first')
  await settle()
  await answer(success())
  expect(now()).toEqual(['missing', undefined, ''])
  void record.refresh()
  await settle()
  await answer(success({ id: 1 }))
  expect(now()).toEqual(['ready', { id: 1 }, ''])
})

test('a refresh keeps the record visible, also when it fails', async () => {
  const { record, answer, now } = await setUp()
  await answer(success({ id: 1 }))
  const refreshed = record.refresh()
  await settle()
  expect(now()).toEqual(['ready', { id: 1 }, ''])
  // Undefined stands for no response at all. The old record stays, so a toast and `outdated` have
  // to tell of the failure.
  await answer(undefined)
  expect([await refreshed, ...now(), record.outdated]).toEqual([false, 'ready', { id: 1 }, '', true])
  expect(toast).toHaveBeenCalledTimes(1)
  void record.refresh()
  await settle()
  await answer(success({ id: 1, liked: true }))
  expect([record.data?.liked, record.outdated]).toEqual([true, false])
})

test('a changed query removes the record and ignores late responses to the old query', async () => {
  const id = ref(1)
  const { record, requests, answer } = await setUp({ query: () => id.value })
  id.value = 2
  await settle()
  // The newer request is answered first; the late response to id 1 then carries an old request id
  // and is dropped.
  await answer(success({ id: 2 }), 1)
  await answer(success({ id: 1 }), 0)
  expect(record.data).toEqual({ id: 2 })
  id.value = 3
  await settle()
  expect([record.state, record.data, requests.length]).toEqual(['first', undefined, 3])
})

test("a response from before the user's change doesn't undo it", async () => {
  const { record, answer } = await setUp()
  await answer(success({ id: 1 }))
  const refreshed = record.refresh()
  await settle()
  // Since a request is running, the update sends another one, at index 2, and the response at
  // index 1 no longer counts.
  record.update({ liked: true })
  await settle()
  await answer(success({ id: 1 }), 1)
  expect(record.data).toEqual({ id: 1, liked: true })
  await answer(success({ id: 1, liked: true }), 2)
  // The promise of the dropped request takes over the result of the one that replaced it.
  expect(await refreshed).toBe(true)
})

const comeBack = async () => {
  // Settles after each value, so that the watcher sees the page leave before it returns.
  for (const isOnTop of [false, true]) {
    page.onTop.value = isOnTop
    await settle()
  }
}

test('refreshes silently when the page comes back, except for the data of a form', async () => {
  const { record, requests, answer } = await setUp()
  const form = await setUp({ noRefresh: 'typed' })
  // The form has no data yet, so `typed` doesn't hold back its retry when the page returns: that
  // is its second request.
  await form.answer(refusal)
  await answer(success({ id: 1 }))
  const { data } = record
  await comeBack()
  expect(record.state).toBe('ready')
  await answer(success({ id: 1 }))
  // An equal response keeps the same object, which spares a render.
  expect([requests.length, record.data === data]).toEqual([2, true])
  await comeBack()
  await answer(undefined)
  expect([record.data === data, record.outdated, vi.mocked(toast).mock.calls]).toEqual([true, false, []])

  await form.answer(success({ id: 1 }))
  // Now the form has data, and coming back sends nothing more.
  await comeBack()
  expect(form.requests).toHaveLength(2)
})

test('a background refresh removes a record only when the backend says that it was deleted', async () => {
  const { answer, now } = await setUp()
  await answer(success({ id: 1 }))
  // Another refusal, a success without data and no response: none of them proves that the record
  // is gone.
  for (const reply of [{ resultCode: 500, message: '系统繁忙' }, success(), undefined]) {
    await comeBack()
    await answer(reply)
    expect(now()).toEqual(['ready', { id: 1 }, ''])
  }
  await comeBack()
  await answer(refusal)
  expect(now()).toEqual(['failed', undefined, '动态已删除'])
})

test('sends no request before `when` is true, and shows no message after the page has closed', async () => {
  const when = ref(false)
  const { record, requests, answer, scope } = await setUp({ when: () => when.value })
  // While `when` is false this resolves to false without calling `load`.
  void record.refresh()
  await settle()
  expect(requests).toHaveLength(0)
  when.value = true
  await settle()
  await answer(success({ id: 1 }))
  const refreshed = record.refresh()
  await settle()
  // Disposal makes the running request outdated, so its failure ends in false without a toast.
  scope.stop()
  await answer(undefined)
  expect([await refreshed, vi.mocked(toast).mock.calls]).toEqual([false, []])
})
