/*
 * Tests the order of requests behind the favourite mark, with both backend modules replaced by
 * mocks. Each mocked request stays pending in `asked` until a test answers it by index, so a test
 * can tap again while a request is under way. What the heart reports through its callbacks is
 * collected by `createCard`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createHeart } from './createHeart'

/**
 * Hoisted because `vi.mock` factories are moved above the imports, where an ordinary constant
 * wouldn't exist yet.
 */
const asked = vi.hoisted((): { on: boolean; answer(resultCode: number): void }[] => [])

vi.mock('@/serve/cabinet', () => ({ cabinetApi: { getFeedback: () => Promise.resolve(undefined) } }))
vi.mock('@/serve/favoriteCabinet', () => {
  const ask = (on: boolean) => () => new Promise((resolve) => asked.push({ on, answer: (resultCode) => resolve({ resultCode, message: on ? '收藏成功' : '已取消' }) }))
  return { favoriteCabinetApi: { addToCardCollectList: ask(true), delCardCollectList: ask(false) } }
})

// Empties the array in place, since the mocks keep pushing to this same array.
beforeEach(() => void (asked.length = 0))

async function answer(index: number, resultCode = 200) {
  asked[index]?.answer(resultCode)
  // The timer fires only after the pending promise callbacks, so the heart has handled the reply
  // and sent any next request by then.
  await new Promise((resolve) => setTimeout(resolve))
}

function createCard() {
  const card = { cabinetId: 7, isFavorite: false }
  const settled: [boolean, string][] = []
  const heart = createHeart({ card: () => card, changed: (on) => void (card.isFavorite = on), settled: (...end) => void settled.push(end) })
  return { card, heart, settled }
}

test('taps during a request wait for it, and the last one counts', async () => {
  const { card, heart, settled } = createCard()
  heart.toggle()
  heart.toggle()
  expect([heart.isOn.value, asked.length]).toEqual([false, 1])
  await answer(0)
  expect(asked.map(({ on }) => on)).toEqual([true, false])
  await answer(1)
  // The first reply, "收藏成功", isn't reported because the wish had already changed back; `settled`
  // runs once, with the last message.
  expect([card.isFavorite, settled]).toEqual([false, [[false, '已取消']]])
})

test('a refusal shows the mark as it was', async () => {
  const { heart, settled } = createCard()
  heart.toggle()
  expect(heart.isOn.value).toBe(true)
  await answer(0, 500)
  expect([heart.isOn.value, settled]).toEqual([false, []])
})

test('a card that left the screen is asked for once', async () => {
  // `changed` leaves the card untouched here, so a loop that compared the wish with the card would
  // never see it met and would keep sending.
  const heart = createHeart({ card: () => ({ cabinetId: 7, isFavorite: false }), changed: () => undefined, settled: () => undefined })
  heart.toggle()
  await answer(0)
  expect(asked).toHaveLength(1)
})
