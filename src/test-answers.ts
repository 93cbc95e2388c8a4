import { setImmediate } from 'node:timers'
import { vi } from 'vitest'
import * as transport from '@/platform/http'
import type { Method } from '@/serve/operation'
import { settings } from '@/settings'

// Simulates the backend in unit tests. The request client runs as in the app; only the transport is replaced. Operations without
// an answer get no reply. Answers last for one test.

interface Address<Sent, Result> {
  readonly method: Method
  readonly path: string
  readonly sent?: Sent
  readonly result?: Result
}

/** A reply other than a success that contains only data. */
class OtherReply {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {}
}

/** A success with a message. */
export const say = (message: string, data?: unknown) => new OtherReply(200, { resultCode: 200, message, data })
/** A business error. */
export const fail = (resultCode: number, message = '') => new OtherReply(200, { resultCode, message })
/** A reply with an HTTP error status. */
export const refuse = (status: 403 | 404 | 429 | 500) => new OtherReply(status)
export const noReply = new OtherReply(0)

/** A record as data needs only the fields that matter to the test. */
export type Answer<Result> = Partial<Result> | OtherReply | undefined

/** The request's data, with the path's parameters as text. */
type Asked<Sent> = [Sent] extends [void] ? Record<string, string> : Sent

interface OperationHandler {
  pattern: RegExp
  handle: (data: object | undefined, params: object) => unknown
}

const handlers = new Map<string, OperationHandler>()

function listen() {
  if (vi.isMockFunction(transport.sendRequest)) return
  handlers.clear()
  vi.spyOn(transport, 'sendRequest').mockImplementation(async ({ method, url, data }) => {
    const address = `${method} ${url.slice(settings.apiBase.length)}`
    // Fixed paths take precedence over those with parameters, as in the backend.
    const handler = handlers.get(address) ?? [...handlers.values()].find(({ pattern }) => pattern.test(address))
    const found = handler ? await handler.handle(data, handler.pattern.exec(address)?.groups ?? {}) : noReply
    if (found === noReply) throw new transport.TransportError('no reply')
    return found instanceof OtherReply ? found : { status: 200, body: { resultCode: 200, message: '', data: found } }
  })
}

/**
 * Sets the reply of an operation: the data of a success, one of the replies above, or a function of the request.
 * Returns a list of the requests, to which later ones are added.
 */
export function answer<Sent, Result>(
  { method, path }: Address<Sent, Result>,
  reply?: Answer<Result> | ((sent: Asked<Sent>) => Answer<Result> | Promise<Answer<Result>>),
): Asked<Sent>[] {
  listen()
  const asked: Asked<Sent>[] = []
  const address = `${method} ${path}`
  handlers.set(address, {
    pattern: new RegExp(`^${address.replace(/[.?]/g, String.raw`\$&`).replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`),
    handle(data, params) {
      const sent = (path.includes(':') ? { ...params, ...data } : data) as Asked<Sent>
      asked.push(sent)
      return typeof reply === 'function' ? reply(sent) : reply
    },
  })
  return asked
}

/** Resolves when the app has processed all replies and has sent its next requests. Works with fake timers too. */
const untilIdle = () => new Promise<void>((rested) => void setImmediate(rested))

/** Delays the replies of an operation until the test releases them. */
export function hold<Sent, Result>(operation: Address<Sent, Result>) {
  const waiting: ((reply: Answer<Result>) => void)[] = []
  const sent = answer(operation, () => new Promise<Answer<Result>>((resolve) => waiting.push(resolve)))
  return {
    sent,
    /** Answers the oldest pending request, or the one at index `place`. Resolves when the app has processed the reply. */
    async release(reply?: Answer<Result>, place = 0) {
      await untilIdle()
      const [resolve] = waiting.splice(place, 1)
      if (!resolve) throw new Error(`No call of ${operation.path} waits`)
      resolve(reply)
      await untilIdle()
    },
  }
}
