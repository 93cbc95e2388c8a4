/*
 * Checks which parts of a cut card reach the viewer, and the description made from both sides. A
 * lone `top_small` or `top_large` is dropped, whether or not `top` exists.
 */
import { expect, test } from 'vitest'
import { chooseParts, describeModel } from './cardParts'

test.each([
  [
    ['top', 'top_small', 'top_large', 'body'],
    ['top_small', 'top_large', 'body'],
  ],
  [['top_small', 'body'], ['body']],
  [['top_large', 'top'], ['top']],
  [
    ['top', 'body', 'rim'],
    ['top', 'body', 'rim'],
  ],
])('of the parts %j the viewer gets %j', (found, taken) => {
  // Only the names matter for the choice, so the values are empty texts. Both lists are sorted to
  // keep the order of the parts out of the comparison.
  expect(Object.keys(chooseParts(Object.fromEntries(found.map((name) => [name, ''])))).sort()).toEqual([...taken].sort())
})

test('describeModel counts the parts, and leaves missing ones empty', () => {
  expect(describeModel({ body: 'a', top: 'b' }, { body: 'c', top: 'd' })).toEqual({
    model: 2,
    displayMode: 2,
    imgFroUrl: { top_small: '', top_large: '', body: 'a', top: 'b' },
    imgBacUrl: { top_small: '', top_large: '', body: 'c', top: 'd' },
  })
})
