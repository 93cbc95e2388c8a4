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
  /** After code 429 the caller opens the captcha: it knows the phone number, or has another page to open first. */
  ownCaptcha?: boolean
}

/** There was no reply. A few lists learn of it by code 500, which says nothing then. */
export const isUnanswered = (reply: ApiResponse<unknown> | undefined) => !reply || (reply.resultCode === 500 && !reply.message)

/** Asked too often, by the backend's word or by its server's: nobody has looked, and the captcha is open. */
export const isLimited = (reply: ApiResponse<unknown> | undefined) => reply?.resultCode === 429 || reply?.resultCode === 4290

/** The backend knows no such record any more. Only its words tell: other refusals have the same code. */
export const saysGone = (reply: ApiResponse<unknown> | undefined) =>
  reply?.resultCode !== 200 && /不存在|已被?删除/.test(reply?.message ?? '')

/** What a success brought, if anything; nothing for all else. */
export const dataOf = <Data>(reply: ApiResponse<Data> | undefined) => (reply?.resultCode === 200 ? reply.data : undefined)

declare const joined: unique symbol
/**
 * What replaces a record, or part of one, that others may have changed since the user saw it. Only `joinChange` makes it:
 * out of how the record stands now, and what the user has touched.
 */
export type Current<Body> = Body & { readonly [joined]: true }

/** What one call sends, worked out of the caller's argument. */
export interface CallParts<Sent> extends CallOptions {
  /** Fills `:name` in the path. */
  params?: Record<string, string | number>
  data?: Sent
}

/** An operation: what the client calls, and what the sandbox answers to. A call never rejects for what became of its request. */
export interface Operation<Arg, Result, Sent = Arg, M extends Method = Method> {
  (...args: undefined extends Arg ? [arg: Arg | undefined, loadOptions: LoadOptions] : [arg: Arg, loadOptions: LoadOptions]): Loaded<Result>
  /** `options` of one call go before those of the operation. */
  (...args: undefined extends Arg ? [arg?: Arg, options?: CallOptions] : [arg: Arg, options?: CallOptions]): Reply<Result>
  readonly method: M
  /** With `:name` where the caller's value goes. */
  readonly path: string
  /** Types only; never set. */
  readonly sent?: Sent
  readonly result?: Result
}

/** Writes into what a success has brought when it was asked for, by the phone's clock in ms. */
type Dating<Result> = (data: Result, askedAt: number) => void

interface Definition<Arg, Result, Sent> extends CallOptions {
  /** Only where the argument is not simply the record to send. */
  from?: (arg: Arg) => CallParts<Sent>
  date?: Dating<Result>
  /** Completes what a success has brought, before anybody reads it. */
  complete?: (data: Result) => void
}

/** What the client has refused it has dealt with; for callers it is one more code that is no success. */
function readRefusal(reason: unknown): ApiResponse<never> {
  if (!isRequestRejection(reason)) throw reason
  const { resultCode = 0, message = '' } = reason
  return { resultCode: resultCode === 200 ? 0 : resultCode, message }
}

async function ask<Result>(
  request: Parameters<typeof http>[0],
  ownCaptcha = false,
  { date, complete }: Definition<never, Result, never> = {},
): Reply<Result> {
  const askedAt = Date.now()
  const reply = await http<Result>(request).catch(readRefusal)
  if (request.method !== 'GET' && !request.hideLoading && !request.silent) noteUserChange()
  if (!reply) return undefined
  if (reply.resultCode === 429 && !ownCaptcha) openCaptcha()
  if (reply.resultCode === 200 && reply.data) {
    complete?.(reply.data)
    date?.(reply.data, askedAt)
  }
  // The backend leaves out what it has not, or says null.
  return { ...reply, message: reply.message ?? '', data: reply.data ?? undefined }
}

const define =
  <M extends Method>(method: M) =>
  <Arg = void, Result = unknown, Sent = Arg>(
    path: string,
    definition: Definition<Arg, Result, Sent> = {},
  ): Operation<Arg, Result, Sent, M> => {
    const { from, date, complete, ...options } = definition
    const call = (arg?: Arg, callOptions?: CallOptions) => {
      const { params = {}, data, ...own } = from ? from(arg as Arg) : ({ data: arg } as CallParts<Sent>)
      const url = path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(String(params[name] ?? '')))
      const { ownCaptcha, ...request } = { ...options, ...own, ...callOptions }
      return ask<Result>({ ...request, url, method, data: data as object | undefined }, ownCaptcha, { date, complete })
    }
    return Object.assign(call, { method, path }) as Operation<Arg, Result, Sent, M>
  }

export const get = define('GET')
export const post = define('POST')
export const put = define('PUT')
export const del = define('DELETE')
