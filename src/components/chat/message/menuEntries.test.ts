/*
 * Checks which entries `menuEntries` offers for own and received messages of several types, with
 * and without the right to recall.
 */
import { expect, test } from 'vitest'
import type { IMMessage } from '@/platform/im'
import { menuEntries } from './menuEntries'

const justSent = { canRecall: true }

// Columns: name, type, flow, attachment, expected entries. `toEqual` compares the order too, so
// moving a line in the table of `menuEntries` can break a case with two entries.
test.each([
  ['an own text', 'text', 'out', {}, ['copy']],
  ['an own text that was just sent', 'text', 'out', justSent, ['copy', 'recall']],
  ['the other side’s text', 'text', 'in', {}, ['copy', 'reply']],
  ['an own picture that was just sent', 'image', 'out', justSent, ['recall', 'addToCabinet']],
  ['the other side’s picture', 'image', 'in', {}, ['reply']],
  ['an own video', 'video', 'out', {}, []],
  ['an own gift', 'custom', 'out', { msgType: 97 }, ['revoke']],
  ['a gift to the user', 'custom', 'in', { msgType: 97 }, []],
  ['another card', 'custom', 'out', { msgType: 1 }, []],
])('the menu of %s', (_, type, flow, attach, entries) => {
  expect(menuEntries({ type, flow, attach } as Pick<IMMessage, 'type' | 'flow' | 'attach'>)).toEqual(entries)
})
