/*
 * Runs `useAppUpdate` as in a browser, with the version check, app stores, restart and adverts
 * replaced by mocks. Storage isn't mocked, so a second `start()` finds the refusal or tried update
 * that the first one left there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { removeStorage } from '@/platform/storage'
import { checkAppVersion, type AppVersionInfo } from '@/utils/appVersion'
import { useAppUpdate } from './useAppUpdate'

/**
 * Vitest moves `vi.mock` above the imports, so values used by the factories must be hoisted too.
 */
const { restartApp, showHomePopups, opened } = vi.hoisted(() => ({ restartApp: vi.fn(), showHomePopups: vi.fn(), opened: [] as string[] }))
vi.mock('@/platform/pages', () => ({ usePage: () => ({}), topPage: vi.fn(), appMoves: {} }))
// As in a browser, which can't install packages.
vi.mock('@/platform/phone', () => ({ canInstall: false, installApp: vi.fn(), restartApp }))
vi.mock('@/platform/outside', () => ({
  // `push` returns the new length, so that part is always true: each address is recorded, but only
  // https ones open.
  openAppStore: (address: string) => Promise.resolve(opened.push(address) > 0 && address.startsWith('https:')),
  openOutside: () => true,
}))
vi.mock('@/services/homeAdverts', () => ({ showHomePopups }))
vi.mock('@/utils/appVersion', () => ({ checkAppVersion: vi.fn() }))

/**
 * `check` offers nothing if `is_silently` is missing, hence the default.
 */
const offer = (info: AppVersionInfo) =>
  vi.mocked(checkAppVersion).mockResolvedValue({ platformVersion: '2.0', is_silently: false, ...info })

/** Checks for updates as the app does after its start. */
async function start() {
  const update = useAppUpdate(7)
  await update.check(true)
  return update
}

beforeEach(() => {
  for (const key of ['triedUpdate', 'userLastRefuseTime']) removeStorage(key)
  vi.clearAllMocks()
  // Emptied in place, because the mock holds this same array.
  opened.length = 0
})

test('a forced update that failed in a browser can be closed; the next version is forced again', async () => {
  offer({ isMandatory: true, type: 'wgt', platform: 'android' })
  const first = await start()
  await first.update()
  expect([first.offer.value?.isMandatory, restartApp.mock.calls.length]).toEqual([true, 1])
  // The first `update()` stored the id "2.0 undefined". The same id is no longer forced, while
  // version 2.1 gives a new one.
  expect((await start()).offer.value?.isMandatory).toBe(false)
  offer({ isMandatory: true, type: 'wgt', platform: 'android', platformVersion: '2.1' })
  expect((await start()).offer.value?.isMandatory).toBe(true)
})

test('a refused update is offered later, unless forced; adverts still appear', async () => {
  offer({ platform: 'ios', platformUrl: 'itms-apps://tessaro' })
  const first = await start()
  await first.update()
  expect(opened).toEqual(['itms-apps://tessaro', expect.stringMatching(/^https:/)])
  first.close()
  expect(showHomePopups).toHaveBeenCalledTimes(1)
  // Still within the seven days, so `check` shows the adverts itself: the second call.
  expect([(await start()).offer.value, showHomePopups.mock.calls.length]).toEqual([undefined, 2])
  offer({ platform: 'ios', isMandatory: true, platformVersion: '2.1' })
  expect((await start()).offer.value?.isMandatory).toBe(true)
})
