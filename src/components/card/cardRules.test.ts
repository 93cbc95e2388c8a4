/*
 * Checks the rules for `switchSt`, status and type with literal numbers instead of the named
 * constants, so a changed value in `CardAccess`, `CardStatus` or `CardType` shows up here.
 */
import { expect, test } from 'vitest'
import { canChoose, cardState, cardStateWords, modelUrlOf, needsVerifiedOwner, toggleShown, withOffer } from './cardRules'

test.each([
  [5, 7, 5],
  [0, 6, 4],
  [4, 6, 4],
  [7, 7, 5],
])('switchSt %i becomes %i when exchange is turned on, and %i when it is turned off again', (before, on, off) => {
  // From 0 the call falls back to 4 and adds the bit 2, giving 6; turning it off leaves 4, so the
  // card stays shown. The sale bit survives both steps: 5 becomes 7 and returns to 5.
  expect(withOffer(before, true)).toBe(on)
  expect(withOffer(on, false)).toBe(off)
})

test('hiding a card ends its sale and exchange, and showing it again does not restore them', () => {
  expect([4, 5, 6, 7].map(toggleShown)).toEqual([0, 0, 0, 0])
  expect(toggleShown(0)).toBe(4)
  expect([0, 4, 5, 6, 7].map(needsVerifiedOwner)).toEqual([false, false, true, true, true])
})

// With type 7 the status decides, so `switchSt` 4 still reads as hidden. A `switchSt` without an
// entry, such as 0, counts as hidden too.
test.each([
  [7, 0, 4, '自己可见'],
  [7, 1, 0, '上架中'],
  [0, 1, 0, '自己可见'],
  [0, 0, 4, '仅展示'],
  [0, 0, 5, '购买'],
  [0, 0, 6, '交换'],
  [0, 1, 7, '交换/购买'],
  [0, 2, 7, '交易中'],
])('a card with type %i, status %i and switchSt %i shows %s', (type, status, switchSt, words) => {
  expect(cardStateWords[cardState({ type, status, switchSt })]).toBe(words)
})

test('cards that are being traded, listed for offers or stored in the warehouse cannot be selected', () => {
  const cards = [
    { type: 0, status: 2 },
    { type: 7, status: 1 },
    { type: 7, status: 0, wareCabinetId: 9 },
    { type: 7, status: 0 },
    { type: 0, status: 1 },
  ]
  expect(cards.map(canChoose)).toEqual([false, false, false, true, true])
})

test('the URL of the 3D view is read from a record or its JSON text', () => {
  const jsonData = { modelUrl: 'https://tessaro.test/model.json' }
  expect(modelUrlOf({ jsonData })).toBe(jsonData.modelUrl)
  expect(modelUrlOf({ jsonData: JSON.stringify(jsonData) })).toBe(jsonData.modelUrl)
  for (const none of [undefined, null, '', {}, 'no json']) expect(modelUrlOf({ jsonData: none })).toBe('')
})
