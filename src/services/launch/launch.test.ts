/*
 * Tests how launch links choose a page, how tokens are renewed and how chats start, with page
 * moves and `startChat` replaced by mocks. Storage, `kits` and the mocks' recorded calls are
 * shared by the tests, so storage and calls are reset before each one. Timing cases run on fake
 * timers, and backend replies are set or held back per test, which lets a test change the storage
 * while a request is still pending.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits, startChat } from '@/platform/im'
import { appMoves } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { resumeChats } from '@/services/chat'
import { answer, fail, hold, noReply } from '@/test-answers'
import { openLaunchTarget, type LaunchArguments } from './links'
import { setupTokenRefresher } from './tokens'

// Vitest hoists this above the imports. That matters because `links.ts` takes `open` out of
// `appMoves` as soon as it loads.
vi.mock('@/platform/pages', () => ({ appMoves: { open: vi.fn() }, topPage: vi.fn(), tabBar: { setBadge() {} } }))
vi.mock('@/platform/im', async (original) => ({ ...(await original<object>()), startChat: vi.fn(() => Promise.resolve()) }))

beforeEach(() => {
  setActivePinia(createPinia())
  // Without `lastRefreshed` the last renewal counts as time 0, so a renewal is due unless a test
  // sets it.
  for (const key of ['lastRefreshed', 'IMToken']) removeStorage(key)
  setStorage('token', 'token')
  setStorage('userId', '7')
  // Clears the recorded calls but keeps the implementations, so `startChat` still returns a
  // promise.
  vi.clearAllMocks()
})

const team = { teamId: '3' }

test.each<[LaunchArguments, ...Parameters<typeof appMoves.open>]>([
  [{ cardSetId: 0, userId: 9 }, '/pages/my/myHomePage/index', { userId: 9 }],
  [{ tid: 3, auctionItemId: 5 }, '/pages/cardFriends/group-search/group-join', { item: team }],
  [{ cabinetId: 4, notesId: 5 }, '/pages/appHome/CardDetail', { item: { cabinetId: 4 } }],
  [{ cabinetId: 4, groupCard: { to: '3', msg: { tradeID: 8 } } }, '/pages/cardFriends/group-trade/create', { to: '3', tradeID: 8 }],
])('%j opens one page', async (launch, ...expected) => {
  Object.assign(kits, {
    $UIKitNIM: { connectState: { value: 'connected' } },
    $UIKitStore: { teamStore: { getTeamForceActive: () => Promise.resolve(team) } },
  })
  await openLaunchTarget(launch)
  // `kits` is shared, so the fake chat objects must not reach the following tests.
  Object.assign(kits, { $UIKitNIM: undefined, $UIKitStore: undefined })
  expect(vi.mocked(appMoves.open).mock.calls).toEqual([expected])
})

test('renews tokens once a day, one at a time, and never overwrites those of another sign-in', async () => {
  const day = 86_400_000
  const renewals = hold(userApi.refreshToken)
  vi.useFakeTimers({ now: 10 * day })
  setStorage('refreshToken', 'A')
  // Only `day - 1` ms have passed at time `10 * day`, so nothing is sent yet.
  setStorage('lastRefreshed', 9 * day + 1)
  await setupTokenRefresher()
  expect(renewals.sent).toEqual([])

  // Exactly one day has passed, which already counts as due.
  setStorage('lastRefreshed', 9 * day)
  const renewing = Promise.all([setupTokenRefresher(), setupTokenRefresher()])
  // Lets the storage be reread and the request go out with token A before the sign-in changes.
  await vi.advanceTimersByTimeAsync(0)
  // `fetchTokens` compares the stored refresh token with the one it sent, so the late reply for A
  // is dropped.
  setStorage('refreshToken', 'B')
  await renewals.release({ token: 'late', refreshToken: 'late' })
  await renewing
  vi.useRealTimers()
  expect([renewals.sent, getStorage('token'), getStorage('refreshToken')]).toEqual([[{ token: 'A' }], 'token', 'B'])
})

test('requests new tokens again when the reply is lost', async () => {
  setStorage('refreshToken', 'A')
  const answers = [noReply, { token: 'new', refreshToken: 'B' }]
  answer(userApi.refreshToken, () => answers.shift())
  await setupTokenRefresher()
  expect([getStorage('token'), getStorage('refreshToken')]).toEqual(['new', 'B'])
})

test('chats start for the signed-in user, not for the owner of the stored token', async () => {
  setStorage('IMToken', JSON.stringify({ accid: '6', token: 'of 6' }))
  answer(userApi.getImToken, { code: 200, info: { accid: '7', token: 'of 7' } })
  await resumeChats()
  await resumeChats()
  const starts = vi.mocked(startChat).mock.calls
  // The stored token belongs to account 6, so one for 7 is requested. The second `resumeChats`
  // adds no start.
  expect(starts.map(([{ account, token }]) => [account, token])).toEqual([['7', 'of 7']])

  starts[0]?.[0].onWrongToken?.()
  await resumeChats()
  // `starts` is the mock's own list of calls, so it grows with later starts.
  expect(starts.length).toBe(2)

  // The backend doesn't answer the request for a new token, and then refuses it.
  vi.useFakeTimers()
  const requests = answer(userApi.getImToken, noReply)
  starts[1]?.[0].onWrongToken?.()
  await vi.advanceTimersByTimeAsync(40_000)
  expect(requests.length).toBeGreaterThan(1)
  answer(userApi.getImToken, fail(500, '系统繁忙'))
  await vi.advanceTimersByTimeAsync(20_000)
  answer(userApi.getImToken, { code: 200, info: { accid: '7', token: 'new' } })
  await vi.advanceTimersByTimeAsync(20_000)
  // Neither silence nor a refusal ended the retries: the token from the later answer was used for
  // a start.
  expect(starts.at(-1)?.[0].token).toBe('new')

  // The chat service rejects every token: retries in the background show no messages.
  answer(userApi.getImToken, fail(500, '系统繁忙'))
  starts.at(-1)?.[0].onWrongToken?.()
  await vi.advanceTimersByTimeAsync(20_000)
  starts.at(-1)?.[0].onWrongToken?.()
  await vi.advanceTimersByTimeAsync(0)
  vi.useRealTimers()
  expect(dialogs.toast).toBeUndefined()
})
