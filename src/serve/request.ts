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

declare const attended: unique symbol

/**
 * What the backend answered. Only `resultCode` 200 is a success, and even then `data` may be missing.
 * Any other code is a refusal: the user has been told why, or stands at the captcha or the sign-in page.
 */
export interface ApiResponse<T> {
  resultCode: number
  message: string
  data?: T
  /** Never set. It keeps replies of operations that weren't told `LoadOptions` out of a `Loaded`. */
  readonly [attended]?: boolean
}

/** Nothing: there was no reply. What was asked for may have happened all the same. */
export type Reply<T> = Promise<ApiResponse<T> | undefined>

/** A reply for a page that shows loading and failure itself: its requests were told `LoadOptions`, or there were none. */
export type Loaded<T> = Promise<(ApiResponse<T> & { readonly [attended]?: undefined }) | undefined>

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'

export interface CallOptions {
  /** No loading indicator. Wins over `showMask`. */
  hideLoading?: boolean
  /** The loading indicator blocks touches. */
  showMask?: boolean
  /** Nobody has asked for it: there is no loading indicator, and a refusal says nothing and opens no captcha. */
  silent?: boolean
  /** In ms; 6000 when absent or 0. */
  timeout?: number
}

/** How a page's data are asked for. Whoever loads them hands it on to every operation. */
export interface LoadOptions {
  readonly hideLoading: true
  /** In the background. */
  readonly silent: boolean
}

/** The user waits, and the page itself shows that something is loading. */
export const pageOptions: LoadOptions = { hideLoading: true, silent: false }
export const silentOptions: LoadOptions = { hideLoading: true, silent: true }

export interface RequestOptions extends CallOptions {
  /** Path under the API base address, path parameters filled in. */
  url: string
  method: Method
  /** `isResolve: true` hands a business error back without a toast; it travels to the server like every other field. */
  data?: object
}

const noLoadingUrls = ['/api/v3/bidorder/chgOnListing']
const silentFeedback = ['v2/rec/feedback/order', 'v2/rec/feedback/group', 'v2/rec/feedback/batch']
const payment = ['api/v2/order/pay', 'api/v2/order/batchPayOrder']
const resolveOnFailUrls = [
  'search/getCardInfoByImg',
  'search/searchAuctionItem',
  '/api/v2/user/userPersonalConfig',
  '/api/v2/rec/order',
  '/search/cardListings',
]

const containsAny = (address: string, parts: string[]) => parts.some((part) => address.includes(part))

const rejections = new WeakSet<object>()

/** Rejections of this client have been dealt with already. */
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

/** The exchange market's service calls its result `code`; callers see one form. */
function readExchangeReply(body: unknown): ApiResponse<unknown> | undefined {
  if (typeof body !== 'object' || body === null || !('code' in body)) return undefined
  return { message: '', data: null, ...body, resultCode: Number(body.code) }
}

/** Who asked: the token alone does not tell two sign-ins apart where an account gets the same one again. */
export interface Sender {
  token: string
  signIn: unknown
  signOuts: number
}

let signOuts = 0

const isSignInOnTop = () => topPage()?.route === 'pages/login/index'

/**
 * An answer to a request that went out under an earlier sign-in says nothing about the present one,
 * and of several answers at once only the first restarts the sign-in page.
 */
function signOut(sender: Sender) {
  const stored = getStorage<string>('token') ?? ''
  if (sender.token !== stored || sender.signOuts !== signOuts) return
  signOuts += 1
  for (const key of signInKeys) removeStorage(key)
  if (stored) emit('signInEnded')
  if (!stored && isSignInOnTop()) return
  void appMoves.relaunch('/pages/login/index')
}

const renewalUrl = '/api/v2/user/token'
let renew = (_refused: Sender): Promise<boolean | undefined> => Promise.resolve(false)

/** How to get new tokens for a refused one. True: there are new ones; nothing: nobody knows. */
export const renewTokensBy = (way: typeof renew) => void (renew = way)

/** Parts of the address are missing, and the order waits for them. Only its words tell. */
export const refusesAddress = (reply: Pick<ApiResponse<unknown>, 'message'> | undefined) => reply?.message?.includes('地址') === true

const asksForSignIn = (message: string) => message.includes('请登录') || message.includes('无效token')

function settleBusinessError(address: string, { data, silent }: RequestOptions, body: ApiResponse<unknown>, sender: Sender) {
  const message = body.message ?? ''
  if (body.resultCode !== 801 && containsAny(address, silentFeedback)) return undefined
  if (address.includes('v2/order/postChgAddressCard')) return body
  if (containsAny(address, payment) && refusesAddress(body)) return body
  if (data && 'isResolve' in data && data.isResolve === true) return body
  // For whoever opens the captcha there.
  if (silent && body.resultCode === 429) return reject({ resultCode: 4290 })
  if (message && (!silent || asksForSignIn(message))) toast(message)
  if (!asksForSignIn(message)) return body
  signOut(sender)
  return reject(body)
}

/** A profile reply does not say whose it is. */
function addProfileId(url: string, { data }: ApiResponse<unknown>) {
  const id = /\/api\/v2\/userinfo\/(\d+)/.exec(url)?.[1]
  if (id && typeof data === 'object' && data !== null && 'nickName' in data && data.nickName) Object.assign(data, { userId: Number(id) })
}

function settleFailure(address: string, { silent }: RequestOptions, { body }: TransportError, sender: Sender) {
  if (body) {
    const message = isEnvelope(body) ? (body.message ?? '') : ''
    if (message && !silent) toast(message)
    if (message.includes('请登录')) signOut(sender)
    return reject(body)
  }
  return containsAny(address, resolveOnFailUrls) ? { resultCode: 500 } : undefined
}

/** Background requests wait until then: the backend has refused some for being too many. */
let pausedUntil = 0
on('captchaPassed', () => (pausedUntil = 0))

async function exchange(options: RequestOptions, isSecond = false): Promise<unknown> {
  const { url, method, data = {}, timeout } = options
  const address = settings.apiBase + url
  const sender: Sender = { token: getStorage<string>('token') ?? '', signIn: getStorage(signInKey), signOuts }
  let reply: Awaited<ReturnType<typeof sendRequest>>
  try {
    reply = await sendRequest({ url: address, method, data, headers: requestHeaders(sender.token), timeout: timeout || 6000 })
  } catch (error) {
    if (!(error instanceof TransportError)) throw error
    return settleFailure(address, options, error, sender)
  }
  const { status, body } = reply
  if (sender.token && (status === 403 || (isEnvelope(body) && body.resultCode !== 200 && asksForSignIn(body.message ?? '')))) {
    // Whoever wants to renew it goes on from here.
    if (url === renewalUrl) return reject(body)
    const isRenewed = !isSecond && (await renew(sender))
    if (isRenewed) return exchange(options, true)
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
    // Its message is shown after a success too: the pages have no text of their own.
    const exchangeReply = readExchangeReply(body)
    return exchangeReply && settleBusinessError(address, options, exchangeReply, sender)
  }
  if (body.resultCode !== 200) return settleBusinessError(address, options, body, sender)
  addProfileId(url, body)
  return body
}

/** A fault in `load` counts as no reply. The app's own listener reports it. */
export async function attempt<Answer>(load: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await load()
  } catch (error) {
    void Promise.reject(error)
    return undefined
  }
}

/** The one way to the backend. Settles once: an envelope, nothing, or a rejection that has been dealt with. */
export async function http<T>(options: RequestOptions): Reply<T> {
  if (options.silent && performance.now() < pausedUntil) return reject({ resultCode: 4290 })
  const isQuiet = options.silent || options.hideLoading || noLoadingUrls.includes(options.url)
  if (!isQuiet) showLoading('加载中...', { mask: options.showMask })
  try {
    return dropNulls((await exchange(options)) as ApiResponse<T> | undefined)
  } finally {
    if (!isQuiet) hideLoading()
  }
}
