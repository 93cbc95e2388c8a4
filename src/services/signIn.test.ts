import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { userApi, type LoginResult } from '@/serve/user'
import { finishSignIn, startSession, type SignInPage } from './signIn'

const stack = vi.hoisted(() => ({ top: '' }))
const startChat = vi.hoisted(() => vi.fn(() => Promise.resolve()))

vi.mock('@/platform/im', async (original) => ({ ...(await original<object>()), startChat }))

vi.mock('@/platform/pages', () => {
  const go = (path: string, query: Record<string, string> = {}) => {
    stack.top = [path, new URLSearchParams(query)].filter(String).join('?')
    return Promise.resolve()
  }
  return { open: go, replace: go, relaunch: go, switchTab: go, topPage: () => ({ route: stack.top.slice(1).split('?')[0], fullPath: stack.top }), tabBar: { setBadge() {} } }
})

// Answers by path; a number is an HTTP status.
const answers: Record<string, unknown> = {}

async function answerRequest(address: string | URL | Request) {
  const path = new URL(String(address), 'http://localhost').pathname
  const answer = await answers[path]
  return typeof answer === 'number' ? new Response('{}', { status: answer }) : Response.json({ resultCode: 200, message: '', ...(answer as object) })
}

const info = '/api/v1/user/info'
const imToken = '/api/v2/user/getImToken'
const labels = '/api/v2/rec/user/labels'

const home = '/pages/appHome/index'

interface Way extends Partial<LoginResult> {
  page?: SignInPage
  user?: unknown
}

async function signIn(userId: number, { page = 'signIn', user = { data: { userId } }, ...result }: Way = {}) {
  Object.assign(answers, {
    [info]: user,
    [imToken]: { data: { code: 200, info: { accid: String(userId), token: `chat-${userId}` } } },
  })
  startSession({ token: `token-${userId}`, ...result })
  await finishSignIn({ page, phone: '13800000001', changeNameCount: result.changeNameCount })
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.stubGlobal('fetch', answerRequest)
  startChat.mockClear()
  for (const key of Object.keys(answers)) delete answers[key]
  answers[labels] = { data: { userLabels: [] } }
  for (const key of ['token', 'refreshToken', 'lastRefreshed', 'IMToken', 'userId', 'curUserId', 'applyList']) removeStorage(key)
})

test('leaves nothing of another account, and keeps what belongs to the same one', async () => {
  await signIn(1, { refreshToken: 'refresh-1' })
  setStorage('lastRefreshed', 5)
  setStorage('applyList', ['application'])
  removeStorage('token')

  await signIn(1)
  expect(getStorage('applyList')).toEqual(['application'])

  await signIn(2)
  const keys = ['token', 'refreshToken', 'lastRefreshed', 'applyList', 'userId', 'curUserId', 'IMToken']
  expect(keys.map(getStorage)).toEqual(['token-2', undefined, undefined, undefined, 2, 2, '{"accid":"2","token":"chat-2"}'])
  expect(startChat).toHaveBeenLastCalledWith(expect.objectContaining({ account: '2', token: 'chat-2' }))
})

test('does not take the earlier user for the new one when their record cannot be read', async () => {
  await signIn(1)
  await signIn(2, { user: 500 })
  expect([getStorage('token'), getStorage('userId')]).toEqual(['token-2', undefined])
})

test.each<[name: string, answer: unknown, page: SignInPage, changeNameCount: number | string, goal: string]>([
  ['preferences', { data: { userLabels: [] } }, 'signIn', 0, home],
  ['no preferences', { data: {} }, 'signIn', 0, '/pages/my/myPreference/firstPreferences/index'],
  ['an unreadable answer', 500, 'bindPhone', 0, home],
  ['a business error', { resultCode: 801, message: '' }, 'nickName', 1, home],
  ['too many requests', { resultCode: 429, message: '' }, 'signIn', 0, '/pages/captcha/index?isLogin=true&phone=13800000001'],
  ['a first nickname', { data: {} }, 'signIn', '1', '/pages/login/setNickName?phone=13800000001'],
])('goes on after %s', async (_, answer, page, changeNameCount, goal) => {
  answers[labels] = answer
  await signIn(1, { page, changeNameCount })
  expect(stack.top).toBe(goal)
})

test('stays signed in when the last of several refused requests answers late', async () => {
  await signIn(1)
  let answerLate: (status: number) => void = () => undefined
  const address = '/api/v2/address'
  answers[address] = 403
  const refused = Array.from({ length: 5 }, () => userApi.getAddressList())
  answers[address] = new Promise((resolve) => (answerLate = resolve))
  const late = userApi.getAddressList()
  await Promise.allSettled(refused)
  expect([stack.top, getStorage('token')]).toEqual(['/pages/login/index', undefined])

  await signIn(1)
  answerLate(403)
  await late.catch(() => undefined)
  expect([stack.top, getStorage('token')]).toEqual([home, 'token-1'])
})
