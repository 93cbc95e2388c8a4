/*
 * Checks how dotted versions compare and which update the app is offered. Version records arrive
 * through a stubbed `fetch`, so `checkAppVersion()` runs its own request and choice.
 */
import { expect, test, vi } from 'vitest'
import { systemInfo } from '@/platform/system'
import { checkAppVersion, compareVersion } from './appVersion'

// Parts compare as numbers, so 10 beats 9, and absent parts count as 0.
test.each([
  ['1.10.0', '1.9.9', 1],
  ['2.0', '2.0.0', 0],
  [undefined, '1.0', -1],
])('%s against %s', (first, second, result) => {
  expect(compareVersion(first, second)).toBe(result)
})

const { appVersion } = systemInfo()

// A newer whole app wins over a newer resource package, so `updateWgt` appears only when
// `resourceVersion` alone is ahead.
test.each([
  [{ platformVersion: '99.0' }, { platformVersion: '99.0' }],
  [
    { lastForceVersion: '99.0', resourceVersion: '99.0' },
    { lastForceVersion: '99.0', resourceVersion: '99.0' },
  ],
  [
    { platformVersion: appVersion, resourceVersion: '99.0' },
    { platformVersion: appVersion, resourceVersion: '99.0', updateWgt: true },
  ],
  [{ platformVersion: appVersion }, undefined],
  [
    { lastForceVersion: null, platformVersion: null, resourceVersion: '99.0' },
    { lastForceVersion: null, platformVersion: null, resourceVersion: '99.0', updateWgt: true },
  ],
  [null, undefined],
])('the version record %j offers the update %j', async (data, update) => {
  vi.stubGlobal('fetch', async () => Response.json({ resultCode: 200, message: '', data }))
  expect(await checkAppVersion()).toEqual(update)
})
