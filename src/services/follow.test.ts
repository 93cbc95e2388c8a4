/*
 * Checks `switchFollow` with dialogs and user API mocked: how many requests go out for a person,
 * and how a lookup stands in for a missing answer.
 */
import { expect, test, vi } from 'vitest'
import { userApi, type FollowState } from '@/serve/user'
import { switchFollow } from './follow'

// Vitest hoists these mocks above the imports, so `follow.ts` gets them too. Each factory replaces
// the whole module.
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/serve/user', () => ({ userApi: { follow: vi.fn(), getOtherUserInfo: vi.fn() } }))

const success = <Data>(data?: Data) => ({ resultCode: 200, message: '', data })

test('two taps send one request for a person, and others need not wait', async () => {
  vi.mocked(userApi.follow).mockResolvedValue(success({ isFollow: true, follows: 3 }))
  const answers = await Promise.all([switchFollow(1), switchFollow(1), switchFollow(2)])
  expect(answers.map((state) => state?.isFollow)).toEqual([true, undefined, true])
  expect(vi.mocked(userApi.follow).mock.calls).toEqual([[{ followingUserID: 1 }], [{ followingUserID: 2 }]])
})

// Both rows leave `asState` without data, so the state has to come from `getOtherUserInfo`.
test.each([
  ['no reply', undefined],
  ['a success that says nothing', success<FollowState>()],
])('after %s it is looked up, and not sent again before it is known', async (_, reply) => {
  // Also clears the calls recorded by earlier tests and rows, which the count below must not
  // include.
  vi.mocked(userApi.follow).mockReset().mockResolvedValueOnce(reply)
  // The lookup fails too, so person 3 stays marked as unknown.
  vi.mocked(userApi.getOtherUserInfo).mockResolvedValueOnce(undefined)
  expect(await switchFollow(3)).toBeUndefined()
  vi.mocked(userApi.getOtherUserInfo).mockResolvedValueOnce(success({ isFollow: true, follows: 8 }))
  expect(await switchFollow(3)).toEqual({ isFollow: true, follows: 8 })
  expect(userApi.follow).toHaveBeenCalledOnce()
  vi.mocked(userApi.follow).mockResolvedValueOnce(success({ isFollow: false, follows: 7 }))
  expect(await switchFollow(3)).toEqual({ isFollow: false, follows: 7 })
})
