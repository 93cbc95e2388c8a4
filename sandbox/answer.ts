// What an area of the sandbox is made of: answers to operations, state, deeds of the other side, sockets.
import type { WebSocket } from 'ws'
import type { Method } from '@/serve/operation'

/** What an answer is registered by: an operation of `src/serve`, or a plain `{ method, path }` where the client has none. */
interface Address<Sent, Result, M extends Method> {
  readonly method: M
  readonly path: string
  readonly sent?: Sent
  readonly result?: Result
}

/** Fields of a GET travel in the address, so they arrive as texts. */
type AsSent<Sent, M> = M extends 'GET' ? { [Field in keyof Sent]: string } : Sent

type Data<Sent, M> = [Sent] extends [void]
  ? Record<string, unknown>
  : undefined extends Sent
    ? Partial<AsSent<NonNullable<Sent>, M>>
    : AsSent<Sent, M>

export interface Asked<SentData = Record<string, unknown>> {
  /** 0 when the request carries no valid token. */
  userId: number
  token: string
  /** What stands in the path for `:name`, behind a "?" too. */
  params: Record<string, string>
  data: SentData
  /** The server's clock in ms. */
  now: number
  /** Where the sandbox is reached, for addresses in replies. */
  origin: string
}

type Answer<Result> = Result | null | Said<Result> | Response

export interface Registered {
  method: Method
  path: string
  handler: (asked: Asked) => unknown
}

export const answers: Registered[] = []

/** The same for two addresses that reach the same answer, whatever they call their parameters. */
export const addressOf = ({ method, path }: { method: Method; path: string }) =>
  `${method} ${path.replace(/\?.*/, '').replace(/:\w+/g, ':')}`

/** The result becomes `data` of a successful envelope; a `Response` goes out as it is. */
export function answer<Sent, Result, M extends Method>(
  { method, path }: Address<Sent, Result, M>,
  handler: (asked: Asked<Data<Sent, M>>) => Answer<Result> | Promise<Answer<Result>>,
) {
  const address = addressOf({ method, path })
  if (answers.some((other) => addressOf(other) === address)) throw new Error(`${method} ${path} is answered twice`)
  answers.push({ method, path: path.replace(/\?.*/, ''), handler: handler as Registered['handler'] })
}

export class Said<Result> {
  constructor(
    readonly message: string,
    readonly data: Result,
  ) {}
}

/** A success with a message of its own, where the client shows it. */
export function say(message: string): Said<undefined>
export function say<Result>(message: string, data: Result): Said<Result>
export function say(message: string, data?: unknown) {
  return new Said(message, data)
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

/** Ends the answer with a business error. */
export function fail(resultCode: number, message: string, data?: unknown): never {
  throw new BusinessError(resultCode, message, data)
}

export class Refusal extends Error {
  constructor(readonly status: 403 | 404 | 429 | 500) {
    super(`HTTP ${status}`)
  }
}

/** Ends the answer with an HTTP status. */
export function refuse(status: Refusal['status']): never {
  throw new Refusal(status)
}

/** The page of a list that is asked for; operations differ in what they call it. */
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

/** The server's clock in ms; tests may shift it. */
export const now = () => Date.now() + offset

/** A time as the backend writes it: "YYYY-MM-DD HH:mm:ss" in China, wherever the sandbox runs. */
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

/** State of an area: a record, list, Map or Set that a reset fills with a fresh seed. */
export function state<T extends object>(seed: () => T): T {
  const value = seed()
  restorers.push(() => refill(value, seed()))
  return value
}

/** Now and after each reset, once the states registered so far have their seeds. */
export function fill(run: () => void) {
  run()
  restorers.push(run)
}

/** The value of a key, made when it is first asked for. */
export function take<Key, Value>(map: Map<Key, Value>, key: Key, create: () => Value): Value {
  const known = map.get(key)
  if (known !== undefined) return known
  const value = create()
  map.set(key, value)
  return value
}

const ids = state(() => ({ last: 1_000_000 }))

/** For whatever is new; the seeds have lower ones. */
export const nextId = () => (ids.last += 1)

/** Runs something after `ms` of real time, unless the sandbox is reset before. */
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

interface Deed<Fields> {
  /** Who does it. */
  userId: number
  data: Fields
  now: number
}

export const deeds = new Map<string, (deed: Deed<never>) => unknown>()

/** A deed of the other side, for tests and demonstrations: `POST /sandbox/act {"as": 10002, "do": "bid", …}`. */
export function act<Fields = Record<string, unknown>>(name: string, run: (deed: Deed<Fields>) => unknown) {
  if (deeds.has(name)) throw new Error(`the deed "${name}" is registered twice`)
  deeds.set(name, run)
}

interface Caller {
  /** 0 unless the address carries a valid `token`. */
  userId: number
  url: URL
}

export const sockets = new Map<string, (socket: WebSocket, caller: Caller) => void>()

export function onSocket(path: string, connect: (socket: WebSocket, caller: Caller) => void) {
  sockets.set(path, connect)
}
