/*
 * Tests the price rules of group trades and the lookups that tell what became of a request. The
 * lookups share one distinction: a list that was read without a match is a definite answer, while
 * a request without a response leaves the matter open. The lists are served by `play`, page by
 * page.
 */
import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { orderApi, type GroupCardTradeBody, type GroupTradeCardRow } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { findPriceFault, findPurchase, findTrade, hasPrice, isSaved } from './groupTrades'

// Two decimals at most, from 0 up to and including 9999999; signs, exponents and blanks are
// refused.
test.each([
  ['12.5', true],
  ['12.50', true],
  ['0', true],
  ['9999999', true],
  ['12.505', false],
  ['9999999.01', false],
  ['-1', false],
  ['1e3', false],
  [' ', false],
])('the price "%s" is valid: %s', (price, isTaken) => expect(findPriceFault(price) === '').toBe(isTaken))

test('only a card with a price can be bought, even if the price is 0', () => {
  // Zero is a price, so a plain truthiness test would wrongly drop the first entry.
  expect([0, '12.50', null, undefined, '', -5, '面议'].map((rmbPrice) => hasPrice({ rmbPrice }))).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
    false,
  ])
})

const trade = (id: number, more: Partial<GroupTradeCardRow> = {}) =>
  ({ id, userId: 5, cabinetId: id, title: '新秀', rmbPrice: 100, imgs: `${id}.jpg`, ...more }) as GroupTradeCardRow
/**
 * Cuts out the page asked for: page 2 with a size of 50 gives rows 51 to 100, and a page past the
 * end is empty.
 */
const play = (trades: GroupTradeCardRow[]) =>
  answer(orderApi.getTradingCardsList, ({ pageNumber, pageSize }) =>
    trades.slice((Number(pageNumber) - 1) * Number(pageSize), Number(pageNumber) * Number(pageSize)),
  )

test('a card is found on any page, and a failed request is not taken for a missing card', async () => {
  play(Array.from({ length: 120 }, (_, n) => trade(n + 1)))
  expect((await findTrade(1, ({ id }) => id === 110))?.data?.id).toBe(110)
  // A missing card keeps the code 200 with no data, which sets it apart from the failed request
  // below.
  expect(await findTrade(1, ({ id }) => id === 200)).toMatchObject({ resultCode: 200, data: undefined })
  answer(orderApi.getTradingCardsList, noReply)
  expect((await findTrade(1, () => true))?.resultCode).not.toBe(200)
})

test('after a lost response, the list shows whether a card was saved', async () => {
  setStorage('token', 'token')
  setStorage('userId', 5)
  play([trade(1), trade(2, { userId: 6 })])
  const body: GroupCardTradeBody = { tid: 1, desc: '新秀', imgs: '1.jpg', rmbPrice: 100 }
  const saved = await Promise.all([
    isSaved(body),
    isSaved({ ...body, imgs: '2.jpg' }),
    isSaved({ ...body, Id: 1, type: 'update' }),
    isSaved({ ...body, rmbPrice: 90, Id: 1, type: 'update' }),
    isSaved({ ...body, Id: 1, type: 'del' }),
    isSaved({ ...body, Id: 3, type: 'del' }),
  ])
  // In order: a matching own card; a picture that belongs to user 6; an update that the list
  // shows; an update to 90 while the list says 100; a deletion of a card still listed; a deletion
  // of one that is gone.
  expect(saved).toEqual([true, false, true, false, false, true])
  answer(orderApi.getTradingCardsList, noReply)
  // Undefined, not false: with no list to read, the card may or may not have been saved.
  expect(await isSaved(body)).toBeUndefined()
})

test('a purchase is found by seller and card', async () => {
  const order = (orderNo: string, cabinetId: number) => ({
    orderNo,
    sellerId: 5,
    cabinetBrief: [{ cabinetId, title: '', imgs: '', rmbPrice: 1 }],
  })
  answer(orderApi.getOrderList, { orders: [order('A', 8), order('B', 9)] } as object)
  // Both orders have seller 5, so the card decides: 9 is in order B, and 7 is in neither, which
  // gives an empty string instead of undefined.
  expect([await findPurchase(1, trade(9)), await findPurchase(1, trade(7))]).toEqual(['B', ''])
  answer(orderApi.getOrderList, noReply)
  expect(await findPurchase(1, trade(9))).toBeUndefined()
})
