// Building blocks for the areas of the sandbox: request handlers, state, actions of other users, sockets.
import type { WebSocket } from 'ws'
import type { Method } from '@/serve/operation'

/** The endpoint of a handler: an operation of `src/serve`, or a plain `{ method, path }` if the client has no operation for it. */
interface Endpoint<Sent, Result, M extends Method> {
  readonly method: M
  readonly path: string
  readonly sent?: Sent
  readonly result?: Result
}

/** Fields of a GET request are query parameters, so they arrive as strings. */
type AsSent<Sent, M> = M extends 'GET' ? { [Field in keyof Sent]: string } : Sent

type Data<Sent, M> = [Sent] extends [void]
  ? Record<string, unknown>
  : undefined extends Sent
    ? Partial<AsSent<NonNullable<Sent>, M>>
    : AsSent<Sent, M>

export interface ApiRequest<SentData = Record<string, unknown>> {
  /** 0 when the request carries no valid token. */
  userId: number
  token: string
  /** Path parameters (`:name`) and query parameters. */
  params: Record<string, string>
  data: SentData
  /** Server time in ms. */
  now: number
  /** Origin of the sandbox, for URLs in responses. */
  origin: string
}

type Answer<Result> = Result | null | SuccessWithMessage<Result> | Response

export interface Registered {
  method: Method
  path: string
  handler: (request: ApiRequest) => unknown
}

export const answers: Registered[] = []

/** Identifies an endpoint, regardless of the names of its parameters. */
export const endpointOf = ({ method, path }: { method: Method; path: string }) =>
  `${method} ${path.replace(/\?.*/, '').replace(/:\w+/g, ':')}`

/** Registers a request handler. Its result becomes the `data` of a successful response; a `Response` is sent unchanged. */
export function answer<Sent, Result, M extends Method>(
  { method, path }: Endpoint<Sent, Result, M>,
  handler: (request: ApiRequest<Data<Sent, M>>) => Answer<Result> | Promise<Answer<Result>>,
) {
  const endpoint = endpointOf({ method, path })
  if (answers.some((other) => endpointOf(other) === endpoint)) throw new Error(`${method} ${path} is answered twice`)
  answers.push({ method, path: path.replace(/\?.*/, ''), handler: handler as Registered['handler'] })
}

export class SuccessWithMessage<Result> {
  constructor(
    readonly message: string,
    readonly data: Result,
  ) {}
}

/** A success with its own message, for responses whose message the client shows. */
export function succeed(message: string): SuccessWithMessage<undefined>
export function succeed<Result>(message: string, data: Result): SuccessWithMessage<Result>
export function succeed(message: string, data?: unknown) {
  return new SuccessWithMessage(message, data)
}

export class BusinessError extends Error {
  constructor(
    readonly resultCode: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** Ends the request with a business error: HTTP 200 with another `resultCode`. */
export function fail(resultCode: number, message: string, data?: unknown): never {
  throw new BusinessError(resultCode, message, data)
}

export class Refusal extends Error {
  constructor(readonly status: 403 | 404 | 429 | 500) {
    super(`HTTP ${status}`)
  }
}

/** Ends the request with an HTTP error status. */
export function refuse(status: Refusal['status']): never {
  throw new Refusal(status)
}

/** Returns the requested page of a list. Operations name the page number `page` or `pageNumber`. */
export function cutPage<Row>(
  rows: Row[],
  { page, pageNumber, pageSize }: { page?: number | string; pageNumber?: number | string; pageSize?: number | string },
) {
  const size = Number(pageSize) || 10
  const start = (Number(page ?? pageNumber ?? 1) - 1) * size
  return rows.slice(start, start + size)
}

const restorers: (() => void)[] = []
let offset = 0
const timers = new Set<NodeJS.Timeout>()

/** Server time in ms. Tests can shift it. */
export const now = () => Date.now() + offset

/** The backend's time format: "YYYY-MM-DD HH:mm:ss" in China's time zone. */
export const timeText = (ms: number) => new Date(ms + 8 * 3_600_000).toISOString().slice(0, 19).replace('T', ' ')

export function shiftClock(by: number) {
  offset = by
}

function refill<T extends object>(target: T, source: T) {
  if (target instanceof Map && source instanceof Map) {
    target.clear()
    for (const [key, value] of source) target.set(key, value)
  } else if (target instanceof Set && source instanceof Set) {
    target.clear()
    for (const value of source) target.add(value)
  } else if (Array.isArray(target) && Array.isArray(source)) {
    target.splice(0, target.length, ...source)
  } else {
    for (const key of Object.keys(target)) Reflect.deleteProperty(target, key)
    Object.assign(target, source)
  }
}

/** State of an area: an object, array, Map or Set. `reset` restores its initial content. */
export function state<T extends object>(seed: () => T): T {
  const value = seed()
  restorers.push(() => refill(value, seed()))
  return value
}

/** Runs now and after each reset, to add sample data to the states registered before. */
export function addSamples(run: () => void) {
  run()
  restorers.push(run)
}

/** Returns the value of a key, and creates it if it is missing. */
export function getOrCreate<Key, Value>(map: Map<Key, Value>, key: Key, create: () => Value): Value {
  const known = map.get(key)
  if (known !== undefined) return known
  const value = create()
  map.set(key, value)
  return value
}

const ids = state(() => ({ last: 1_000_000 }))

/** Ids for new records. Sample data uses lower ones. */
export const nextId = () => (ids.last += 1)

/** Runs a function after `ms` of real time, unless the sandbox is reset before. */
export function later(ms: number, run: () => void) {
  const timer = setTimeout(() => {
    timers.delete(timer)
    run()
  }, ms)
  timers.add(timer.unref())
}

export function reset() {
  offset = 0
  for (const timer of timers) clearTimeout(timer)
  timers.clear()
  for (const restore of restorers) restore()
}

interface Action<Fields> {
  /** The user who performs the action. */
  userId: number
  data: Fields
  now: number
}

export const actions = new Map<string, (action: Action<never>) => unknown>()

/** Registers an action of another user, for tests and demonstrations: `POST /sandbox/act {"as": 10002, "do": "bid", …}`. */
export function act<Fields = Record<string, unknown>>(name: string, run: (action: Action<Fields>) => unknown) {
  if (actions.has(name)) throw new Error(`the action "${name}" is registered twice`)
  actions.set(name, run)
}

interface Caller {
  /** 0 unless the URL contains a valid `token`. */
  userId: number
  url: URL
}

export const sockets = new Map<string, (socket: WebSocket, caller: Caller) => void>()

export function onSocket(path: string, connect: (socket: WebSocket, caller: Caller) => void) {
  sockets.set(path, connect)
}
