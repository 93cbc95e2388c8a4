import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { emit, on } from '@/platform/events'
import { sendRequest, TransportError } from '@/platform/http'
import { appMoves, topPage } from '@/platform/pages'
import { getStorage, removeStorage, signInKey } from '@/platform/storage'
import { settings } from '@/settings'
import { signInKeys } from '@/utils/account'
import { openCaptcha } from '@/utils/captcha'
import { dropNulls } from '@/platform/records'
import { requestHeaders } from '@/utils/requestHeaders'

declare const withoutLoadOptions: unique symbol

/**
 * A reply of the backend. Only `resultCode` 200 is a success, and even then `data` may be missing.
 * For most errors the request client has already shown a toast, or opened the captcha or the sign-in page.
 */
export interface ApiResponse<T> {
  resultCode: number
  message: string
  data?: T
  /** Never set. Makes the compiler refuse a reply as `Loaded` when the operation was called without `LoadOptions`. */
  readonly [withoutLoadOptions]?: boolean
}

/** Resolves with undefined when there was no reply. The backend may still have carried out the request. */
export type Reply<T> = Promise<ApiResponse<T> | undefined>

/** A reply for a page that shows loading and errors itself: the operation was called with `LoadOptions`, or not at all. */
export type Loaded<T> = Promise<(ApiResponse<T> & { readonly [withoutLoadOptions]?: undefined }) | undefined>

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'

export interface CallOptions {
  /** Hides the loading indicator, even with `showMask`. */
  hideLoading?: boolean
  /** The loading indicator blocks touches. */
  showMask?: boolean
  /** A background request: no loading indicator, no captcha, and no error toast unless the user has to sign in again. */
  silent?: boolean
  /** In ms; 6000 when absent or 0. */
  timeout?: number
}

/** Options for loading a page's data. Loaders pass them on to every operation that they call. */
export interface LoadOptions {
  readonly hideLoading: true
  /** True for a background refresh. */
  readonly silent: boolean
}

/** For data that the user is waiting for. The page shows its own loading state. */
export const pageOptions: LoadOptions = { hideLoading: true, silent: false }
export const silentOptions: LoadOptions = { hideLoading: true, silent: true }

export interface RequestOptions extends CallOptions {
  /** Path below the API base URL, with path parameters filled in. */
  url: string
  method: Method
  /** With `isResolve: true` a business error is returned without a toast. The field is also sent to the server. */
  data?: object
}

const noLoadingUrls = ['/api/v3/bidorder/chgOnListing']
const silentFeedbackUrls = ['v2/rec/feedback/order', 'v2/rec/feedback/group', 'v2/rec/feedback/batch']
const paymentUrls = ['api/v2/order/pay', 'api/v2/order/batchPayOrder']
const resolveOnFailUrls = [
  'search/getCardInfoByImg',
  'search/searchAuctionItem',
  '/api/v2/user/userPersonalConfig',
  '/api/v2/rec/order',
  '/search/cardListings',
]

const containsAny = (address: string, parts: string[]) => parts.some((part) => address.includes(part))

const rejections = new WeakSet<object>()

/** True for rejections by this client, which has already handled them. */
export const isRequestRejection = (reason: unknown): reason is Partial<ApiResponse<unknown>> =>
  typeof reason === 'object' && reason !== null && rejections.has(reason)

function reject(body: unknown): Promise<never> {
  const reason = typeof body === 'object' && body !== null ? body : { resultCode: 0, message: '' }
  rejections.add(reason)
  return Promise.reject(reason)
}

function isEnvelope(body: unknown): body is ApiResponse<unknown> {
  return typeof body === 'object' && body !== null && 'resultCode' in body
}

/** Converts a reply of the exchange market, which has `code` in place of `resultCode`. */
function readExchangeReply(body: unknown): ApiResponse<unknown> | undefined {
  if (typeof body !== 'object' || body === null || !('code' in body)) return undefined
  return { message: '', data: null, ...body, resultCode: Number(body.code) }
}

/** The sign-in that sent a request. The token alone isn't enough: an account may get the same token again. */
export interface Sender {
  token: string
  signIn: unknown
  signOutCount: number
}

let signOutCount = 0

const isSignInOnTop = () => topPage()?.route === 'pages/login/index'

/**
 * Signs out after a refused request. Does nothing when the request belongs to an earlier sign-in,
 * or when another refused request has already signed out.
 */
function signOut(sender: Sender) {
  const stored = getStorage<string>('token') ?? ''
  if (sender.token !== stored || sender.signOutCount !== signOutCount) return
  signOutCount += 1
  for (const key of signInKeys) removeStorage(key)
  if (stored) emit('signInEnded')
  if (!stored && isSignInOnTop()) return
  void appMoves.relaunch('/pages/login/index')
}

const renewalUrl = '/api/v2/user/token'
let renewTokens = (_refused: Sender): Promise<boolean | undefined> => Promise.resolve(false)

/** Sets how a refused token is renewed. The function resolves with undefined when the renewal got no reply. */
export const setTokenRenewal = (renewal: typeof renewTokens) => void (renewTokens = renewal)

/** True when the shipping address was refused: incomplete, or deleted. Checks the message, because other errors have the same code. */
export const isAddressMissing = (reply: Pick<ApiResponse<unknown>, 'message'> | undefined) => reply?.message?.includes('地址') === true

const asksForSignIn = (message: string) => message.includes('请登录') || message.includes('无效token')

function handleBusinessError(address: string, { data, silent }: RequestOptions, body: ApiResponse<unknown>, sender: Sender) {
  const message = body.message ?? ''
  if (body.resultCode !== 801 && containsAny(address, silentFeedbackUrls)) return undefined
  if (address.includes('v2/order/postChgAddressCard')) return body
  if (containsAny(address, paymentUrls) && isAddressMissing(body)) return body
  if (data && 'isResolve' in data && data.isResolve === true) return body
  // Code 429 would make `operation.ts` open the captcha.
  if (silent && body.resultCode === 429) return reject({ resultCode: 4290 })
  if (message && (!silent || asksForSignIn(message))) toast(message)
  if (!asksForSignIn(message)) return body
  signOut(sender)
  return reject(body)
}

/** Adds the user's id from the URL to a profile, because the reply has none. */
function addProfileId(url: string, { data }: ApiResponse<unknown>) {
  const id = /\/api\/v2\/userinfo\/(\d+)/.exec(url)?.[1]
  if (id && typeof data === 'object' && data !== null && 'nickName' in data && data.nickName) Object.assign(data, { userId: Number(id) })
}

function handleTransportError(address: string, { silent }: RequestOptions, { body }: TransportError, sender: Sender) {
  if (body) {
    const message = isEnvelope(body) ? (body.message ?? '') : ''
    if (message && !silent) toast(message)
    if (message.includes('请登录')) signOut(sender)
    return reject(body)
  }
  return containsAny(address, resolveOnFailUrls) ? { resultCode: 500 } : undefined
}

/** Background requests are rejected until this time (`performance.now()`), after the backend has reported too many requests. */
let pausedUntil = 0
on('captchaPassed', () => (pausedUntil = 0))

async function sendAuthorized(options: RequestOptions, isRetry = false): Promise<unknown> {
  const { url, method, data = {}, timeout, silent: isBackground } = options
  const address = settings.apiBase + url
  const sender: Sender = { token: getStorage<string>('token') ?? '', signIn: getStorage(signInKey), signOutCount }
  let reply: Awaited<ReturnType<typeof sendRequest>>
  try {
    reply = await sendRequest({ url: address, method, data, headers: requestHeaders(sender.token), timeout: timeout || 6000, isBackground })
  } catch (error) {
    if (!(error instanceof TransportError)) throw error
    return handleTransportError(address, options, error, sender)
  }
  const { status, body } = reply
  if (sender.token && (status === 403 || (isEnvelope(body) && body.resultCode !== 200 && asksForSignIn(body.message ?? '')))) {
    // A refused renewal must not start another renewal.
    if (url === renewalUrl) return reject(body)
    const isRenewed = !isRetry && (await renewTokens(sender))
    if (isRenewed) return sendAuthorized(options, true)
    if (isRenewed === undefined) return undefined
  }
  if (status === 403) {
    signOut(sender)
    return reject(body)
  }
  if (status === 429 || (isEnvelope(body) && body.resultCode === 429)) pausedUntil = performance.now() + 60_000
  if (status === 429) {
    if (topPage() && !options.silent) openCaptcha()
    return reject({ resultCode: 4290 })
  }
  if (status !== 200) return undefined
  if (!isEnvelope(body)) {
    // Shows the exchange market's message after a success too: the pages have no text of their own.
    const exchangeReply = readExchangeReply(body)
    return exchangeReply && handleBusinessError(address, options, exchangeReply, sender)
  }
  if (body.resultCode !== 200) return handleBusinessError(address, options, body, sender)
  addProfileId(url, body)
  return body
}

/** Resolves with undefined when `load` fails, as if there was no reply. The app's global error handler still reports the error. */
export async function attempt<Answer>(load: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await load()
  } catch (error) {
    void Promise.reject(error)
    return undefined
  }
}

/**
 * Sends a request to the backend. Resolves with undefined when there was no reply.
 * Rejections with `isRequestRejection` have already been handled, for example by a toast.
 */
export async function http<T>(options: RequestOptions): Reply<T> {
  if (options.silent && performance.now() < pausedUntil) return reject({ resultCode: 4290 })
  const isQuiet = options.silent || options.hideLoading || noLoadingUrls.includes(options.url)
  if (!isQuiet) showLoading('加载中...', { mask: options.showMask })
  try {
    return dropNulls((await sendAuthorized(options)) as ApiResponse<T> | undefined)
  } finally {
    if (!isQuiet) hideLoading()
  }
}
