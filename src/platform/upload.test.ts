/*
 * Sends files through real requests to a local server that replies with what it received: method,
 * content type and body. The expectations therefore check what went over the network, not what was
 * passed to the upload functions.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { toLocalFile } from './localFiles'
import { putFile, uploadForm } from './upload'

let server: Server
let url: string
beforeAll(async () => {
  server = createServer(async (request, response) => {
    const parts: Buffer[] = []
    for await (const part of request) parts.push(part as Buffer)
    const seen = { method: request.method, body: Buffer.concat(parts).toString(), type: request.headers['content-type'] }
    // The server has another origin than the page, so the browser side reads the reply only with
    // these headers. A preflight gets the same answer.
    response
      .writeHead(200, { 'access-control-allow-origin': '*', 'access-control-allow-headers': '*', 'access-control-allow-methods': '*' })
      .end(JSON.stringify(seen))
  })
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve))
  url = `http://localhost:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  // Connections kept open would delay the closing of the server.
  server.closeAllConnections()
  server.close()
})

test('files are uploaded with their type, alone and in forms', async () => {
  const file = toLocalFile(new Blob(['abc'], { type: 'application/pdf' }), 'a.pdf')
  // The type passed as argument wins over the blob's own `application/pdf`. In a form, the file's
  // part keeps the blob's type.
  expect(await putFile(`${url}/x`, file, 'text/plain')).toEqual({ status: 200, body: { method: 'PUT', body: 'abc', type: 'text/plain' } })
  const { body } = await uploadForm(`${url}/x`, { file, name: 'file', fields: { key: 'k' } })
  expect(body).toMatchObject({
    method: 'POST',
    type: expect.stringContaining('multipart/form-data'),
    body: expect.stringMatching(/name="key"\s+k\s.*name="file".*application\/pdf\s+abc\s/s),
  })
})

test('photos are uploaded without metadata, alone and in forms', async () => {
  const photo = toLocalFile(
    new Blob([Uint8Array.of(0xff, 0xd8, 0xff, 0xfe, 0, 7), 'place', Uint8Array.of(0xff, 0xd9)], { type: 'image/jpeg' }),
    'a.jpg',
  )
  const replies = await Promise.all([putFile(`${url}/x`, photo, 'image/jpeg'), uploadForm(`${url}/x`, { file: photo, name: 'file' })])
  for (const { body } of replies) expect(body).not.toMatchObject({ body: expect.stringContaining('place') })
})
