import { Hono } from 'hono'
import { actions, now, reset, shiftClock } from './answer'

export interface LoggedRequest {
  n: number
  time: number
  userId: number
  method: string
  path: string
  query: Record<string, string>
  body: unknown
  status?: number
  resultCode?: number
}

export interface Fault {
  /** Path of the request or of its handler, a prefix such as "/api/*", or "socket" for all sockets. */
  path: string
  method?: string
  /** Limits the fault to requests of this user. */
  userId?: number
  /** Number of requests that fail. Default: one request; for sockets, all until the faults are cleared. */
  times?: number
  status?: number
  resultCode?: number
  message?: string
  /** The request is processed, but the response never arrives. For sockets: the open ones stay open, but deliver nothing more. */
  silent?: boolean
  /** The request is processed, but the connection breaks during the response. */
  lost?: boolean
  /** Delay before the response, in ms. */
  delay?: number
}

const keptRequests = 5000
let requests: LoggedRequest[] = []
let count = 0
let faults: Fault[] = []

export function logRequest(request: Omit<LoggedRequest, 'n' | 'time'>): LoggedRequest {
  const logged = { n: (count += 1), time: now(), ...request }
  requests.push(logged)
  if (requests.length > 2 * keptRequests) requests = requests.slice(-keptRequests)
  return logged
}

const matchesPath = (place: string, path: string) => (place.endsWith('*') ? path.startsWith(place.slice(0, -1)) : path === place)

/** Returns the fault for a request, and counts it as used. `registered`: path of the handler. */
export function takeFault({ method, path, userId }: LoggedRequest, registered: string): Fault | undefined {
  const fault = faults.find(
    (one) =>
      (matchesPath(one.path, path) || one.path === registered) &&
      (!one.method || one.method.toUpperCase() === method) &&
      (one.userId === undefined || one.userId === userId),
  )
  if (!fault) return undefined
  fault.times = (fault.times ?? 1) - 1
  if (fault.times <= 0) faults = faults.filter((other) => other !== fault)
  return fault
}

/** True if a fault refuses the new socket. Counts the fault as used. */
export function takeSocketFault(): boolean {
  const fault = faults.find(({ path }) => path === 'socket')
  if (!fault) return false
  if (fault.times !== undefined && (fault.times -= 1) <= 0) faults = faults.filter((other) => other !== fault)
  return true
}

/** Endpoints under `/sandbox` that control the sandbox. `cutSockets` closes all sockets, or only mutes them. */
export function createControls(cutSockets: (isSilent?: boolean) => void) {
  const controls = new Hono()
  controls.onError((error, c) => c.json({ error: String(error) }, 400))
  controls.post('/reset', (c) => {
    faults = []
    requests = []
    reset()
    cutSockets()
    return c.json({ now: now() })
  })
  controls.get('/requests', (c) => {
    const since = Number(c.req.query('since') ?? 0)
    return c.json(requests.filter(({ n }) => n > since))
  })
  controls.post('/faults', async (c) => {
    const fault = await c.req.json<Partial<Fault>>()
    const isMute = fault.path === 'socket' && fault.silent
    if (!fault.path) faults = []
    else if (!isMute) faults.push({ ...fault, path: fault.path })
    if (fault.path === 'socket') cutSockets(isMute)
    return c.json(faults)
  })
  controls.post('/clock', async (c) => {
    shiftClock((await c.req.json<{ offset?: number }>()).offset ?? 0)
    return c.json({ now: now() })
  })
  controls.post('/act', async (c) => {
    const { as = 0, do: name = '', ...data } = await c.req.json<{ as?: number; do?: string }>()
    const run = actions.get(name)
    if (!run) return c.json({ error: `There is no action "${name}"; there are: ${[...actions.keys()].join(', ')}` }, 404)
    return c.json((await run({ userId: Number(as), data: data as never, now: now() })) ?? null)
  })
  return controls
}
