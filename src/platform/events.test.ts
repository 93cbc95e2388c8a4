import { expect, test, vi } from 'vitest'
import { emit, on } from './events'

test('a listener removes only itself', () => {
  const heard = vi.fn()
  const stop = on('hasLoginOut', heard)
  on('hasLoginOut', heard)
  stop()
  stop()
  emit('hasLoginOut', 1)
  expect(heard).toHaveBeenCalledExactlyOnceWith(1)
})
