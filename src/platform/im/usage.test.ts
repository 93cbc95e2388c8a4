/*
 * Checks, with a stubbed `navigator`, when `trackKitInit` sends a report and what the report
 * contains.
 */
import { expect, test, vi } from 'vitest'
import { settings } from '@/settings'
import { kits, type ChatClient } from './index'
import { trackKitInit } from './usage'

test('a screen is reported only with an app key and a report address', () => {
  const sendBeacon = vi.fn<(address: string, text: string) => boolean>(() => true)
  vi.stubGlobal('navigator', { sendBeacon })
  const start = (appkey: string, address: string) => {
    kits.$UIKitNIM = { options: { appkey }, version: '1.0.0' } as ChatClient
    Object.assign(settings, { kitReports: address })
    trackKitInit('ChatUIKit')
  }
  // The first two calls each lack one of the two values and must send nothing.
  start('app', '')
  start('', 'https://reports.example')
  start('app', 'https://reports.example')
  // Comparing the complete list of calls also proves that exactly one report was sent.
  expect(sendBeacon.mock.calls.map(([address, text]) => [address, JSON.parse(text)])).toEqual([
    [
      'https://reports.example',
      expect.objectContaining({ event: 'init', payload: {}, appKey: 'app', version: '1.1.0', component: 'ChatUIKit', imVersion: '1.0.0' }),
    ],
  ])
  vi.unstubAllGlobals()
})
