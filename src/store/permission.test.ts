/*
 * Runs `requstPermission` against a simulated phone: mocks decide what is granted and how the
 * permission dialog ends, and also play the trip to the settings and back.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import * as phone from '@/platform/phone'
import { setAppCovered } from '@/platform/system'
import { usePermissionStore } from './permission'

vi.mock('@/platform/phone', { spy: true })

/**
 * What `hasPermission` reports. The answers passed to `ask` don't change it, so CAMERA is
 * requested again in the second call.
 */
const granted = new Set<string>()

function ask(name: string, answer: Partial<phone.PermissionAnswer> = {}) {
  setActivePinia(createPinia())
  vi.mocked(phone.hasPermission).mockImplementation((one) => granted.has(one))
  vi.mocked(phone.requestPermission).mockResolvedValue({ granted: [], refused: [], refusedForGood: [], ...answer })
  return usePermissionStore().requstPermission(name)
}

test('returns true only when every requested permission is granted', async () => {
  expect(await ask('CAMERA', { granted: ['CAMERA'] })).toBe(true)
  expect(await ask('CAMERA,RECORD_AUDIO', { granted: ['CAMERA'], refused: ['RECORD_AUDIO'] })).toBe(false)
  // Names are compared as one text: the list has "CAMERA,RECORD_AUDIO", so this order finds no
  // explanation and rejects.
  await expect(ask('RECORD_AUDIO,CAMERA')).rejects.toBe(false)
})

test('a permission granted in the phone settings counts when the user returns', async () => {
  vi.mocked(phone.openAppSettings).mockImplementation(async () => {
    setAppCovered(true)
    setTimeout(() => {
      granted.add('CALL_PHONE')
      setAppCovered(false)
    })
    return true
  })
  // Not awaited yet: the promise can't settle before the question below is answered.
  const answer = ask('CALL_PHONE', { refusedForGood: ['CALL_PHONE'] })
  await vi.waitFor(() => expect(dialogs.questions[0]?.confirmText).toBe('立即设置'))
  dialogs.questions[0]?.answer(true)
  expect(await answer).toBe(true)
})
