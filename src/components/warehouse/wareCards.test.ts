/*
 * Checks which page a tap on a warehouse card opens, which cards can be selected and how their
 * prices add up, and how stored cards are looked up through a paged list that shrinks between
 * requests. The first two tests call plain functions. The last one replaces the order request by a
 * function over a changing array.
 */
import { expect, test } from 'vitest'
import { orderApi, type WareCard } from '@/serve/order'
import { answer } from '@/test-answers'
import { fetchWarehouseCards } from './fetchWarehouseCards'
import { describeChosen, isSelectable, targetOf } from './wareCards'

const card = (fields: Partial<WareCard> = {}): WareCard => ({ authenticNumber: '90610001', title: '', imgs: '', status: 0, ...fields })
const details = { path: '/pages/appHome/CardDetail', query: { tessaKvt: '90610001' } }
const order = { path: '/pages/order/orderDetail/index', query: { orderNo: 'A1' } }
const auction = { path: '/pages/auction/index', query: { auctionItemId: 5 } }

// The rows follow the order of the checks in `targetOf`: an offer wins even over status 7, and
// status 5 ignores order A1, so an empty card number leaves nothing to open.
test.each<[Partial<WareCard>, unknown]>([
  [
    { offerId: 3, status: 7 },
    { path: '/pages/appHome/CardDetail', query: { item: { offerId: 3 }, isQuote: 'true' } },
  ],
  [{ status: 5, fromOrderType: 1, fromOrderNo: 'A1' }, details],
  [{ status: 5, fromOrderType: 1, fromOrderNo: 'A1', authenticNumber: '' }, undefined],
  [{ status: 7 }, 'payment'],
  [{ fromOrderType: 1, fromOrderNo: 'A1' }, order],
  [{ fromOrderType: 1, fromOrderNo: 'JC1' }, details],
  [{ fromOrderType: 3, fromOrderNo: 5 }, auction],
  [{ fromOrderType: 3, fromOrderNo: 5, status: 1 }, details],
  [{ fromOrderType: 2, toOrderNo: 5 }, auction],
  [{ fromOrderType: 2, fromOrderNo: 5 }, details],
])('a tap on a card with %j', (fields, place) => expect(targetOf(card(fields))).toEqual(place))

test("sums are exact, and cards whose number is too large can't be selected", () => {
  const chosen = describeChosen([136.64, 108.71, 54.65].map((price, index) => card({ price, authenticNumber: String(index + 1) })))
  expect([chosen.ids, chosen.prices]).toEqual([[1, 2, 3], 300])
  // The third number is about ten times the largest safe integer, and an empty number becomes 0.
  expect(
    [card(), card({ status: 5 }), card({ authenticNumber: '90071992547409930' }), card({ authenticNumber: '' })].map(isSelectable),
  ).toEqual([true, false, false, false])
})

test('a stored card is found although it moves to a page that was already read', async () => {
  const stored = Array.from({ length: 60 }, (_, index) => card({ authenticNumber: index + 1 }))
  answer(orderApi.getWareCardListInfo, ({ pageNumber = 1, pageSize = 0 }) => {
    // The page is cut before card 1 leaves, so the first reply still has it. With 50 cards a page,
    // card 51 would then move from index 50 to 49, back onto page 1.
    const WareOrderList = stored.slice((pageNumber - 1) * pageSize, pageNumber * pageSize)
    // The other phone gives card 1 away.
    if (stored[0]?.authenticNumber === 1) stored.shift()
    return { WareOrderList }
  })
  const found = await fetchWarehouseCards([1, 51, 99])
  // Card 99 was never stored, so it is missing from the result without failing the search.
  expect(found?.map(({ authenticNumber }) => authenticNumber)).toEqual([1, 51])
})
