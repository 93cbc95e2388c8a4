/*
 * Runs operations of `orderApi` and `userApi` against replies prepared with `answer`, and checks
 * what the caller gets back. Business errors, refused statuses and a missing reply resolve, while
 * an error thrown in client code rejects.
 */
import { expect, test, vi } from 'vitest'
import { answer, fail, noReply, refuse, say } from '@/test-answers'
import { openCaptcha } from '@/utils/captcha'
import { orderApi } from './order'
import { userApi } from './user'

// With no page on top, `http` doesn't open the captcha for HTTP status 429, so that row adds
// nothing to the calls counted further down.
vi.mock('@/platform/pages', () => ({ appMoves: { relaunch: vi.fn() }, topPage: () => undefined }))
vi.mock('@/utils/captcha', () => ({ openCaptcha: vi.fn() }))

test.each([
  ['data', { orderNo: '5' }, { resultCode: 200, message: '', data: { orderNo: '5' } }],
  ['a success without data', say('好', null), { resultCode: 200, message: '好' }],
  ['a business error', fail(801, '不可交易'), { resultCode: 801, message: '不可交易' }],
  ['a signed-out user', fail(416, '请登录'), { resultCode: 416, message: '请登录' }],
  ['HTTP status 403', refuse(403), { resultCode: 0, message: '' }],
  ['too many requests', refuse(429), { resultCode: 4290, message: '' }],
  ['no reply', noReply, undefined],
])('a call resolves after %s', async (_, reply, expected) => {
  answer(orderApi.submitOrder, reply)
  // `http` rejects for statuses 403 and 429, but the operation turns the rejection into a resolved
  // reply.
  expect(await orderApi.submitOrder({ negociationId: 1 })).toEqual(expected)
})

test('code 429 opens the captcha, unless the caller opens it itself', async () => {
  answer(userApi.getUserInfo, fail(429))
  await userApi.getUserInfo(undefined, { ownCaptcha: true })
  expect(openCaptcha).not.toHaveBeenCalled()
  await userApi.getUserInfo()
  expect(openCaptcha).toHaveBeenCalledOnce()
})

test('errors in client code reject, unlike a missing reply', async () => {
  // The copy made by `leaveOutHomeCode` still leads back to this object, so it can't become JSON.
  const circular: { phone: string; self?: object } = { phone: '' }
  circular.self = circular
  await expect(userApi.getSmsCode(circular)).rejects.toThrow(TypeError)
})
