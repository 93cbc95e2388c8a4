/*
 * Checks that tabs sharing one device storage don't overwrite each other's unsent items.
 */
import { expect, test, vi } from 'vitest'
import { asNumber, asRecord, or } from '../records'

/** Starts the app in a new tab, with empty memory. */
async function openTab() {
  // Without the reset, both imports would return the same modules, and the tabs would share one
  // memory.
  vi.resetModules()
  const [{ createOutbox }, { loadStorage, flushStorage }] = await Promise.all([import('./outbox'), import('../storage')])
  await loadStorage()
  return { flushStorage, ...createOutbox('unsent 5 ', asRecord({ time: or(asNumber, 0) }), ({ time }) => time) }
}

test('two tabs of one account keep the unsent items of both', async () => {
  const [one, other] = [await openTab(), await openTab()]
  other.put('written later', { time: 2 })
  one.put('written first', { time: 1 })
  one.put('sent', { time: 3 })
  one.remove('sent')
  await Promise.all([one.flushStorage(), other.flushStorage()])
  // A third tab knows only what was stored, so `timeOf` sets this order.
  expect((await openTab()).list()).toEqual([{ time: 1 }, { time: 2 }])
})
