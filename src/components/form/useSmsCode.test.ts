/*
 * Follows the wait between two codes through a refused request, a sent one and a reopened page, on
 * a fake clock. The end of the wait is kept in storage, which both pages share and which must be
 * emptied after the test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { removeStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { answer, fail, say } from '@/test-answers'
import { useSmsCode } from './useSmsCode'

afterEach(() => {
  vi.useRealTimers()
  removeStorage('withdraw')
})

function openPage() {
  // The cleanup in `useSmsCode` needs an active scope; stopping that scope plays the part of
  // leaving the page.
  const scope = effectScope()
  const code = scope.run(() => useSmsCode('withdraw', () => userApi.getLogonSmsCode({ codeType: 'withdraw' })))
  if (!code) throw new Error('The scope has ended')
  return { code, leave: () => scope.stop() }
}

test('a code is sent at most once a minute, even if the page is opened again', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: 0 })
  answer(userApi.getLogonSmsCode, fail(500, '操作太频繁'))
  const first = openPage()
  // A refused request starts no wait, so the next one may follow at once.
  expect([await first.code.request(), first.code.left]).toEqual([false, 0])

  const sent = answer(userApi.getLogonSmsCode, say('验证码已发送'))
  expect([await first.code.request(), first.code.left]).toEqual([true, 60])
  first.leave()
  vi.advanceTimersByTime(20_000)

  const { code, leave } = openPage()
  // 20 of the 60 seconds passed while no page was open, so 40 are left.
  expect([await code.request(), code.left]).toEqual([false, 40])
  vi.advanceTimersByTime(40_000)
  expect([code.left, await code.request()]).toEqual([0, true])
  expect(sent).toEqual([{ codeType: 'withdraw' }, { codeType: 'withdraw' }])
  leave()
})
