import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { userApi } from '@/serve/user'
import { walletApi, type BankCardInfo } from '@/serve/wallet'
import { answer, fail, hold, noReply, refuse, type Answer } from '@/test-answers'
import { useBankAccount } from './useBankAccount'

beforeEach(() => setActivePinia(createPinia()))

const bankOf = (name: string): BankCardInfo => ({ bankName: name, bankCode: name, bankCardType: 'DEBIT' })

test('a card is bound with its own bank, though the number changed while that was looked up', async () => {
  const lookups = hold(walletApi.getcardbin)
  const bound = answer(walletApi.setAccountBankInfo)
  answer(userApi.getUserInfo)
  const done = vi.fn()
  const { form, lookUp, submit } = useBankAccount(done)
  Object.assign(form, { cardNo: '6228480402564890018', holder: '林远', smsCode: '123456' })
  lookUp()
  form.cardNo = '6217000000000000001'
  const sending = submit()
  await lookups.release(bankOf('农业'))
  expect(bound).toEqual([])
  await lookups.release(bankOf('建设'))
  await sending
  expect(bound).toMatchObject([
    { receiverAccountNo: '6217000000000000001', receiverBankCode: '建设', receiverBankName: '建设', bankAccountType: 'DEBIT' },
  ])
  expect(done).toHaveBeenCalledOnce()
})

test('a binding without an answer is read from the account, and not sent again', async () => {
  const bound = answer(walletApi.setAccountBankInfo, noReply)
  answer(userApi.getUserInfo, { userId: 1, accountNo: '12345' })
  const done = vi.fn()
  const { form, submit } = useBankAccount(done)
  Object.assign(form, { cardNo: '12345', holder: '林远', smsCode: '123456' })
  await submit()
  expect([bound.length, done.mock.calls.length]).toEqual([1, 1])
})

test.each<[string, Answer<BankCardInfo>, number]>([
  ['nobody could say', noReply, 0],
  ['the backend had no time to say', refuse(429), 0],
  ['the backend does not know', fail(500, '无法识别这张银行卡'), 1],
])('a card whose bank %s', async (_, reply, times) => {
  answer(walletApi.getcardbin, reply)
  const bound = answer(walletApi.setAccountBankInfo)
  answer(userApi.getUserInfo)
  const { form, submit } = useBankAccount(vi.fn())
  Object.assign(form, { cardNo: '6217000000000000001', holder: '林远', smsCode: '123456' })
  await submit()
  expect(bound).toHaveLength(times)
})
