/*
 * Runs hearts against held requests: a call is recorded in `sent` and stays open until `release`
 * answers it, so the tests can tap and look at the mark in between. The hearts use module-level
 * switches and the tests reuse id 7, so a request left open in one test could affect the next.
 */
import { expect, test } from 'vitest'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import { homeApi } from '@/serve/home'
import { fail, hold, say } from '@/test-answers'
import { createHeart } from './createHeart'

function createCard() {
  const added = hold(favoriteCabinetApi.addToCardCollectList)
  const removed = hold(favoriteCabinetApi.delCardCollectList)
  const card = { itemId: 7, isFavorite: false }
  const settled: [boolean, string][] = []
  const heart = createHeart({ card: () => card, changed: (on) => void (card.isFavorite = on), settled: (...end) => void settled.push(end) })
  return { added, removed, card, heart, settled }
}

test('taps during a request are applied after it, and the last one wins', async () => {
  const { added, removed, card, heart, settled } = createCard()
  heart.toggle()
  heart.toggle()
  // The second tap finds the mark requested as on and asks for off, but that is sent only after
  // the first request ends. Only the first `toggle` waits and reports.
  expect([heart.isOn, added.sent, removed.sent]).toEqual([false, [{ itemId: 7 }], []])
  await added.release(say('收藏成功'))
  expect([added.sent.length, removed.sent]).toEqual([1, [{ itemId: '7' }]])
  await removed.release(say('已取消'))
  expect([card.isFavorite, settled]).toEqual([false, [[false, '已取消']]])
})

test('a refusal restores the mark', async () => {
  const { added, heart, settled } = createCard()
  heart.toggle()
  expect(heart.isOn).toBe(true)
  await added.release(fail(500))
  // After a refusal neither `changed` nor `settled` runs, so `isOn` falls back to the card's own
  // false.
  expect([heart.isOn, settled]).toEqual([false, []])
})

test('a card that is no longer updated sends one request', async () => {
  const added = hold(favoriteCabinetApi.addToCardCollectList)
  const heart = createHeart({ card: () => ({ itemId: 7, isFavorite: false }), changed: () => undefined, settled: () => undefined })
  heart.toggle()
  await added.release()
  expect(added.sent).toHaveLength(1)
})

test('a card shown twice sends one request, and both hearts follow', async () => {
  const { added, card, heart, settled } = createCard()
  const row = { itemId: 7, isFavorite: false }
  const other = createHeart({ card: () => row, changed: (on) => void (row.isFavorite = on) })
  heart.toggle()
  expect(other.isOn).toBe(true)
  other.toggle()
  other.toggle()
  // The taps have now asked for on, off and on again. That equals what the open request saves, so
  // no second one follows. `other` updates its row but stays silent, as a request was already
  // pending when it was tapped.
  await added.release(say('收藏成功'))
  expect([added.sent.length, card.isFavorite, row.isFavorite, settled]).toEqual([1, true, true, [[true, '收藏成功']]])
})

test("a card of the catalogue and a user's card with the same id have separate hearts", async () => {
  const { heart, added } = createCard()
  const listed = hold(homeApi.addCollection)
  const row = { itemId: 7, isFavorite: false }
  const other = createHeart({ kind: 'catalogue', card: () => row, changed: (on) => void (row.isFavorite = on) })
  other.toggle()
  expect([other.isOn, heart.isOn]).toEqual([true, false])
  await listed.release()
  expect([row.isFavorite, added.sent]).toEqual([true, []])
})
