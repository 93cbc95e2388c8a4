// @vitest-environment node
import sharp from 'sharp'
import { beforeEach, expect, test } from 'vitest'
import { accountOfPhone, collector, createToken, requireUser } from './accounts'
import { answer, fail, state } from './answer'
import { createControls } from './controls'
import { createOperations, replyUnanswered } from './operations'
import { createPictures, signUpload } from './pictures'

/**
 * The factory builds a new array each time, so a reset can undo the `push` of the shelf handler.
 */
const shelf = state(() => ({ cards: ['a'] }))

// Registered before the fixed path on purpose, since the first test checks that this order doesn't
// matter.
answer({ method: 'GET', path: '/api/order/:orderNo' }, ({ params }) => `order ${params.orderNo}`)
answer({ method: 'GET', path: '/api/order/warehouseList' }, () => 'warehouse')
answer({ method: 'DELETE', path: '/api/order/warehouseList' }, ({ data }) => data)
// Overlaps with `/api/order/:orderNo` on `/api/order/all`, where the path whose fixed segment
// comes earlier should win.
answer({ method: 'GET', path: '/api/:area/all' }, ({ params }) => `all of ${params.area}`)
answer({ method: 'POST', path: '/api/me' }, (request) => requireUser(request).userId)
answer({ method: 'POST', path: '/api/shelf' }, () => shelf.cards.push('b'))
answer({ method: 'POST', path: '/pay/v1/full' }, () => fail(500, '已满'))

const operations = createOperations().notFound(replyUnanswered)
const controls = createControls(() => {})

/**
 * A GET request may not have a body, so `body` stays undefined unless one is given.
 */
async function ask(method: string, path: string, { body, token = '' }: { body?: object; token?: string } = {}) {
  const reply = await operations.request(path, {
    method,
    headers: { token, 'content-type': 'application/json' },
    body: body && JSON.stringify(body),
  })
  // Puts the HTTP status beside the fields of the reply, so a test can compare both at once. Error
  // replies must be JSON too.
  return { status: reply.status, ...(await reply.json()) }
}
const control = (name: string, body: object = {}) => controls.request(`/${name}`, { method: 'POST', body: JSON.stringify(body) })

// Returns the promise, so Vitest waits for the reset before it starts a test.
beforeEach(() => control('reset'))

test('a fixed path matches before a path with a parameter, regardless of the order of registration', async () => {
  expect((await ask('GET', '/api/order/warehouseList')).data).toBe('warehouse')
  expect((await ask('GET', '/api/order/17')).data).toBe('order 17')
  expect((await ask('GET', '/api/order/all')).data).toBe('order all')
  expect((await ask('DELETE', '/api/order/warehouseList', { body: { ids: [1] } })).data).toEqual({ ids: [1] })
})

test('the token identifies the user; an invalid one is answered with 403', async () => {
  const account = accountOfPhone('13800000001')
  // If the account didn't exist, the token would be undefined, `ask` would send an empty one, and
  // the next check would fail.
  const token = account && createToken(account)
  expect((await ask('POST', '/api/me', { token })).data).toBe(collector)
  // Contains the phone number of an existing account, which isn't enough to be accepted.
  expect((await ask('POST', '/api/me', { token: 'sandbox.13800000001.7' })).status).toBe(403)
  expect((await ask('POST', '/api/me')).status).toBe(403)
})

test('the exchange service returns `code` instead of `resultCode`', async () => {
  // The failure is in the body while the HTTP status stays 200. Comparing the whole reply also
  // proves that there is no `resultCode`.
  expect(await ask('POST', '/pay/v1/full')).toEqual({ status: 200, code: 500, message: '已满', data: null })
})

test('a fault applies to its number of requests, and a reset restores the sample data', async () => {
  await control('faults', { path: '/api/order/:orderNo', times: 2, resultCode: 801, message: '不可交易' })
  const codes = []
  // The requests run one after another, so the first two use up the fault and the third reaches
  // the handler.
  for (const n of [1, 2, 3]) codes.push((await ask('GET', `/api/order/${n}`)).resultCode)
  expect(codes).toEqual([801, 801, 200])

  // Without `times` the fault applies once: the next request to the shelf succeeds.
  await control('faults', { path: '/api/shelf', status: 500 })
  expect((await ask('POST', '/api/shelf')).status).toBe(500)
  // The handler must not run for a request that is answered by a fault, or 'b' would already be
  // here.
  expect(shelf.cards).toEqual(['a'])
  await ask('POST', '/api/shelf')
  expect(shelf.cards).toEqual(['a', 'b'])
  await control('reset')
  expect(shelf.cards).toEqual(['a'])
})

test('a fault can apply to a path prefix, with or without handlers, and to one user', async () => {
  const [account, other] = [accountOfPhone('13800000001'), accountOfPhone('13800000002')].map((one) => one && createToken(one))
  // Only requests that match both path and user use up the three times: the other user's request
  // and the one to `/pay` don't count. The third match is `/api/me`, so the last request gets the
  // usual 404.
  await control('faults', { path: '/api/*', times: 3, status: 502, userId: collector })
  expect((await ask('GET', '/api/order/1', { token: other })).status).toBe(200)
  expect((await ask('GET', '/api/order/1', { token: account })).status).toBe(502)
  expect((await ask('GET', '/api/nobody/answers', { token: account })).status).toBe(502)
  expect((await ask('POST', '/pay/v1/full', { token: account })).status).toBe(200)
  expect((await ask('POST', '/api/me', { token: account })).status).toBe(502)
  expect((await ask('GET', '/api/nobody/answers', { token: account })).status).toBe(404)
})

test('an uploaded picture is served cropped and resized as its URL says', async () => {
  const pictures = createPictures()
  const red = { create: { width: 400, height: 300, channels: 3, background: 'red' } } as const
  // Covers the right half with blue, so the colour shows whether the crop was applied.
  const photo = await sharp(red)
    .composite([{ input: { create: { ...red.create, width: 200, background: 'blue' } }, left: 200, top: 0 }])
    .jpeg()
    .toBuffer()
  const address = signUpload('http://localhost')
  expect((await pictures.request(address, { method: 'PUT', body: new Uint8Array(photo) })).status).toBe(200)
  // An address accepts a single upload, so the second is refused and the picture stays as it was.
  expect((await pictures.request(address, { method: 'PUT', body: 'again' })).status).toBe(403)

  // The key is the part of the address between the host and the query.
  const key = address.split('?')[0]?.split('com/')[1]
  expect(key).toMatch(/^userUpImage\//)
  // The client joins the steps in two ways.
  for (const process of [
    'image/crop,x_200,y_0,w_200,h_300%2Cimage/resize%2Cw_100%2Cm_lfit',
    'image/crop,x_200,y_0,w_200,h_300/resize,h_150,image/format,png',
  ]) {
    const reply = await pictures.request(`/oss/${key}?x-oss-process=${process}`)
    const { data, info } = await sharp(await reply.arrayBuffer())
      .raw()
      .toBuffer({ resolveWithObject: true })
    // The crop leaves 200 by 300. Width 100 halves it to 100 by 150, and so does height 150, so
    // both forms give the same size.
    expect([info.width, info.height]).toEqual([100, 150])
    // Index 2 is the blue value of the first pixel. Without the crop that pixel would be red, with
    // a value near 0; JPEG isn't exact, so 255 can't be expected.
    expect(data[2]).toBeGreaterThan(200)
  }
})
