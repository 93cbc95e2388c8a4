/*
 * Tests how the result of a request is told to the user, and how a money action behaves when its
 * response is lost. `answer` sets the backend's reply and returns the requests it received, while
 * a variable such as `known` plays the state that a lookup finds. Comparing the requests sent with
 * the callbacks called shows that an unknown result leads to a lookup instead of a second payment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { userApi } from '@/serve/user'
import { walletApi } from '@/serve/wallet'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { createMoneyAction, tellOutcome } from './outcome'

// Lookups poll and wait between checks. Fake timers let them finish at once.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each<[string, Answer<unknown>, boolean, string]>([
  ['a save', undefined, true, '已保存'],
  ['a refusal', fail(500, '昵称已存在'), false, '昵称已存在'],
  ['no reply', noReply, false, '网络异常，请重试'],
])('%s shows its toast', async (_, reply, isSaved, text) => {
  answer(userApi.userInfoUpdateProfile, reply)
  expect(await tellOutcome(userApi.userInfoUpdateProfile({ userParam: { nick_name: '林远' } }), '已保存')).toBe(isSaved)
  expect(dialogs.toast?.text).toBe(text)
})

/** Taps, then dismisses the dialog. Returns the dialog's title. */
async function tap(action: () => unknown): Promise<string | undefined> {
  // Not awaited: the action may stay pending until its dialog is answered below.
  void action()
  await vi.runAllTimersAsync()
  const title = dialogs.questions[0]?.title
  // For the question whether to check again, this means no, so the result stays unknown. A plain
  // notice is just closed.
  dialogs.questions[0]?.answer(false)
  await vi.runAllTimersAsync()
  return title
}

test('a payment without a reply is looked up until its result is known, and never counts as success of another request', async () => {
  let known: boolean | undefined
  let ends: string[] = []
  /** Creates the action as a page does when it opens. */
  const open = () =>
    createMoneyAction({
      name: '提现',
      detail: (amount: number) => `￥${amount}`,
      storageName: 'withdrawal',
      send: (amount) => walletApi.withdraw({ amount, smsCode: '1234' }),
      // Read at the time of each lookup, so changing `known` between taps changes what the next
      // one finds.
      hasHappened: async () => known,
      done: (_, amount) => ends.push(`${amount} done`),
      earlierDone: (amount) => ends.push(`${amount} before`),
      failed: (_, amount) => ends.push(`${amount} undone`),
    })
  const sent = answer(walletApi.withdraw, noReply)
  const first = open()
  const unsure = '暂时无法确认提现结果'
  // The tap for 200 sends nothing: it looks up 100 again and ends in the same question.
  expect([await tap(() => first(100)), await tap(() => first(200)), first.unknown, ends]).toEqual([unsure, unsure, true, []])
  known = true
  // 200 differs from the pending 100, so `earlierDone` gets 100 and the user must tap again to
  // send 200.
  expect([await tap(() => first(200)), first.unknown, ends]).toEqual(['上次提现 ￥100 已提交', false, ['100 before']])

  known = undefined
  await tap(() => first(300))
  known = true
  // The same amount counts as the same request, so `done` is called without a dialog.
  expect([await tap(() => first(300)), ends.pop()]).toEqual([undefined, '300 done'])

  // The page or the app was closed meanwhile.
  known = undefined
  await tap(() => first(400))
  const second = open()
  known = true
  // A request restored from storage never equals a new one, so even 400 is treated as earlier. The
  // last `open()` finds nothing, because the lookup has cleared the storage.
  expect([second.unknown, await tap(() => second(400)), ends.pop(), open().unknown]).toEqual([
    true,
    '上次提现 ￥400 已提交',
    '400 before',
    false,
  ])

  known = false
  ends = []
  // The request for 500 gets no reply and the lookup doesn't find it, so `failed` is called and
  // the next request is free to go.
  expect(await tap(() => second(500))).toBe('没有查到这次提现')
  answer(walletApi.withdraw, fail(500, '余额不足'))
  await tap(() => second(600))
  // 200 is missing because it was never sent. 600 went to the second `answer`, which keeps its own
  // list.
  expect([ends, sent.map(({ amount }) => amount)]).toEqual([
    ['500 undone', '600 undone'],
    [100, 300, 400, 500],
  ])
})

test('the user is told that the earlier request was executed before the page closes', async () => {
  let known: boolean | undefined
  const done = vi.fn()
  answer(walletApi.withdraw, noReply)
  const save = createMoneyAction({
    name: '上架',
    send: (amount: number) => walletApi.withdraw({ amount, smsCode: '1234' }),
    hasHappened: async () => known,
    done,
  })
  await tap(() => save(88))
  known = true
  void save(9900)
  await vi.runAllTimersAsync()
  // `done` may close the page, so it must wait until the dialog is dismissed.
  expect([dialogs.questions[0]?.title, done.mock.calls]).toEqual(['上次上架已提交', []])
  dialogs.questions[0]?.answer(false)
  await vi.runAllTimersAsync()
  // Without `earlierDone`, `done` is called with the earlier request, 88, and not with 9900.
  expect(done.mock.calls).toEqual([[undefined, 88]])
})

test('a result that may appear late is looked up once more before the next request', async () => {
  let isListed = false
  const done = vi.fn()
  const sent = answer(walletApi.withdraw, noReply)
  const add = createMoneyAction({
    name: '上架',
    send: (amount: number) => walletApi.withdraw({ amount, smsCode: '1234' }),
    hasHappened: async () => isListed,
    mayAppearLate: true,
    done,
  })
  // The second tap looks up the first request once more, still finds nothing and therefore sends
  // again.
  expect([await tap(() => add(88)), await tap(() => add(88)), sent.length]).toEqual(['没有查到这次上架', '没有查到这次上架', 2])
  isListed = true
  await tap(() => add(88))
  // Now the extra lookup finds the listing, so the third tap ends in `done` and no third request
  // is sent.
  expect([sent.length, done.mock.calls, add.unknown]).toEqual([2, [[undefined, 88]], false])
})

test('an unknown result blocks only requests about the same order', async () => {
  const receive = createMoneyAction({
    name: '收货',
    subject: (orderNo: string) => orderNo,
    send: (orderNo) => orderApi.confirmReceipt({ orderNo }),
    hasHappened: async () => undefined,
    done: () => {},
  })
  const sent = answer(orderApi.confirmReceipt, ({ orderNo }) => (orderNo === '1' ? noReply : {}))
  for (const orderNo of ['1', '2', '1']) await tap(() => receive(orderNo))
  // The last tap only repeats the lookup for order 1, while order 2 was sent although 1 was still
  // unknown.
  expect(sent.map(({ orderNo }) => orderNo)).toEqual(['1', '2'])
})
