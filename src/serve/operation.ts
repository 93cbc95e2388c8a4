import { openCaptcha } from '@/utils/captcha'
import { noteUserChange } from '@/utils/userChanges'
import {
  http,
  isRequestRejection,
  type ApiResponse,
  type LoadOptions,
  type CallOptions as RequestCallOptions,
  type Loaded,
  type Method,
  type Reply,
} from './request'

export type { ApiResponse, LoadOptions, Loaded, Method, Reply } from './request'

export interface CallOptions extends RequestCallOptions {
  /** The caller handles code 429 itself: the captcha may need a phone number, or must open only after another page. */
  ownCaptcha?: boolean
}

/** True when there was no reply. For a few URLs the request client then returns code 500 without a message. */
export const isUnanswered = (reply: ApiResponse<unknown> | undefined) => !reply || (reply.resultCode === 500 && !reply.message)

/** True when the request was refused for too many requests: 429 is the backend's code, 4290 the request client's own. */
export const isRateLimited = (reply: ApiResponse<unknown> | undefined) => reply?.resultCode === 429 || reply?.resultCode === 4290

/** True when the record no longer exists. Checks the message, because other errors have the same code. */
export const isNotFound = (reply: ApiResponse<unknown> | undefined) =>
  reply?.resultCode !== 200 && /不存在|已被?删除/.test(reply?.message ?? '')

/** Returns the data of a successful reply, else undefined. */
export const dataOf = <Data>(reply: ApiResponse<Data> | undefined) => (reply?.resultCode === 200 ? reply.data : undefined)

declare const merged: unique symbol
/**
 * A body that replaces a record, or part of one, which others may have changed since the user saw it.
 * `prepareUpdate` creates it by merging the user's changes into the record's current state.
 */
export type Current<Body> = Body & { readonly [merged]: true }

/** Path parameters, body and options of one call, derived from the caller's argument. */
export interface CallParts<Sent> extends CallOptions {
  /** Values for placeholders such as `:name` in the path. */
  params?: Record<string, string | number>
  data?: Sent
}

/** An operation of the backend. Its calls never reject because a request failed. The sandbox answers by `method` and `path`. */
export interface Operation<Arg, Result, Sent = Arg, M extends Method = Method> {
  (...args: undefined extends Arg ? [arg: Arg | undefined, loadOptions: LoadOptions] : [arg: Arg, loadOptions: LoadOptions]): Loaded<Result>
  /** `options` override the operation's own options. */
  (...args: undefined extends Arg ? [arg?: Arg, options?: CallOptions] : [arg: Arg, options?: CallOptions]): Reply<Result>
  readonly method: M
  /** May contain placeholders such as `:name`. */
  readonly path: string
  /** Only for type checks, like `result`; never set. */
  readonly sent?: Sent
  readonly result?: Result
}

/** Like `complete`, for data that depend on the time of the request. `askedAt`: that time, in ms by the device's clock. */
type CompleteWithTime<Result> = (data: Result, askedAt: number) => void

interface Definition<Arg, Result, Sent> extends CallOptions {
  /** Derives the request from the argument. Not needed when the argument is the request's body. */
  from?: (arg: Arg) => CallParts<Sent>
  completeWithTime?: CompleteWithTime<Result>
  /** Fills in missing values of received data. */
  complete?: (data: Result) => void
}

/** Turns a rejection that the request client has already handled into a reply with an error code. Rethrows all other errors. */
function toErrorReply(reason: unknown): ApiResponse<never> {
  if (!isRequestRejection(reason)) throw reason
  const { resultCode = 0, message = '' } = reason
  return { resultCode: resultCode === 200 ? 0 : resultCode, message }
}

async function send<Result>(
  request: Parameters<typeof http>[0],
  ownCaptcha = false,
  { completeWithTime, complete }: Definition<never, Result, never> = {},
): Reply<Result> {
  const askedAt = Date.now()
  const reply = await http<Result>(request).catch(toErrorReply)
  if (request.method !== 'GET' && !request.hideLoading && !request.silent) noteUserChange()
  if (!reply) return undefined
  if (reply.resultCode === 429 && !ownCaptcha) openCaptcha()
  if (reply.resultCode === 200 && reply.data) {
    complete?.(reply.data)
    completeWithTime?.(reply.data, askedAt)
  }
  // The backend omits missing values or sends null.
  return { ...reply, message: reply.message ?? '', data: reply.data ?? undefined }
}

const define =
  <M extends Method>(method: M) =>
  <Arg = void, Result = unknown, Sent = Arg>(
    path: string,
    definition: Definition<Arg, Result, Sent> = {},
  ): Operation<Arg, Result, Sent, M> => {
    const { from, completeWithTime, complete, ...options } = definition
    const call = (arg?: Arg, callOptions?: CallOptions) => {
      const { params = {}, data, ...argOptions } = from ? from(arg as Arg) : ({ data: arg } as CallParts<Sent>)
      const url = path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(String(params[name] ?? '')))
      const { ownCaptcha, ...request } = { ...options, ...argOptions, ...callOptions }
      return send<Result>({ ...request, url, method, data: data as object | undefined }, ownCaptcha, { completeWithTime, complete })
    }
    return Object.assign(call, { method, path }) as Operation<Arg, Result, Sent, M>
  }

export const get = define('GET')
export const post = define('POST')
export const put = define('PUT')
export const del = define('DELETE')
