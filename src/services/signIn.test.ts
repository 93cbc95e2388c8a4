/*
 * Drives sign-ins with prepared answers of the user api and reads the outcome from storage, the
 * stores and the last address opened. Navigation only records that address, and startChat is a
 * spy, so no real page or chat connection is involved. The signIn helper calls startSession before
 * finishSignIn, because the latter needs the stored token; tests about late replies call the steps
 * separately to put something between request and answer.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { kits } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { userApi, type LoginResult, type StoredUserInfo, type UserLabels } from '@/serve/user'
import { useSessionStore } from '@/store/session'
import { useUserStore } from '@/store/user'
import { answer, fail, hold, noReply, refuse, type Answer } from '@/test-answers'
import { finishSignIn, loadSignedInUser, resumeSignIn, startSession, type SignInPage } from './signIn'

/**
 * vi.mock is moved above the imports, so what its factories use must come from vi.hoisted to exist
 * in time.
 */
const stack = vi.hoisted(() => ({ top: '' }))
const moves = vi.hoisted(() => {
  const go = (path: string, query: Record<string, string> = {}) => {
    // filter(String) judges the query by its text, because a URLSearchParams object is truthy even
    // when empty. So the home page is recorded without a trailing "?".
    stack.top = [path, new URLSearchParams(query)].filter(String).join('?')
    // finishSignIn opens a captcha or resumes the chats only after a navigation that reports
    // success.
    return Promise.resolve(true)
  }
  return { open: go, replace: go, relaunch: go, switchTab: go }
})
const startChat = vi.hoisted(() => vi.fn(() => Promise.resolve()))

vi.mock('@/platform/im', async (original) => ({ ...(await original<object>()), startChat }))

vi.mock('@/platform/pages', () => ({
  appMoves: moves,
  // A route has neither the leading slash nor the query: "/pages/captcha/index?isLogin=true" gives
  // "pages/captcha/index".
  topPage: () => ({ route: stack.top.slice(1).split('?')[0], fullPath: stack.top }),
  tabBar: { setBadge() {} },
}))

const home = '/pages/appHome/index'

interface Way extends Partial<LoginResult> {
  from?: SignInPage
  user?: Answer<StoredUserInfo>
}

async function signIn(userId: number, { from = 'signIn', user = { userId }, ...result }: Way = {}) {
  answer(userApi.getUserInfo, user)
  answer(userApi.getImToken, { code: 200, info: { accid: String(userId), token: `chat-${userId}` } })
  startSession({ token: `token-${userId}`, ...result })
  await finishSignIn(moves as unknown as Moves, { from, phone: '13800000001', changeNameCount: result.changeNameCount })
}

beforeEach(() => {
  setActivePinia(createPinia())
  startChat.mockClear()
  answer(userApi.getUserLabel, { userLabels: [] })
  // curUserId outlives a sign-in, so without this a test could take its first user for a returning
  // one.
  for (const key of ['token', 'refreshToken', 'lastRefreshed', 'IMToken', 'userId', 'curUserId', 'applyList']) removeStorage(key)
})

test('removes the data of another account, and keeps that of the same one', async () => {
  await signIn(1, { refreshToken: 'refresh-1' })
  setStorage('lastRefreshed', 5)
  setStorage('applyList', ['application'])
  // Only the token goes. curUserId is still 1, so the next sign-in counts as the same account and
  // applyList stays.
  removeStorage('token')

  await signIn(1)
  expect(getStorage('applyList')).toEqual(['application'])

  // Now curUserId differs from the new id, which removes applyList. This result brings no refresh
  // token, so none may be left from account 1.
  await signIn(2)
  const keys = ['token', 'refreshToken', 'lastRefreshed', 'applyList', 'userId', 'curUserId', 'IMToken']
  expect(keys.map(getStorage)).toEqual(['token-2', undefined, undefined, undefined, 2, 2, '{"accid":"2","token":"chat-2"}'])
  expect(startChat).toHaveBeenLastCalledWith(expect.objectContaining({ account: '2', token: 'chat-2' }))
})

test('a user whose record loads late sees the chats that are already running', async () => {
  const chats = { 'p2p-9': { id: 'p2p-9', scene: 'p2p', to: '9', unread: 1, updateTime: 1 } }
  // The session list is filled while the user's id is still unknown, so it must be shown later,
  // once the record arrives.
  startChat.mockImplementationOnce(() => {
    Object.assign(kits, { $UIKitStore: { uiStore: { sessionList: Object.values(chats) } } })
    return Promise.resolve()
  })
  const asked = answer(userApi.getUserInfo, noReply)
  answer(userApi.getImToken, { code: 200, info: { accid: '3', token: 'chat-3' } })
  startSession({ token: 'token-3' })
  await finishSignIn(moves as unknown as Moves, { from: 'signIn', phone: '' })
  // finishSignIn asks a second time when the first request has no reply.
  expect(asked.length).toBeGreaterThan(1)

  answer(userApi.getUserInfo, { userId: 3 })
  // finishSignIn has started resumeSignIn without waiting for it, and that run may still be busy
  // with an unanswered request. Repeating the call until id 3 is stored makes the test independent
  // of that timing.
  await vi.waitFor(() => resumeSignIn().then(() => expect(getStorage('userId')).toBe(3)))
  delete kits.$UIKitStore
  // The count of 1 shows that the late record didn't start the chats again.
  expect([useSessionStore().orderedP2PSessions.map(({ id }) => id), startChat.mock.calls.length]).toEqual([['p2p-9'], 1])
})

// An id left from account 1 beside token-2 would mix two accounts. startSession removes it, and a
// failed load stores no other.
test('does not keep the previous user when the record of the new one cannot be loaded', async () => {
  await signIn(1)
  await signIn(2, { user: refuse(500) })
  expect([getStorage('token'), getStorage('userId')]).toEqual(['token-2', undefined])
})

// Only a successful reply without userLabels leads to the preferences page; a failed one leads
// home. For 429 the home page opens first and the captcha last, so the captcha is the address
// recorded. The nickname count may be text or a number, and from the nickname page itself a 1 no
// longer leads back there.
test.each<[name: string, reply: Answer<UserLabels>, from: SignInPage, changeNameCount: number | string, goal: string]>([
  ['preferences', { userLabels: [] }, 'signIn', 0, home],
  ['no preferences', {}, 'signIn', 0, '/pages/my/myPreference/firstPreferences/index'],
  ['preferences that could not be loaded', refuse(500), 'bindPhone', 0, home],
  ['a business error', fail(801), 'nickName', 1, home],
  ['too many requests', fail(429), 'signIn', 0, '/pages/captcha/index?isLogin=true&phone=13800000001'],
  ['a first nickname', {}, 'signIn', '1', '/pages/login/setNickName?phone=13800000001'],
])('goes on after %s', async (_, reply, from, changeNameCount, goal) => {
  answer(userApi.getUserLabel, reply)
  await signIn(1, { from, changeNameCount })
  expect(stack.top).toBe(goal)
})

test('ignores a late reply for an earlier sign-in', async () => {
  startSession({ token: 'token-1' })
  const info = hold(userApi.getUserInfo)
  void loadSignedInUser()
  // The load noted the earlier sign-in when it began, so its reply for user 1 no longer matches
  // and is dropped.
  startSession({ token: 'token-2' })
  await info.release({ userId: 1 })
  expect([getStorage('token'), getStorage('userId')]).toEqual(['token-2', undefined])
})

test('removes the data of the account when the server rejects the token', async () => {
  await signIn(1)
  useUserStore().setBlackAgentIds('3,4')
  answer(userApi.getAddressList, refuse(403))
  // An ordinary request, not part of signing in, is enough to end the session.
  await userApi.getAddressList()
  expect(useUserStore()).toMatchObject({ userConfig: {}, blackAgentIds: '' })
})

test('stays signed in when the last of several refused requests answers late', async () => {
  await signIn(1)
  answer(userApi.getAddressList, refuse(403))
  const refused = Array.from({ length: 5 }, () => userApi.getAddressList())
  // This sixth request is sent with the first sign-in but stays unanswered until the second one is
  // complete.
  const late = hold(userApi.getAddressList)
  void userApi.getAddressList()
  await Promise.all(refused)
  expect([stack.top, getStorage('token')]).toEqual(['/pages/login/index', undefined])

  await signIn(1)
  // Both sign-ins use the text token-1, so comparing tokens alone couldn't tell that this refusal
  // belongs to the earlier one.
  await late.release(refuse(403))
  expect([stack.top, getStorage('token')]).toEqual([home, 'token-1'])
})
