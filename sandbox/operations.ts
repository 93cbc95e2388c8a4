/*
 * Turns the registered answers into Hono routes and sends each request through one pipeline.
 * `reply` collects the input, logs it and asks for a fault, which can replace the handler's
 * outcome, withhold it or delay it. `runHandler` maps returned values and thrown errors to an
 * `Outcome`, so handlers need not know the response format. Requests without a handler take the
 * same path, so they are logged and can have faults too.
 */
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono, type Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import type { Method } from '@/serve/operation'
import { userOfToken } from './accounts'
import { answers, BusinessError, now, Refusal, refuse, SuccessWithMessage, type Registered } from './answer'
import type { ClientEnv } from './built'
import { logRequest, takeFault } from './controls'

/** Sort key that puts paths with parameters last: "/api/v2/order/warehouseList" must match before "/api/v2/order/:orderNo". */
const precisionOf = ({ path }: Registered) =>
  path
    .split('/')
    .map((segment) => Number(segment.startsWith(':')))
    .join('')

/**
 * An empty body becomes `{}`, and text that is not JSON reaches the handler as a plain string
 * instead of failing here.
 */
async function readBody(c: Context): Promise<unknown> {
  const type = c.req.header('content-type') ?? ''
  if (type.startsWith('multipart/') || type.startsWith('application/x-www-form-urlencoded')) return c.req.parseBody()
  const text = await c.req.text()
  if (!text) return {}
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * `body` is a `Response` if the handler has built its own. `status` then only serves the log.
 */
interface Outcome {
  status: number
  body: Record<string, unknown> | Response
}

/**
 * Business failures also travel with HTTP status 200. The client has to read `resultCode`.
 */
const envelope = (resultCode: number, message: string, data: unknown = null): Outcome => ({
  status: 200,
  body: { resultCode, message, data },
})

/**
 * Awaiting inside the `try` catches errors of both synchronous and asynchronous handlers. Only a
 * `Refusal` or an unexpected error changes the HTTP status.
 */
async function runHandler(run: () => unknown): Promise<Outcome> {
  try {
    const result = await run()
    if (result instanceof Response) return { status: result.status, body: result }
    return result instanceof SuccessWithMessage ? envelope(200, result.message, result.data) : envelope(200, '操作成功', result)
  } catch (error) {
    if (error instanceof BusinessError) return envelope(error.resultCode, error.message, error.data)
    if (error instanceof Refusal) return { status: error.status, body: { resultCode: error.status, message: '', data: null } }
    console.error(error)
    return { status: 500, body: { resultCode: 500, message: '', data: null } }
  }
}

/** The service of the exchange market names the field `code` instead of `resultCode`. */
const inExchangeForm = ({ resultCode, message, data }: Record<string, unknown>) => ({ code: resultCode, message, data })

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
/**
 * Never settles, so a request that gets it stays open until the client gives up.
 */
const never = new Promise<never>(() => {})

/** Breaks the connection after the headers. Without them, browsers would repeat the request by themselves. */
function breakOff({ env: { outgoing } }: Context<ClientEnv>) {
  // Announces two bytes but sends one, so the client sees a truncated body. Destroying the
  // connection in the callback lets the headers out first.
  outgoing.writeHead(200, { 'content-length': 2 }).write(' ', () => outgoing.destroy())
  return RESPONSE_ALREADY_SENT
}

async function reply(c: Context<ClientEnv>, { method, path, handler }: Registered) {
  // Joins repeated parameters: `?status=1&status=2` becomes `1,2`.
  const query = Object.fromEntries(Object.entries(c.req.queries()).map(([name, values]) => [name, values.join(',')]))
  const body = method === 'GET' ? undefined : await readBody(c)
  const token = c.req.header('token') ?? ''
  const userId = userOfToken(token)
  const logged = logRequest({ userId, method, path: c.req.path, query, body })
  const fault = takeFault(logged, path)

  const data = (method === 'GET' ? query : body) as Record<string, unknown>
  // Path parameters come last, so they win over query parameters of the same name.
  const request = { userId, token, params: { ...query, ...c.req.param() }, data, now: now(), origin: new URL(c.req.url).origin }
  const outcome: Outcome = fault?.status
    ? { status: fault.status, body: { resultCode: fault.status, message: fault.message ?? '', data: null } }
    : fault?.resultCode
      ? envelope(fault.resultCode, fault.message ?? '')
      : await runHandler(() => handler(request))

  // The handler has already run here unless the fault set a status or result code. Its changes
  // therefore persist although the client gets no answer.
  if (fault?.silent) return never
  if (fault?.lost) return breakOff(c)
  if (fault?.delay) await wait(fault.delay)
  logged.status = outcome.status
  if (outcome.body instanceof Response) return outcome.body
  logged.resultCode = Number(outcome.body.resultCode)
  return c.json(path.startsWith('/pay/v1/') ? inExchangeForm(outcome.body) : outcome.body, outcome.status as ContentfulStatusCode)
}

/** Routes for all registered handlers. Call it after loading the areas. */
export function createOperations() {
  // The first matching route answers, so the order matters: `/api/v2/order/warehouseList` has the
  // key 00000 and precedes `/api/v2/order/:orderNo` with 00001.
  const operations = new Hono<ClientEnv>()
  for (const registered of answers.toSorted((a, b) => precisionOf(a).localeCompare(precisionOf(b)))) {
    operations.on(registered.method, registered.path, (c) => reply(c, registered))
  }
  return operations
}

const reported = new Set<string>()

/** Handles requests without a handler: logs them, applies faults, and otherwise responds with 404. */
export function replyUnanswered(c: Context<ClientEnv>) {
  const { method, path } = c.req
  const name = `${method} ${path}`
  // Warns once per method and path. A fault with a status or result code skips this handler, and
  // so the warning.
  const handler = () => {
    if (!reported.has(name)) console.warn(`Nothing answers ${name}`)
    reported.add(name)
    return refuse(404)
  }
  return reply(c, { method: method as Method, path, handler })
}
