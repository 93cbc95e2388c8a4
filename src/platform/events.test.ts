/*
 * Registers one function twice: `on` wraps each registration, so stopping one twice spares the
 * other.
 */
import { expect, test, vi } from 'vitest'
import { emit, on } from './events'

test('a listener removes only itself', () => {
  const heard = vi.fn()
  const stop = on('refreshData', heard)
  on('refreshData', heard)
  stop()
  stop()
  emit('refreshData', 1)
  expect(heard).toHaveBeenCalledExactlyOnceWith(1)
})
