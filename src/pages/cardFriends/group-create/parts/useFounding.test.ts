/*
 * Drives useFounding against kits built here and a scripted reply to orderApi.createGroup, all on
 * fake timers. The kits read teams, canSend and unsent at the moment of the call, so a test can
 * change the world while a request is under way. A new group appears in the reply callback, just
 * as the server would add it. The tests then compare how many requests went out, which chats got a
 * message and how often finish ran.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { orderApi, type CreateGroupBody } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { useFounding } from './useFounding'

const body = { name: '新秀群' } as CreateGroupBody
/**
 * The default owner '5' equals the userId stored before each test, so such a team is the user's
 * own; '6' makes it someone else's.
 */
const team = (teamId: string, owner = '5', name = body.name) => ({ teamId, owner, name })

let teams: ReturnType<typeof team>[] = []
/**
 * Collects the id of the team written to, not the text; a resend leaves 'again'.
 */
let said: string[] = []
let canSend = true
/** Stands in the chat since it could not be sent. */
let unsent: object[] = []
const finish = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  setStorage('token', 'a')
  setStorage('userId', 5)
  teams = [team('1'), team('2', '6')]
  said = []
  canSend = true
  unsent = []
  finish.mockClear()
  // Sets unsent before it throws, so getMsg already returns the failed message when the caller
  // sees the error.
  async function send(text: string) {
    unsent = canSend ? [] : [{ status: 'sendFailed', body: '创建成功' }]
    if (!canSend) throw new Error('网络未连接')
    said.push(text)
  }
  Object.assign(kits, {
    $UIKitNIM: { connectState: { value: 'connected' } },
    $UIKitStore: {
      uiStore: {
        // A getter, because tests assign a new array to teams; a plain property would keep the one
        // from the setup.
        get teamList() {
          return teams
        },
      },
      sessionStore: { sessions: new Map() },
      msgStore: { getMsg: () => unsent, resendMsgActive: () => send('again'), sendTextMsgActive: ({ to }: { to: string }) => send(to) },
    },
  })
})
afterEach(() => {
  vi.useRealTimers()
  Object.assign(kits, { $UIKitNIM: undefined, $UIKitStore: undefined })
})

/**
 * Moves the clock before it awaits the tap: with fake timers, a tap that waits for a timer would
 * otherwise never end.
 */
async function run(tap: Promise<unknown>) {
  await vi.advanceTimersByTimeAsync(100)
  await tap
}

test('a group whose founding got no reply is found among the own ones, and greeted once', async () => {
  const sent = answer(orderApi.createGroup, () => {
    // Of these four, just '4' is both new and the user's: '3' and '2' belong to '6', and '1' was
    // listed before the request.
    teams = [team('4'), team('3', '6'), ...teams]
    return noReply
  })
  const found = useFounding(finish)
  await run(Promise.all([found(body), found(body)]))
  expect([sent.length, said, finish.mock.calls.length]).toEqual([1, ['4'], 1])
})

test('a group that was founded when the app closed is not founded again by the next one', async () => {
  const sent = answer(orderApi.createGroup, () => {
    teams = [team('4'), ...teams]
    // A promise that never settles leaves the first attempt open, as if the app had closed in the
    // middle of it.
    return new Promise<never>(() => {})
  })
  void useFounding(finish)(body)
  await run(Promise.resolve())
  const again = useFounding(finish)(body)
  await vi.advanceTimersByTimeAsync(100)
  expect(dialogs.questions.map(({ title }) => title)).toEqual(['上次创建 “新秀群” 已提交'])
  dialogs.questions[0]?.answer(true)
  await run(again)
  // The second call has an empty `found` of its own until its lookup finds '4'. No session exists
  // for team-4, so it is greeted, but finish stays at 0 because the form may by then hold another
  // group.
  expect([sent.length, said, finish.mock.calls.length]).toEqual([1, ['4'], 0])
})

test('when only the first message failed, the next tap sends only that', async () => {
  const sent = answer(orderApi.createGroup, { tid: 4 })
  const found = useFounding(finish)
  canSend = false
  await run(found(body))
  expect([dialogs.toast?.text, finish.mock.calls.length]).toEqual(['发送失败', 0])
  canSend = true
  await run(found(body))
  expect([sent.length, said, finish.mock.calls.length]).toEqual([1, ['again'], 1])
})

test('a group without an id stands all the same', async () => {
  // Without a tid the team id ends up empty, so no message is sent, while the toast and finish
  // still follow.
  answer(orderApi.createGroup)
  await run(useFounding(finish)(body))
  expect([dialogs.toast?.text, said, finish.mock.calls.length]).toEqual(['创建成功', [], 1])
})
