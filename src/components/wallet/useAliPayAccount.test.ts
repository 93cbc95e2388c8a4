/*
 * Checks that a bind request without a reply is judged by the reloaded accounts: the right logon
 * id under another holder name must not lead to `done`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { walletApi } from '@/serve/wallet'
import { answer, noReply } from '@/test-answers'
import { useAliPayAccount } from './useAliPayAccount'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

test("when the response is lost, an account with the old name doesn't count as bound", async () => {
  const account = { aliPayLogonId: '13800000001', name: '林原' }
  answer(walletApi.getAccountAliPayInfoList, [account])
  answer(walletApi.setAccountAliPayInfo, noReply)
  const done = vi.fn()
  const bind = useAliPayAccount('bind', done)
  // Not awaited, because the action raises a question that this test leaves unanswered. The id is
  // found, but 林原 isn't 林远.
  void bind({ ...account, name: '林远' }, '1234')
  await vi.runAllTimersAsync()
  expect([dialogs.questions[0]?.title, done.mock.calls.length]).toEqual(['没有查到这次绑定', 0])
})
