// @vitest-environment node
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { downloadFile, putBytes, sendRequest, TransportError } from './http'

let server: Server
let url: string
/** Ends the responses that are held back, by path. */
const held = new Map<string, () => void>()

beforeAll(async () => {
  server = createServer(async (request, response) => {
    // Never answers, so only the client's timeout can end the request.
    if (request.url === '/silent') return
    if (request.url?.startsWith('/held')) return void held.set(request.url, () => void response.end('{}'))
    if (request.url === '/gone') return void response.writeHead(404).end('gone')
    // Promises 100 bytes but breaks the connection after 4, so the body stays incomplete.
    if (request.url === '/cut') return void response.writeHead(200, { 'content-length': 100 }).write('half', () => request.socket.destroy())
    const parts: Buffer[] = []
    for await (const part of request) parts.push(part as Buffer)
    const seen = {
      method: request.method,
      url: decodeURIComponent(request.url ?? ''),
      body: Buffer.concat(parts).toString(),
      type: request.headers['content-type'],
    }
    const text = JSON.stringify(seen)
    // The length must count bytes, not characters: '银折' is two characters but six bytes, and a
    // shorter length would cut the JSON.
    response.writeHead(200, { 'content-length': Buffer.byteLength(text) }).end(text)
  })
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve))
  url = `http://localhost:${(server.address() as AddressInfo).port}`
})

afterAll(() => {
  // `close` alone would wait for requests that are still unanswered.
  server.closeAllConnections()
  server.close()
})

// The server decodes the address before it echoes it, so '&' and '#' appear bare here. Sent
// unencoded, '#' would start a fragment and the rest would never arrive.
test.each([
  ['GET', { a: 1, b: undefined, c: '银折 & #1', d: { e: [2] } }, { url: '/x?a=1&c=银折 & #1&d={"e":[2]}', body: '' }],
  ['GET', [1, 2], { url: '/x?0=1&1=2', body: '' }],
  ['GET', undefined, { url: '/x', body: '' }],
  ['POST', { a: undefined, b: 2 }, { url: '/x', body: '{"b":2}' }],
  ['DELETE', [5], { url: '/x', body: '[5]' }],
])('%s sends %j', async (method, data, sent) => {
  expect(await sendRequest({ url: `${url}/x`, method, data })).toMatchObject({ status: 200, body: { method, ...sent } })
})

test('error statuses count as responses; timeouts and broken connections are told apart', async () => {
  expect(await sendRequest({ url: `${url}/gone`, method: 'GET' })).toEqual({ status: 404, body: 'gone' })
  // Turns a rejection into a value, so that the error's fields can be compared.
  const failure = (path: string, timeout?: number) => sendRequest({ url: path, method: 'GET', timeout }).catch((error: unknown) => error)
  const late = await failure(`${url}/silent`, 20)
  expect(late).toBeInstanceOf(TransportError)
  expect(late).toMatchObject({ timedOut: true })
  expect(await failure(`${url}/cut`)).toMatchObject({ timedOut: false })
  expect(await failure('http://localhost:1')).toMatchObject({ timedOut: false })
})

test('requests wait for a free connection before their timeout starts, and those in the background go last', async () => {
  const results: string[] = []
  const send = (name: string, isBackground = false) =>
    void sendRequest({ url: `${url}/held/${name}`, method: 'GET', isBackground, timeout: 600 }).then(
      () => results.push(name),
      () => results.push(`${name} timed out`),
    )
  const arrival = (name: string) => vi.waitFor(() => expect([...held.keys()]).toContain(`/held/${name}`), 3000)
  // Background requests are asked for first, so the order of arrival below comes from priority and
  // not from age.
  for (const name of ['b1', 'b2', 'b3', 'b4', 'b5']) send(name, true)
  for (const name of ['u1', 'u2', 'u3']) send(name)
  await Promise.all(['b1', 'b2', 'b3', 'b4', 'u1', 'u2'].map(arrival))
  // Six of the eight have arrived: 'b5' and 'u3' wait, although two requests of the user's were
  // sent after four in the background.
  expect(held.size).toBe(6)
  held.get('/held/b1')?.()
  await arrival('u3')
  // The place that 'b1' freed went to 'u3', although 'b5' has waited longer.
  expect(held.size).toBe(7)
  // Nothing else is answered, so 'b5' gets a place only when another request times out after 600
  // ms.
  await arrival('b5')
  held.get('/held/b5')?.()
  await vi.waitFor(() => expect(results).toHaveLength(8), 3000)
  // 'b5' waited about as long as its own timeout and still succeeds, because its time began when
  // it was sent. The other six were never answered.
  expect(results.filter((name) => !name.includes('timed out'))).toEqual(['b1', 'b5'])
})

test('bytes are sent unchanged, with the given type', async () => {
  const { body } = await putBytes(`${url}/x`, new TextEncoder().encode('abc'), { 'Content-Type': 'image/jpeg' })
  expect(body).toMatchObject({ method: 'PUT', body: 'abc', type: 'image/jpeg' })
})

test('downloads report progress, and incomplete ones fail', async () => {
  const steps: { loaded: number; total: number }[] = []
  // The name comes from the last part of the path, decoded and without the query.
  const file = await downloadFile(`${url}/packages/%E5%8C%85.wgt?v=2`, { onProgress: (step) => steps.push(step) })
  expect(file.name).toBe('包.wgt')
  expect(steps.at(-1)).toEqual({ loaded: file.size, total: file.size })
  await expect(downloadFile(`${url}/cut`)).rejects.toBeInstanceOf(TransportError)
  // Unlike `sendRequest`, which resolves with a 404, a download treats it as a failure.
  await expect(downloadFile(`${url}/gone`)).rejects.toBeInstanceOf(TransportError)
})
