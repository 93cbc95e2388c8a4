import { setImmediate } from 'node:timers'
import { vi } from 'vitest'
import * as transport from '@/platform/http'
import type { Method } from '@/serve/operation'
import { settings } from '@/settings'

// How unit tests play the backend. The request client works as in the app: only what would travel is played.
// What has no answer gets no reply, and answers last for one test.

interface Address<Sent, Result> {
  readonly method: Method
  readonly path: string
  readonly sent?: Sent
  readonly result?: Result
}

/** Anything but the plain data of a success. */
class Other {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {}
}

/** A success with a message. */
export const say = (message: string, data?: unknown) => new Other(200, { resultCode: 200, message, data })
/** A business error. */
export const fail = (resultCode: number, message = '') => new Other(200, { resultCode, message })
/** An HTTP status. */
export const refuse = (status: 403 | 404 | 429 | 500) => new Other(status)
export const noReply = new Other(0)

/** Of a record only the fields that matter to the test. */
export type Answer<Result> = Partial<Result> | Other | undefined

/** With what stands in the path for `:name`, as text. */
type Asked<Sent> = [Sent] extends [void] ? Record<string, string> : Sent

interface Player {
  pattern: RegExp
  play: (data: object | undefined, params: object) => unknown
}

const players = new Map<string, Player>()

function listen() {
  if (vi.isMockFunction(transport.sendRequest)) return
  players.clear()
  vi.spyOn(transport, 'sendRequest').mockImplementation(async ({ method, url, data }) => {
    const address = `${method} ${url.slice(settings.apiBase.length)}`
    // Fixed paths go before those with parameters, as in the backend.
    const player = players.get(address) ?? [...players.values()].find(({ pattern }) => pattern.test(address))
    const found = player ? await player.play(data, player.pattern.exec(address)?.groups ?? {}) : noReply
    if (found === noReply) throw new transport.TransportError('no reply')
    return found instanceof Other ? found : { status: 200, body: { resultCode: 200, message: '', data: found } }
  })
}

/**
 * Answers an operation: with the data of a success, with one of the above, or by a function of what was sent.
 * Returns the list of what is sent, which grows.
 */
export function answer<Sent, Result>(
  { method, path }: Address<Sent, Result>,
  reply?: Answer<Result> | ((sent: Asked<Sent>) => Answer<Result> | Promise<Answer<Result>>),
): Asked<Sent>[] {
  listen()
  const asked: Asked<Sent>[] = []
  const address = `${method} ${path}`
  players.set(address, {
    pattern: new RegExp(`^${address.replace(/[.?]/g, String.raw`\$&`).replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`),
    play(data, params) {
      const sent = (path.includes(':') ? { ...params, ...data } : data) as Asked<Sent>
      asked.push(sent)
      return typeof reply === 'function' ? reply(sent) : reply
    },
  })
  return asked
}

/** The app has dealt with all that has arrived, and has nothing left to send. A test's own clock does not hold it up. */
const rest = () => new Promise<void>((rested) => void setImmediate(rested))

/** Holds the replies of an operation back until the test releases them. */
export function hold<Sent, Result>(operation: Address<Sent, Result>) {
  const waiting: ((reply: Answer<Result>) => void)[] = []
  const sent = answer(operation, () => new Promise<Answer<Result>>((resolve) => waiting.push(resolve)))
  return {
    sent,
    /** Answers the oldest call that waits, or one behind it. Resolves when the app has dealt with the reply. */
    async release(reply?: Answer<Result>, place = 0) {
      await rest()
      const [resolve] = waiting.splice(place, 1)
      if (!resolve) throw new Error(`No call of ${operation.path} waits`)
      resolve(reply)
      await rest()
    },
  }
}
