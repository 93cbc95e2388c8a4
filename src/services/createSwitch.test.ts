/*
 * Checks how taps on follow, like and blacklist switches turn into requests, using simulated
 * answers. For following, the backend only toggles, so the tests compare the number of requests as
 * well as the final state. The switches remember unknown ids between tests, so the follow tests
 * use different ids.
 */
import { expect, test } from 'vitest'
import { cardApi } from '@/serve/card'
import { userApi, type FollowState } from '@/serve/user'
import { answer, fail, hold, noReply } from '@/test-answers'
import { switchBlacklist } from './blacklist'
import { switchFollow } from './follow'
import { switchPraise } from './praise'

/**
 * A backend on which each request toggles the state. `lost`: how many of the first responses get lost. `omitsFalse`: sends 1 for true
 * and omits false.
 */
function simulateFollowing({ isFollow, lost = 0, omitsFalse = false }: { isFollow: boolean; lost?: number; omitsFalse?: boolean }) {
  const server = { isFollow, follows: 7 }
  let left = lost
  const sent = answer(userApi.follow, () => {
    // Toggles before choosing the reply, so a request whose response gets lost has still changed
    // the state.
    server.isFollow = !server.isFollow
    return left-- > 0 ? noReply : say()
  })
  // `follow.ts` turns the 1 into true and the absent field into false. The copy keeps later
  // toggles out of states already returned.
  const say = () => (omitsFalse ? ({ follows: 7, ...(server.isFollow && { isFollow: 1 }) } as unknown as FollowState) : { ...server })
  answer(userApi.getOtherUserInfo, say)
  return { server, sent }
}

// If the server is already in the wanted state, two requests are needed: true becomes false, then
// true again. A lost reply costs no extra request, because the state is read instead.
test.each([
  ['normally', { isFollow: false }, true, 1],
  ['after another phone did the same', { isFollow: true }, true, 2],
  ['after another phone did the opposite', { isFollow: false }, false, 2],
  ['when the reply is lost', { isFollow: false, lost: 1 }, true, 1],
  ['after another phone did the same and a reply is lost', { isFollow: true, lost: 1 }, true, 2],
  ['when the backend sends 1 for true', { isFollow: false, omitsFalse: true }, true, 1],
  ['when the backend omits false', { isFollow: true, omitsFalse: true }, false, 1],
])('following reaches the wanted state %s', async (_, start, wanted, requests) => {
  const { server, sent } = simulateFollowing(start)
  expect(await switchFollow(1, wanted)).toEqual({ isFollow: wanted, follows: 7 })
  expect([server.isFollow, sent.length]).toEqual([wanted, requests])
})

test('after a reply is lost and the state is unknown, the next tap loads the state first', async () => {
  const { sent } = simulateFollowing({ isFollow: false, lost: 1 })
  // Must follow `simulateFollowing`, which installs a working answer for the same call.
  answer(userApi.getOtherUserInfo, noReply)
  expect(await switchFollow(2, true)).toBeUndefined()
  answer(userApi.getOtherUserInfo, { isFollow: true, follows: 8 })
  // The read reports true, so nothing is sent: another toggle would unfollow.
  expect(await switchFollow(2, true)).toEqual({ isFollow: true, follows: 8 })
  expect(sent).toHaveLength(1)
})

test('taps during a request send no requests of their own, and the last one counts', async () => {
  const requests = hold(userApi.follow)
  const taps = [switchFollow(3, true), switchFollow(3, true), switchFollow(3, false)]
  await requests.release({ isFollow: true, follows: 1 })
  // The third tap changed the wanted state to false during the first request, so its reply of true
  // leads to a second one.
  await requests.release({ isFollow: false, follows: 0 })
  expect(await Promise.all(taps)).toEqual(Array.from({ length: 3 }, () => ({ isFollow: false, follows: 0 })))
  expect(requests.sent).toHaveLength(2)
})

test('the state of a like is read from the post, not from the number of likes', async () => {
  const post = { notesId: 1, isLike: true, notesLikeCount: 9 }
  // Answers with the number alone, which can't tell whether the post is liked: one toggle makes it
  // 8, another 9 again.
  answer(cardApi.praiseNotes, () => {
    post.isLike = !post.isLike
    return (post.notesLikeCount += post.isLike ? 1 : -1)
  })
  answer(cardApi.getNotesDetail, () => ({ ...post }))
  expect(await switchPraise(1, true)).toEqual({ isLike: true, notesLikeCount: 9 })
  answer(cardApi.praiseNotes, fail(500, '帖子已删除'))
  expect(await switchPraise(1, false)).toBeUndefined()
})

test('a request that contains the wanted state is sent once', async () => {
  const sent = answer(userApi.blackTargetUser)
  await switchBlacklist(5, false)
  expect(sent).toEqual([{ black: false, toUserId: 5 }])
})
