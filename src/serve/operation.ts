import { http, type CallOptions, type Method, type Reply } from '@/utils/request'

export type { ApiResponse, CallOptions, Method, Reply } from '@/utils/request'

/** What one call sends, worked out of the caller's argument. */
export interface CallParts<Sent> extends CallOptions {
  /** Fills `:name` in the path. */
  params?: Record<string, string | number>
  data?: Sent
}

/** An operation: what the client calls, and what the sandbox answers to. */
export interface Operation<Arg, Result, Sent = Arg, M extends Method = Method> {
  /** `options` of one call go before those of the operation. */
  (...args: undefined extends Arg ? [arg?: Arg, options?: CallOptions] : [arg: Arg, options?: CallOptions]): Reply<Result>
  readonly method: M
  /** With `:name` where the caller's value goes. */
  readonly path: string
  /** Types only; never set. */
  readonly sent?: Sent
  readonly result?: Result
}

interface Definition<Arg, Sent> extends CallOptions {
  /** Only where the argument is not simply the record to send. */
  from?: (arg: Arg) => CallParts<Sent>
}

const define =
  <M extends Method>(method: M) =>
  <Arg = void, Result = unknown, Sent = Arg>(path: string, definition: Definition<Arg, Sent> = {}): Operation<Arg, Result, Sent, M> => {
    const { from, ...options } = definition
    const call = (arg?: Arg, callOptions?: CallOptions) => {
      const { params = {}, data, ...own } = from ? from(arg as Arg) : ({ data: arg } as CallParts<Sent>)
      const url = path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(String(params[name] ?? '')))
      return http<Result>({ ...options, ...own, ...callOptions, url, method, data: data as object | undefined })
    }
    return Object.assign(call, { method, path }) as Operation<Arg, Result, Sent, M>
  }

export const get = define('GET')
export const post = define('POST')
export const put = define('PUT')
export const del = define('DELETE')
