/*
 * Saves one form three times through prepareUpdate, with `stored` as the backend's record. The
 * helper passes the same `before` each time, because earlier saves are remembered by that object.
 */
import { expect, test } from 'vitest'
import { prepareUpdate } from './prepareUpdate'

test('undoing a change after a lost reply is sent, and changes from the other phone stay', async () => {
  const before = { price: 279, title: '旧标题' }
  let stored = before
  async function save(price: number, { arrives = true } = {}) {
    const read = () => Promise.resolve({ resultCode: 200, message: '', data: stored })
    const sent = await prepareUpdate({
      before,
      read,
      toFields: (record) => record,
      editedFields: { ...before, price },
      toBody: (fields) => fields,
    })
    if (sent && arrives) stored = sent
    return sent?.price
  }
  expect(await save(10)).toBe(10)
  stored = { ...stored, title: '新标题' }
  // The price equals `before` again, so comparing those two alone would leave 10 stored. Replaying
  // the saved forms, 279 to 10 to 279, makes the undo count. The title is equal in all forms, so
  // the new one stays.
  expect(await save(279, { arrives: false })).toBe(279)
  expect(await save(279)).toBe(279)
  expect(stored).toEqual({ price: 279, title: '新标题' })
})
