/*
 * Checks how `tellCall` carries out a chat action and what it tells the user. A `kits` entry with
 * a switchable connection state stands in for the chat client, and fake timers drive the waits.
 * `leave` scripts the results of successive calls and collects the outcome, while a separate test
 * covers a connection that comes late or not at all. The last test runs no action: it searches the
 * source text for calls that could be skipped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { dialogs } from '@/platform/dialogs'
import { ChatError, chatCodes, kits, type ConnectState } from '@/platform/im'
import { tellCall } from './chatCall'

const state = shallowRef<ConnectState>('connected')

beforeEach(() => {
  vi.useFakeTimers()
  state.value = 'connected'
  Object.assign(kits, { $UIKitNIM: { connectState: state }, $UIKitStore: {} })
})
afterEach(() => {
  vi.useRealTimers()
  Object.assign(kits, { $UIKitNIM: undefined, $UIKitStore: undefined })
})

const lost = new ChatError(chatCodes.notConnected, '网络未连接')
const refusal = new ChatError(chatCodes.noRight, '没有权限')

/** `ends`: the result of each call. `hasHappened`: the state that is found afterwards. */
async function leave(ends: (ChatError | undefined)[], hasHappened?: () => boolean | undefined) {
  const call = vi.fn(async () => {
    // The mock has already recorded the current call, so the first one reads index 0.
    const error = ends[call.mock.calls.length - 1]
    if (error) throw error
  })
  // Not awaited yet: timers move only when advanced below, and a question stays open until it is
  // answered.
  const telling = tellCall({ name: '退群', call, hasHappened, successText: '已退出', failureText: '退出失败', showsReason: true })
  await vi.advanceTimersByTimeAsync(8000)
  const asked = dialogs.questions.map(({ title }) => title).join()
  dialogs.questions[0]?.answer(false)
  return { isDone: await telling, calls: call.mock.calls.length, asked }
}

// `hasHappened` can turn a refusal into success. After a lost reply, true or false settles the
// result with one call, undefined asks the user, and a call without `hasHappened` is repeated.
test.each<[string, (ChatError | undefined)[], (() => boolean | undefined) | undefined, isDone: boolean, calls: number, asked?: string]>([
  ['that succeeds', [undefined], undefined, true, 1],
  ['that is refused', [refusal], () => false, false, 1],
  ['that is refused because the result already exists', [refusal], () => true, true, 1],
  ['without a reply that succeeded', [lost], () => true, true, 1],
  ['without a reply that failed', [lost], () => false, false, 1],
  ['without a reply and with an unknown result', [lost], () => undefined, false, 1, '暂时无法确认退群结果'],
  ['without a reply that can be repeated', [lost, undefined], undefined, true, 2],
])('a call %s', async (_, ends, hasHappened, isDone, calls, asked = '') => {
  expect(await leave(ends, hasHappened)).toEqual({ isDone, calls, asked })
})

test('a tap right after the start waits for the connection, and shows a toast when there is none', async () => {
  state.value = 'connecting'
  const call = vi.fn(async () => undefined)
  const telling = tellCall({ name: '申请', call, successText: '申请成功', failureText: '申请失败' })
  await vi.advanceTimersByTimeAsync(2000)
  expect([call.mock.calls.length, dialogs.loading?.title]).toEqual([0, '连接中...'])
  state.value = 'connected'
  expect([await telling, dialogs.loading, dialogs.toast?.text]).toEqual([true, undefined, '申请成功'])

  state.value = 'connecting'
  const vain = tellCall({ name: '申请', call, failureText: '申请失败' })
  // Six seconds without a connection end the wait. The count stays at 1, from the first half, so
  // this action was never sent.
  await vi.advanceTimersByTimeAsync(6000)
  expect([await vain, call.mock.calls.length, dialogs.toast?.text]).toEqual([false, 1, '聊天还没有连接上，请稍后再试'])
})

const sources = import.meta.glob<string>(['../**/*.{ts,vue}', '!../**/*.test.ts'], { query: '?raw', import: 'default', eager: true })

// Right after a start there is no chat store: `?.` would skip the call, and the code after it would treat that as a success.
test('no chat action is skipped silently before the chats have started', () => {
  // Reports `store?.msgStore.sendTextMsgActive(`, but accepts a chain directly after
  // `getChatStore()` and methods whose names start with `get`.
  const skipped = Object.entries(sources).flatMap(([path, source]) =>
    [...source.matchAll(/(?<!getChatStore\(\)\s*)\?\.(\w+\s*\.)*(?!get)\w+Active\(/g)].map(([call]) => `${path}: ${call}`),
  )
  expect(skipped).toEqual([])
  // An empty list could also mean that no sources were loaded, so one known call must be found.
  expect(Object.values(sources).join(), 'calls are found').toMatch(/\?\.msgStore\.sendTextMsgActive\(/)
})
