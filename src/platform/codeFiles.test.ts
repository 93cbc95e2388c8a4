import { afterEach, expect, test, vi } from 'vitest'
import { loadCode, MissingCode } from './codeFiles'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const file = () => new Response('code', { headers: { 'content-type': 'text/javascript' } })
const startPage = () => new Response('<!doctype html>', { headers: { 'content-type': 'text/html' } })

function serve(...replies: (() => Response | undefined)[]) {
  vi.useFakeTimers()
  const asked = vi.fn(async () => {
    const reply = replies.length > 1 ? replies.shift()?.() : replies[0]?.()
    if (!reply) throw new TypeError('Failed to fetch')
    return reply
  })
  vi.stubGlobal('fetch', asked)
  return asked
}

async function tryLoad(name: string, load = vi.fn(async () => 'code')) {
  const outcome = loadCode(load, [name]).catch((error: unknown) => error)
  await vi.runAllTimersAsync()
  return { outcome: await outcome, loads: load.mock.calls.length }
}

test('code is imported only after it was fetched, and failed files are fetched again', async () => {
  const asked = serve(() => undefined)
  expect(await tryLoad('a.js')).toMatchObject({ outcome: { needsRestart: false }, loads: 0 })
  const before = asked.mock.calls.length
  serve(() => undefined, file)
  expect(await tryLoad('a.js')).toEqual({ outcome: 'code', loads: 1 })
  expect(before).toBeGreaterThan(1)
  const again = serve(() => undefined)
  expect(await tryLoad('a.js')).toEqual({ outcome: 'code', loads: 1 })
  expect(again).not.toHaveBeenCalled()
})

test.each([
  ['does not exist', 'b.js', () => new Response('', { status: 404 })],
  ['the server answers with the start page', 'c.js', startPage],
])('a restart is needed for a file that %s', async (_, name, reply) => {
  serve(reply)
  expect(await tryLoad(name)).toMatchObject({ outcome: { needsRestart: true }, loads: 0 })
})

test('a failed import counts as missing code, an error thrown by the code does not', async () => {
  serve(file)
  const refused = vi.fn(() => Promise.reject(new TypeError('Failed to fetch dynamically imported module: /d.js')))
  expect(await tryLoad('d.js', refused as never)).toMatchObject({ outcome: { needsRestart: true } })
  const fault = new TypeError('x is undefined')
  const { outcome } = await tryLoad('d.js', vi.fn(() => Promise.reject(fault)) as never)
  expect(outcome).toBe(fault)
  expect(outcome).not.toBeInstanceOf(MissingCode)
})
