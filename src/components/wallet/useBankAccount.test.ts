/*
 * Binds bank cards through the form while replies are held back, missing or failing. The cases
 * cover which bank goes with the submitted number, how a lost response is settled by reading the
 * user, and when a card with an unidentified bank is still sent.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { userApi } from '@/serve/user'
import { walletApi, type BankCardInfo } from '@/serve/wallet'
import { answer, fail, hold, noReply, refuse, type Answer } from '@/test-answers'
import { useBankAccount } from './useBankAccount'

beforeEach(() => setActivePinia(createPinia()))

const bankOf = (name: string): BankCardInfo => ({ bankName: name, bankCode: name, bankCardType: 'DEBIT' })

test('binds a card with its own bank, although the number changed during the lookup', async () => {
  // Held replies are released one by one in the order of the requests: first the one for the
  // number at `lookUp`, then the one for the number typed afterwards.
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
  // The first reply belongs to the old number, so `submit` is still waiting for its own lookup.
  expect(bound).toEqual([])
  await lookups.release(bankOf('建设'))
  await sending
  expect(bound).toMatchObject([
    { receiverAccountNo: '6217000000000000001', receiverBankCode: '建设', receiverBankName: '建设', bankAccountType: 'DEBIT' },
  ])
  expect(done).toHaveBeenCalledOnce()
})

test('checks the account after a lost response instead of sending again', async () => {
  const bound = answer(walletApi.setAccountBankInfo, noReply)
  answer(userApi.getUserInfo, { userId: 1, accountNo: '12345' })
  const done = vi.fn()
  const { form, submit } = useBankAccount(done)
  // Five digits are below the minimum of 16, so no lookup is sent and the card goes out without a
  // bank. The fresh store doesn't hold 12345 yet, so finding it on the reloaded user proves the
  // binding.
  Object.assign(form, { cardNo: '12345', holder: '林远', smsCode: '123456' })
  await submit()
  expect([bound.length, done.mock.calls.length]).toEqual([1, 1])
})

// No response and a 429 leave the bank undefined, which stops `submit`. A 500 gives the empty
// bank, and the card is sent once.
test.each<[string, Answer<BankCardInfo>, number]>([
  ['is unknown without a response', noReply, 0],
  ['is unknown because of a rate limit', refuse(429), 0],
  ["doesn't exist for the backend", fail(500, '无法识别这张银行卡'), 1],
])('binding a card whose bank %s', async (_, reply, times) => {
  answer(walletApi.getcardbin, reply)
  const bound = answer(walletApi.setAccountBankInfo)
  answer(userApi.getUserInfo)
  const { form, submit } = useBankAccount(vi.fn())
  Object.assign(form, { cardNo: '6217000000000000001', holder: '林远', smsCode: '123456' })
  await submit()
  expect(bound).toHaveLength(times)
})
