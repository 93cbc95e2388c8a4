/*
 * Drives `http` with a mocked transport and mocked page moves, and checks how requests settle and
 * what they leave behind in storage, dialogs and navigation. A test prepares a reply with
 * `replyWith` or its own mock, sends through `ask`, and often folds the result and the toast into
 * one value with `outcomeOf`. Sign-in data is stored anew before each test, so the keys that
 * remain show whether the client signed out. The client's own state, such as the token renewal and
 * the pause after code 429, carries over from test to test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs, hideLoading, toast } from '@/platform/dialogs'
import { sendRequest, TransportError } from '@/platform/http'
import { appMoves, topPage } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { http, isRequestRejection, setTokenRenewal, type RequestOptions } from './request'

// The real `TransportError` has to stay, because `http` recognises a failed connection with
// `instanceof`.
vi.mock('@/platform/http', async (original) => ({ ...(await original<object>()), sendRequest: vi.fn() }))
vi.mock('@/platform/pages', () => ({ appMoves: { open: vi.fn(), relaunch: vi.fn() }, topPage: vi.fn() }))
vi.mock('@/platform/system', () => ({
  systemInfo: () => ({ appVersion: '1.9.1', platform: 'android', appVersionCode: 191, osVersion: '' }),
}))

const { open, relaunch } = appMoves
const signIn = { token: 'a', refreshToken: 'r', lastRefreshed: 1, userInfo: '{}', userCardInfo: {}, userId: 7 }
const keptSignInKeys = () => Object.keys(signIn).filter((key) => getStorage(key) !== undefined)

/** Makes this page the one on top. */
function showPage(fullPath: string) {
  // The route has neither the leading slash nor the query, the form that `http` compares with
  // 'pages/login/index'.
  vi.mocked(topPage).mockReturnValue({ route: fullPath.slice(1).replace(/\?.*/, ''), fullPath })
}

beforeEach(() => {
  for (const [key, value] of Object.entries(signIn)) setStorage(key, value)
  showPage('/pages/appHome/index')
  // The target is on top at once, so requests that are refused later already see it. The promise
  // never settles.
  vi.mocked(open).mockImplementation((target) => (showPage(target), new Promise(() => {})))
  vi.mocked(relaunch).mockImplementation((target) => (showPage(target), Promise.resolve(true)))
})

afterEach(() => {
  vi.mocked(sendRequest).mockReset()
  vi.mocked(open).mockReset()
  vi.mocked(relaunch).mockReset()
  // Dialog state is shared, so a toast left over from one test would show up in the next
  // `outcomeOf`.
  toast('')
  hideLoading()
})

const replyWith = (status: number, body: unknown) => vi.mocked(sendRequest).mockResolvedValue({ status, body })
const ask = (url: string, options: Partial<RequestOptions> = {}) => http({ url, method: 'POST', ...options })
const threeTimes = <T>(value: T) => [value, value, value]
/** How a request ended, and the toast that was shown. */
const outcomeOf = async (reply: Promise<unknown>) => ({
  ...(await reply.then(
    (resolved) => ({ resolved }),
    (rejected: unknown) => ({ rejected }),
  )),
  toast: dialogs.toast?.text,
})

const refused = { resultCode: 500, message: '余额不足' }
/**
 * Contains 地址, which `isAddressMissing` looks for. `refused` has the same code without that word,
 * so a payment refused with it does show a toast.
 */
const wrongAddress = { resultCode: 500, message: '请先选择地址' }
const notForSale = { resultCode: 801, message: '卡片不可交易' }
const feedback = '/api/v2/rec/feedback/batch'
const isResolve = { data: { isResolve: true } }

test.each<[string, number, unknown, string, Partial<RequestOptions>, { resolved: unknown; toast?: string }]>([
  [
    'a success',
    200,
    { resultCode: 200, message: 'ok', data: [1] },
    '/api/x',
    {},
    { resolved: { resultCode: 200, message: 'ok', data: [1] } },
  ],
  ['a business error', 200, refused, '/api/x', {}, { resolved: refused, toast: '余额不足' }],
  ['a business error without a message', 200, { resultCode: 500 }, '/api/x', {}, { resolved: { resultCode: 500 } }],
  [
    'a business error with `isResolve`',
    200,
    { resultCode: 500, message: '请登录' },
    '/api/x',
    isResolve,
    { resolved: { resultCode: 500, message: '请登录' } },
  ],
  ['a feedback error', 200, refused, feedback, {}, { resolved: undefined }],
  ['a feedback error with code 801', 200, notForSale, feedback, {}, { resolved: notForSale, toast: '卡片不可交易' }],
  ['a refused address change', 200, refused, '/api/v2/order/postChgAddressCard', {}, { resolved: refused }],
  ['a payment without an address', 200, wrongAddress, '/api/v2/order/pay', {}, { resolved: wrongAddress }],
  ['a refused payment', 200, refused, '/api/v2/order/batchPayOrder', {}, { resolved: refused, toast: '余额不足' }],
  ['a reply without `resultCode`', 200, '<html>', '/api/x', {}, { resolved: undefined }],
  ['HTTP status 404', 404, refused, '/api/x', {}, { resolved: undefined }],
  ['HTTP status 500', 500, refused, '/api/x', {}, { resolved: undefined }],
  [
    'a success of the exchange market',
    200,
    { code: 200, message: '发布成功', data: 7 },
    '/pay/v1/x',
    {},
    { resolved: { code: 200, resultCode: 200, message: '发布成功', data: 7 }, toast: '发布成功' },
  ],
])('%s (%i)', async (_, status, body, url, options, outcome) => {
  replyWith(status, body)
  // Rows that leave out `toast` expect none: the default comes first and the row's own value
  // overrides it.
  expect(await outcomeOf(ask(url, options))).toEqual({ toast: undefined, ...outcome })
  // Holds even for the `isResolve` row, whose message asks for a sign-in: the body is returned
  // before `signOut` is reached.
  expect(keptSignInKeys()).toHaveLength(6)
})

// The first URL matches the entry 'search/searchAuctionItem' as a substring and gets a made-up
// code 500. The second matches no entry and resolves with undefined.
test.each([
  ['/search/searchAuctionItemV2', { resultCode: 500 }],
  ['/api/v2/address', undefined],
])('a lost connection on %s', async (url, resolved) => {
  vi.mocked(sendRequest).mockRejectedValue(new TransportError('no connection'))
  expect(await outcomeOf(ask(url))).toEqual({ resolved, toast: undefined })
})

test('the timeout is 6 seconds by default, and headers name the app and its platform', async () => {
  replyWith(200, { resultCode: 200 })
  // Without a stored token, the headers expected below need no token entry.
  removeStorage('token')
  for (const timeout of [undefined, 0, 15_000]) await ask('/api/x', { timeout })
  const sent = vi.mocked(sendRequest).mock.calls.map(([request]) => request)
  expect(sent.map(({ timeout }) => timeout)).toEqual([6000, 6000, 15_000])
  expect(sent[0]?.headers).toEqual({ 'content-type': 'application/json', appVersion: '1.9.1', platform: 'android', appVersionCode: '191' })
})

// The URL without an indicator is compared as a whole, so adding `?a=1` brings the indicator back.
test.each<[string, Partial<RequestOptions>, { mask: boolean } | undefined]>([
  ['/api/x', {}, { mask: false }],
  ['/api/x', { showMask: true }, { mask: true }],
  ['/api/x', { showMask: true, hideLoading: true }, undefined],
  ['/api/v3/bidorder/chgOnListing', {}, undefined],
  ['/api/v3/bidorder/chgOnListing?a=1', {}, { mask: false }],
])('%s with %o shows the loading indicator: %o', async (url, options, loading) => {
  replyWith(200, { resultCode: 200 })
  const reply = ask(url, options)
  // Read before the reply is awaited: `http` shows the indicator synchronously, and hides it again
  // once the request has settled.
  expect(dialogs.loading && { mask: dialogs.loading.mask }).toEqual(loading)
  await reply
  expect(dialogs.loading).toBeUndefined()
})

test('only profiles get the user id from the path', async () => {
  // Takes a new `data` object per call, because the client writes `userId` into the object it
  // receives.
  const profileOf = async (url: string, data: object) => {
    replyWith(200, { resultCode: 200, data })
    return (await ask(url))?.data
  }
  expect(await profileOf('/api/v2/userinfo/12345', { nickName: '林远' })).toEqual({ nickName: '林远', userId: 12345 })
  expect(await profileOf('/api/v2/userinfo/12345', {})).toEqual({})
  expect(await profileOf('/api/v2/userinfo/impression/12345', { nickName: '林远' })).toEqual({ nickName: '林远' })
})

test('several refused requests sign out once, and all reject with an error that is already handled', async () => {
  const body = { message: 'expired' }
  replyWith(403, body)
  // The three requests start with the same token and sign-out count. The first `signOut` changes
  // both, so the other two no longer match and do nothing.
  const outcomes = await Promise.all(['/a', '/b', '/c'].map((url) => outcomeOf(ask(url))))
  expect(outcomes).toEqual(threeTimes({ rejected: body, toast: undefined }))
  // The rejection reason is the reply body itself, which the client has registered as handled.
  expect(isRequestRejection(body)).toBe(true)
  expect(keptSignInKeys()).toEqual([])
  expect(relaunch).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
})

test('a refused request of an earlier sign-in does not end the current one', async () => {
  replyWith(403, {})
  // The token 'a' is read before `ask` returns, so the sign-in can change while this request is
  // under way.
  const late = ask('/a')
  removeStorage('token')
  setStorage('token', 'b')
  await outcomeOf(late)
  expect(keptSignInKeys()).toHaveLength(6)
  expect(relaunch).not.toHaveBeenCalled()
})

test('a refused token is renewed and the request repeated; the user is signed out only if the renewal is refused', async () => {
  // Refuses token 'a' on any URL, and otherwise echoes the token, which shows what the repeated
  // request was sent with.
  vi.mocked(sendRequest).mockImplementation(async ({ headers }) =>
    headers?.token === 'a' ? { status: 403, body: {} } : { status: 200, body: { resultCode: 200, data: headers?.token } },
  )
  setTokenRenewal(async () => {
    // A refused renewal must not wait for another renewal.
    await outcomeOf(ask('/api/v2/user/token'))
    setStorage('token', 'b')
    return true
  })
  expect((await ask('/a'))?.data).toBe('b')

  setStorage('token', 'a')
  // Undefined means that the renewal got no reply. That doesn't prove the token invalid, so the
  // user stays signed in.
  setTokenRenewal(() => Promise.resolve(undefined))
  expect(await outcomeOf(ask('/a'))).toEqual({ resolved: undefined, toast: undefined })
  expect(keptSignInKeys()).toHaveLength(6)

  // Also the client's initial behaviour, so the sign-out tests that follow still see a refused
  // renewal.
  setTokenRenewal(() => Promise.resolve(false))
  await outcomeOf(ask('/a'))
  expect(keptSignInKeys()).toEqual([])
  expect(relaunch).toHaveBeenCalledOnce()
})

// The message decides, not code 416: it only has to contain 请登录 or 无效token.
test.each(['请登录后再试', '无效token'])('the message "%s" is shown and signs out', async (message) => {
  replyWith(200, { resultCode: 416, message })
  expect(await outcomeOf(ask('/a'))).toEqual({ rejected: { resultCode: 416, message }, toast: message })
  expect(keptSignInKeys()).toEqual([])
  expect(relaunch).toHaveBeenCalledOnce()
})

// Leaves background requests paused for 60 seconds or until `captchaPassed`; a `silent` request in
// a later test would be rejected unsent.
test('too many requests open one captcha', async () => {
  replyWith(429, {})
  const outcomes = await Promise.all(['/a', '/b', '/c'].map((url) => outcomeOf(ask(url))))
  expect(outcomes).toEqual(threeTimes({ rejected: { resultCode: 4290 }, toast: undefined }))
  // `http` calls `openCaptcha` for each of the three replies, so this also covers the merging done
  // there.
  expect(open).toHaveBeenCalledOnce()
})

test('null fields are removed from records, but null entries stay in lists', async () => {
  replyWith(200, { resultCode: 200, message: '', data: { list: [{ player: null, rc: 0 }, null] } })
  // `toStrictEqual` is needed because `toEqual` would also accept `player: undefined`. The 0 in
  // `rc` shows that other falsy values stay.
  expect(await ask('/api/list')).toStrictEqual({ resultCode: 200, message: '', data: { list: [{ rc: 0 }, null] } })
})
