import { expect, test, vi } from 'vitest'
import { appConfig } from '@/settings'
import { deviceOf, isStored } from './device'
import { configureWeChat } from './wechat'

test.each([
  ['Mozilla/5.0 (Linux; Android 14; V2309A) MicroMessenger/8.0', true, false],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605', false, true],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15)', false, false],
])('%s', (agent, isInWeChat, staysOnPage) => {
  const device = deviceOf(agent)
  expect([device.isInWeChat, device.openUrl === '#', device.downloadUrl.includes('apps.apple.com')]).toEqual([
    isInWeChat,
    staysOnPage,
    staysOnPage,
  ])
})

// The slash that `isStored` adds after the store's address decides the last row: without it, a
// longer host name that begins with the store's name would match.
test.each([
  ['https://store.example.com', 'https://store.example.com/a.jpg', true],
  ['https://example.com/store', 'https://example.com/store/a.jpg', true],
  ['https://store.example.com', 'https://store.example.com.example.org/a.jpg', false],
])('the store %s contains %s: %s', (oss, address, expected) => {
  vi.spyOn(appConfig, 'oss', 'get').mockReturnValue(oss)
  expect(isStored(address)).toBe(expected)
})

test('a rejected signature is requested again once, and not read from the cookie again', async () => {
  document.cookie = `WXSignature=${encodeURIComponent(JSON.stringify({ appid: 'old' }))}`
  const configured: unknown[] = []
  // `configureWeChat` puts its own handler here through `error`. The fake `config` calls it at
  // once, so the handler must be registered before `config` runs.
  let refuse: (problem: { errMsg: string }) => void = () => undefined
  globalThis.wx = {
    config: ({ appId }: { appId?: string }) => {
      configured.push(appId)
      refuse({ errMsg: 'config:invalid signature' })
    },
    ready: () => undefined,
    error: (run) => (refuse = run),
    updateAppMessageShareData: () => undefined,
    updateTimelineShareData: () => undefined,
  }
  const told = vi.fn<() => void>()
  vi.stubGlobal('alert', told)
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ data: { appid: 'new' } }))
  await configureWeChat({ title: '', desc: '', imgUrl: '' })
  // The second attempt is started without being awaited, so the first promise settles before the
  // new signature is used.
  await vi.waitUntil(() => configured.length === 2)
  // Both attempts are refused, which gives two alerts. Only the second fetches, because the first
  // found its signature in the cookie.
  expect([configured, told.mock.calls.length, fetched.mock.calls.length]).toEqual([['old', 'new'], 2, 1])
})
