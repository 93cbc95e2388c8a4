/*
 * Drives useGroupCreation through lost, unfinished and incomplete responses, with fake timers and
 * chat kits built for each test. The response callback puts the new group into teams, so it is
 * missing from the ids noted before the request and present in the later lookup. The results are
 * read from the number of requests, the ids in messagedGroups and the calls of finish.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { orderApi, type CreateGroupBody } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { useGroupCreation } from './useGroupCreation'

const body = { name: '新秀群' } as CreateGroupBody
const team = (teamId: string, owner = '5', name = body.name) => ({ teamId, owner, name })

let teams: ReturnType<typeof team>[] = []
let messagedGroups: string[] = []
/**
 * Notes the receiver and resolves at once; `void` drops the new length that push returns.
 */
const recordMessage = async ({ to }: { to: string }) => void messagedGroups.push(to)
/**
 * The kits call this variable through an arrow function, so a test can replace it after the setup.
 */
let send: typeof recordMessage
const finish = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  setStorage('token', 'a')
  setStorage('userId', 5)
  teams = [team('1'), team('2', '6')]
  messagedGroups = []
  send = recordMessage
  finish.mockClear()
  Object.assign(kits, {
    $UIKitNIM: { connectState: { value: 'connected' } },
    $UIKitStore: {
      uiStore: {
        // Read anew on each access, so a list assigned during a request is what the lookup sees.
        get teamList() {
          return teams
        },
      },
      sessionStore: { sessions: new Map() },
      msgStore: { sendTextMsgActive: (message: { to: string }) => send(message) },
    },
  })
})
afterEach(() => {
  vi.useRealTimers()
  Object.assign(kits, { $UIKitNIM: undefined, $UIKitStore: undefined })
})

/**
 * Lets 100 ms of fake time pass first, since awaiting a tap that depends on a timer would block
 * for good.
 */
async function run(tap: Promise<unknown>) {
  await vi.advanceTimersByTimeAsync(100)
  await tap
}

test('after a lost response, the new group is found among the groups of the user and gets one first message', async () => {
  const sent = answer(orderApi.createGroup, () => {
    // The lookup has to pass over '3', which is new but owned by '6', and '1', which is the user's
    // but old, and settle on '4'.
    teams = [team('4'), team('3', '6'), ...teams]
    return noReply
  })
  const found = useGroupCreation(finish)
  // Two taps at once on the same function must lead to one request and one message.
  await run(Promise.all([found(body), found(body)]))
  expect([sent.length, messagedGroups, finish.mock.calls.length]).toEqual([1, ['4'], 1])
})

test('a group that was created when the app closed is not created again by the next start', async () => {
  const sent = answer(orderApi.createGroup, () => {
    teams = [team('4'), ...teams]
    return new Promise<never>(() => {})
  })
  void useGroupCreation(finish)(body)
  // Gives the first attempt time to reach its request before the second one starts.
  await run(Promise.resolve())
  const again = useGroupCreation(finish)(body)
  await vi.advanceTimersByTimeAsync(100)
  expect(dialogs.questions.map(({ title }) => title)).toEqual(['上次创建 “新秀群” 已提交'])
  // Confirms the question about the earlier attempt. Group '4' has no session yet, so it gets its
  // first message, but finish is not called for it.
  dialogs.questions[0]?.answer(true)
  await run(again)
  expect([sent.length, messagedGroups, finish.mock.calls.length]).toEqual([1, ['4'], 0])
})

test('the page does not wait until the first message is sent', async () => {
  answer(orderApi.createGroup, { tid: 4 })
  // This message never finishes sending: if `done` awaited it, finish would not run and the test
  // would hang.
  send = () => new Promise<never>(() => {})
  await run(useGroupCreation(finish)(body))
  expect([dialogs.toast?.text, finish.mock.calls.length]).toEqual(['创建成功', 1])
})

test('a response without a group id counts as success', async () => {
  // With no tid there is no chat to write to, so messagedGroups stays empty although the creation
  // counts as done.
  answer(orderApi.createGroup)
  await run(useGroupCreation(finish)(body))
  expect([dialogs.toast?.text, messagedGroups, finish.mock.calls.length]).toEqual(['创建成功', [], 1])
})
