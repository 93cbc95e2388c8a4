/*
 * Drives the foreground and error listeners with synthetic browser events and checks which
 * callbacks run. Both tests end their subscriptions, because the listeners outlive a test.
 */
import { expect, test, vi } from 'vitest'
import { MissingCode } from './codeFiles'
import { setAppCovered, onAppHide, onAppShow, onUncaughtError } from './system'

test('the app counts as returned when its tab is visible and no other app covers it', () => {
  const seen: string[] = []
  const stop = [onAppShow(() => seen.push('show')), onAppHide(() => seen.push('hide'))]
  const visibility = vi.spyOn(document, 'visibilityState', 'get')
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  // Covering alone gives 'hide'. The two tab changes after it add nothing, since a covered app
  // stays out of front, and uncovering gives 'show'.
  setAppCovered(true)
  turn('hidden')
  turn('visible')
  setAppCovered(false)
  expect(seen).toEqual(['hide', 'show'])
  for (const end of stop) end()
  turn('hidden')
  expect(seen).toHaveLength(2)
})

test('missing code is not reported as an error', () => {
  const heard = vi.fn()
  const stop = onUncaughtError(heard)
  const error = new MissingCode('/assets/index.css', false)
  const reject = (reason: Error) => {
    // Must be cancelable, or `preventDefault` would have no effect and `defaultPrevented` would
    // stay false.
    const rejection = Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason })
    window.dispatchEvent(rejection)
    return rejection.defaultPrevented
  }
  expect(reject(error)).toBe(true)
  expect(heard).not.toHaveBeenCalled()
  expect(reject(new Error('a fault'))).toBe(false)
  expect(heard).toHaveBeenCalledOnce()
  stop()
})
