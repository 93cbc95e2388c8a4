/*
 * Runs the client and the simulated backend on one HTTP server. The port is opened first, because
 * vite's cache folder is named after the port that was really obtained; requests that arrive
 * meanwhile wait in a queue. The client and the areas then load in parallel, the routes are put
 * together, and the queue is run. WebSocket upgrades don't pass through the routes: they are
 * matched by path with the handlers in `sockets`.
 */
import { existsSync } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { WebSocketServer } from 'ws'
import { sampleAccounts, userOfToken } from './accounts'
import { sockets } from './answer'
import { loadAreas } from './areas'
import { serveBuilt, type ClientEnv, type ServeClient } from './built'
import { createControls, takeSocketFault } from './controls'
import { createOperations, replyUnanswered } from './operations'
import { createPictures } from './pictures'
import { createSite } from './site'

interface ServerOptions {
  /** The first port to try; 0 takes any free one. */
  port: number
  host?: string
  /** Folder of a built client. By default the sources are served with hot reload. */
  built?: string
}

/**
 * Lists all library files that pages import, for vite to prepare at the start. Otherwise vite would discover them when a
 * page is first opened, and reload the app.
 */
async function listLibraries(root: string) {
  const { dependencies } = JSON.parse(await readFile(`${root}package.json`, 'utf8')) as { dependencies: Record<string, string> }
  const parts = await readdir(`${root}node_modules/vant/es`)
  // Only parts with a style entry are kept, because vite couldn't resolve the path of a missing
  // one.
  const styles = parts
    .filter((part) => existsSync(`${root}node_modules/vant/es/${part}/style/index.mjs`))
    .map((part) => `vant/es/${part}/style/index`)
  // The bare name `vant` is replaced by `vant/es` and its style entries, the paths listed for vite
  // here.
  return [...Object.keys(dependencies).filter((name) => name !== 'vant'), 'vant/es', ...styles]
}

async function serveSources(server: Server, port: number): Promise<ServeClient> {
  const { createServer: createVite } = await import('vite')
  const root = fileURLToPath(new URL('..', import.meta.url))
  const vite = await createVite({
    root,
    // Parallel servers must not share a cache.
    cacheDir: `${root}.cache/vite-${port}`,
    server: { middlewareMode: true, ws: { server } },
    optimizeDeps: { include: await listLibraries(root) },
    clearScreen: false,
  })
  return (c) => {
    // Vite writes to Node's response itself. The returned marker tells the Hono adapter not to
    // send a second reply.
    vite.middlewares(c.env.incoming, c.env.outgoing)
    return RESPONSE_ALREADY_SENT
  }
}

function listen(server: Server, port: number, host: string): Promise<number> {
  return new Promise((resolve, reject) => {
    const onError = (error: NodeJS.ErrnoException) => {
      // `server.listen` registers its callback as a 'listening' listener. Without this line, the
      // callback of the failed attempt would also run once a later port succeeds.
      server.removeAllListeners('listening')
      if (error.code !== 'EADDRINUSE') return reject(error)
      console.warn(`Port ${port} is taken by another program; trying ${port + 1}`)
      // Resolving with the next attempt's promise passes on its result: if 8000 and 8001 are
      // taken, the caller gets 8002.
      resolve(listen(server, port + 1, host))
    }
    server.once('error', onError)
    server.listen(port, host, () => {
      // From here on, this handler must not treat a later server error as a failed start.
      server.off('error', onError)
      resolve((server.address() as AddressInfo).port)
    })
  })
}

function acceptSockets(server: Server) {
  const socketServer = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request, stream, head) => {
    // Vite's hot reload listens for upgrades on the same server, so its connections must be left
    // open for it here.
    if (request.headers['sec-websocket-protocol']?.startsWith('vite-')) return
    const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
    const connect = sockets.get(url.pathname)
    // The order matters: a simulated fault is asked for only if the path has a handler, so an
    // unknown path doesn't take one.
    if (!connect || takeSocketFault()) return stream.destroy()
    socketServer.handleUpgrade(request, stream, head, (socket) => {
      socket.on('error', () => socket.terminate())
      connect(socket, { userId: userOfToken(url.searchParams.get('token')), url })
    })
  })
  // Cuts all open connections. In silent mode they stay open but send nothing more, so the client
  // gets no close event and has to notice the silence itself.
  return (isSilent = false) => {
    for (const socket of socketServer.clients) {
      if (isSilent) socket.send = () => undefined
      else socket.terminate()
    }
  }
}

/** Serves client and sandbox at the same origin. */
export async function startServer({ port, host = '127.0.0.1', built }: ServerOptions) {
  // The server listens first, and queues requests until everything is loaded.
  let listener: ReturnType<typeof getRequestListener> | undefined
  const waiting: (() => void)[] = []
  const server = createServer((request, response) => {
    if (listener) void listener(request, response)
    else waiting.push(() => void listener?.(request, response))
  })
  const usedPort = await listen(server, port, host)
  const cutSockets = acceptSockets(server)

  const [serveClient] = await Promise.all([built ? serveBuilt(built) : serveSources(server, usedPort), loadAreas()])
  const app = new Hono<ClientEnv>()
  // Allows clients served from another origin, as in production.
  app.use(cors())
  app.route('/sandbox', createControls(cutSockets))
  app.route('/', createPictures())
  app.route('/', createSite())
  app.route('/', createOperations())
  // Unknown paths under the backend's prefixes get the backend's reply rather than a page of the
  // client, so `/api/x` goes to `replyUnanswered` and `/x` to the client.
  app.notFound((c) => (/^\/(api|search|pay|wx|sandbox)\//.test(c.req.path) ? replyUnanswered(c) : serveClient(c)))
  listener = getRequestListener(app.fetch)
  // `listener` must be set before this, because the queued functions read it only when they run.
  for (const run of waiting) run()
  return { url: `http://localhost:${usedPort}`, accounts: sampleAccounts }
}
