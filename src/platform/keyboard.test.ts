/*
 * Checks that Enter counts only outside an input method's composition, even where `keyCode` 229 is
 * the only sign.
 */
import { expect, test } from 'vitest'
import { isEnter } from './keyboard'

test.each([
  ['sends', { keyCode: 13 }, true],
  ['confirms a composed word', { keyCode: 229, isComposing: true }, false],
  ['confirms a composed word in Safari', { keyCode: 229 }, false],
])('Enter %s', (_, how, expected) => {
  expect(isEnter({ key: 'Enter', isComposing: false, ...how } as KeyboardEvent)).toBe(expected)
})
