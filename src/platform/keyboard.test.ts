import { expect, test } from 'vitest'
import { isEnter } from './keyboard'

test.each([
  ['sends', { keyCode: 13 }, true],
  ['takes over a composed word', { keyCode: 229, isComposing: true }, false],
  ['takes over a composed word in Safari', { keyCode: 229 }, false],
])('Enter %s', (_, how, expected) => {
  expect(isEnter({ key: 'Enter', isComposing: false, ...how } as KeyboardEvent)).toBe(expected)
})
