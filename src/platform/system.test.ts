import { expect, test, vi } from 'vitest'
import { coverApp, onAppHide, onAppShow } from './system'

test('the app returns once, when neither its tab is hidden nor another app covers it', () => {
  const seen: string[] = []
  const stop = [onAppShow(() => seen.push('show')), onAppHide(() => seen.push('hide'))]
  const visibility = vi.spyOn(document, 'visibilityState', 'get')
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  coverApp(true)
  turn('hidden')
  turn('visible')
  coverApp(false)
  expect(seen).toEqual(['hide', 'show'])
  for (const end of stop) end()
  turn('hidden')
  expect(seen).toHaveLength(2)
})
