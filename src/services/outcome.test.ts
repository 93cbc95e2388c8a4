import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { userApi } from '@/serve/user'
import { walletApi } from '@/serve/wallet'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { createMoneyAction, tellOutcome } from './outcome'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each<[string, Answer<unknown>, boolean, string]>([
  ['a save', undefined, true, '已保存'],
  ['a refusal', fail(500, '昵称已存在'), false, '昵称已存在'],
  ['no reply', noReply, false, '网络异常，请重试'],
])('%s is told', async (_, reply, isSaved, text) => {
  answer(userApi.userInfoUpdateProfile, reply)
  expect(await tellOutcome(userApi.userInfoUpdateProfile({ userParam: { nick_name: '林远' } }), '已保存')).toBe(isSaved)
  expect(dialogs.toast?.text).toBe(text)
})

test('money without a reply is looked up until somebody knows, and not sent again before', async () => {
  let known: boolean | undefined
  const ends: string[] = []
  const withdraw = createMoneyAction({
    name: '提现',
    send: (amount: number) => walletApi.withdraw({ amount, smsCode: '1234' }),
    hasHappened: async () => known,
    done: (_, amount) => ends.push(`${amount} done`),
    undone: (_, amount) => ends.push(`${amount} undone`),
  })
  const sent = answer(walletApi.withdraw, noReply)
  const tap = async (amount: number) => {
    void withdraw(amount)
    await vi.runAllTimersAsync()
  }
  const close = async (title: string) => {
    expect(dialogs.questions.map((question) => question.title)).toEqual([title])
    dialogs.questions[0]?.answer(false)
    await vi.runAllTimersAsync()
  }

  await tap(100)
  await close('暂时无法确认提现结果')
  expect([withdraw.unknown, ends]).toEqual([true, []])
  known = true
  await tap(200)
  expect([withdraw.unknown, ends]).toEqual([false, ['100 done']])

  known = false
  await tap(300)
  await close('没有查到这次提现')
  answer(walletApi.withdraw, fail(500, '余额不足'))
  await tap(400)
  expect([ends, sent.map(({ amount }) => amount)]).toEqual([['100 done', '300 undone', '400 undone'], [100, 300]])
})

test('an unknown outcome holds up only what it is about', async () => {
  const receive = createMoneyAction({
    name: '收货',
    about: (orderNo: string) => orderNo,
    send: (orderNo) => orderApi.confirmReceipt({ orderNo }),
    hasHappened: async () => undefined,
    done: () => {},
  })
  const sent = answer(orderApi.confirmReceipt, ({ orderNo }) => (orderNo === '1' ? noReply : {}))
  for (const orderNo of ['1', '2', '1']) {
    void receive(orderNo)
    await vi.runAllTimersAsync()
    dialogs.questions[0]?.answer(false)
    await vi.runAllTimersAsync()
  }
  expect(sent.map(({ orderNo }) => orderNo)).toEqual(['1', '2'])
})
