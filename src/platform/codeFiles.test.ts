/*
 * Checks how code files are fetched, retried and given up, using a stubbed fetch and fake timers
 * so that long pauses pass at once. Most cases look at the outcome of loadCode and at how often
 * the import ran. The module remembers downloaded files between tests, so a test needs a file name
 * of its own unless it builds on an earlier attempt.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { loadCode, MissingCode } from './codeFiles'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const file = () => new Response('code', { headers: { 'content-type': 'text/javascript' } })
const startPage = () => new Response('<!doctype html>', { headers: { 'content-type': 'text/html' } })

/**
 * Gives the replies in turn and then repeats the last one. An undefined reply stands for a lost
 * connection. Replies are functions because the body of a Response can be read only once.
 */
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
  // The rejection is turned into a value before the timers run, so it is never unhandled. Awaiting
  // loadCode right here would hang, since its pauses wait for the fake clock.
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
  // The finished download is remembered, so the dead connection doesn't matter. The one load is
  // the import of this call.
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

test('a download that stands still is given up and later started anew, a slow one is not', async () => {
  vi.useFakeTimers()
  // Settles only when the signal aborts it, as a connection does that has gone silent.
  const neverReplies = vi.fn(
    (_: string, { signal }: RequestInit) => new Promise((_resolve, reject) => void signal?.addEventListener('abort', reject)),
  )
  vi.stubGlobal('fetch', neverReplies)
  expect(await tryLoad('e.js')).toMatchObject({ outcome: { needsRestart: false }, loads: 0 })

  // Five parts and the end arrive 8 seconds apart. That takes 48 seconds in all, but no single gap
  // reaches the limit of 10 seconds.
  let parts = 5
  const pull = (body: ReadableStreamDefaultController) =>
    new Promise<void>((resolve) => void setTimeout(() => resolve(parts-- > 0 ? body.enqueue(new Uint8Array(1)) : body.close()), 8000))
  const slow = vi.fn(async (_: string, { signal }: RequestInit) => {
    // The stubbed fetch doesn't tie the signal to the body, so the stream has to fail on abort
    // itself. Otherwise a download aborted by mistake would still look complete.
    const body = new ReadableStream({ pull, start: (control) => signal?.addEventListener('abort', () => control.error('aborted')) })
    return new Response(body, { headers: { 'content-type': 'text/javascript' } })
  })
  vi.stubGlobal('fetch', slow)
  expect(await tryLoad('e.js')).toEqual({ outcome: 'code', loads: 1 })
  expect(slow).toHaveBeenCalledOnce()
})

test('a failed import counts as missing code, an error thrown by the code does not', async () => {
  serve(file)
  // loadCode recognises a failed import by a TypeError with "import" in its message. The fault
  // below is a TypeError too, but lacks that word and must come through as the same object.
  const refused = vi.fn(() => Promise.reject(new TypeError('Failed to fetch dynamically imported module: /d.js')))
  expect(await tryLoad('d.js', refused as never)).toMatchObject({ outcome: { needsRestart: true } })
  const fault = new TypeError('x is undefined')
  const { outcome } = await tryLoad('d.js', vi.fn(() => Promise.reject(fault)) as never)
  expect(outcome).toBe(fault)
  expect(outcome).not.toBeInstanceOf(MissingCode)
})
