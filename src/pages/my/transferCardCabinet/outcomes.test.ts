/*
 * Tests `findGift`, `findTakeOut` and `findReAuction` against mocked backend answers. Each case
 * sets up the warehouse and, where needed, the records or orders, then compares the outcome: true
 * for success, false if the cards are still stored, a text or an unpaid order for something else,
 * and undefined if nothing can be said. The answers must be in place before the function runs,
 * because it requests them itself.
 */
import { expect, test } from 'vitest'
import { orderApi, type OrderInfo, type ReAuctionOrder, type ReAuctionOrderDetail, type WareCard } from '@/serve/order'
import { userApi } from '@/serve/user'
import { answer, noReply } from '@/test-answers'
import { findReAuction } from './auctionOrders/auctionCardsConfirm/parts/findReAuction'
import { findTakeOut } from './getTransferCard/parts/findTakeOut'
import { findGift } from './giftCardsRecords/selectUser/parts/findGift'

// After a request without a response, these functions find out whether it has succeeded.

const card = (authenticNumber: number, status = 0, toOrderNo?: string): WareCard => ({
  authenticNumber: String(authenticNumber),
  title: `卡${authenticNumber}`,
  imgs: '',
  status,
  toOrderNo,
})
const mockWarehouse = (...cards: WareCard[]) => answer(orderApi.getWareCardListInfo, { WareOrderList: cards })

// Gift records come newest first, so the same two names in reverse order turn a success into a
// gift to somebody else. The card with status 4 is in the warehouse's answer, yet the expected
// text contains a name that only the gift records hold. Without any record the result is
// undefined, not false, because the card isn't in the warehouse either.
test.each([
  ['is still in the warehouse', [card(1)], [], false],
  ['went to auction', [card(1, 6)], [], '「卡1」已提交上拍'],
  ['was given to the recipient', [], ['林远', '阿泽'], true],
  ['was given to somebody else', [card(1, 4)], ['阿泽', '林远'], '「卡1」已赠送给阿泽'],
  ['is in no record yet', [], [], undefined],
])('findGift for a card that %s', async (_, cards, receivers, outcome) => {
  mockWarehouse(...cards)
  answer(userApi.getOtherUserInfo, { nickName: '林远' })
  answer(orderApi.giftCardList, { list: receivers.map((nickName) => ({ authenticNumber: 1, title: '卡1', nickName, orderStatus: 0 })) })
  expect(await findGift({ authenticNumber: [1], toUserID: 5 })).toBe(outcome)
})

// The request asks for address 3 and transport 3, which are also the defaults of the mocked order,
// so a row states only what differs.
test.each([
  ['are still in the warehouse', [card(1), card(2)], {}, false],
  ['await the payment of the fee', [card(1, 7, '9'), card(2, 7, '9')], {}, { unpaid: '9' }],
  ['are on their way', [card(1, 5, '9'), card(2, 5, '9')], {}, true],
  ['go to another address', [card(1, 7, '9'), card(2, 7, '9')], { addressId: 4 }, '「卡1」已在另一笔取卡订单中'],
  ['are sent by another transport', [card(1, 5, '9'), card(2, 5, '9')], { transportType: 2 }, '「卡1」已取出，正在发货'],
  ['are in two orders', [card(1, 5, '9'), card(2, 5, '8')], {}, '「卡1」已取出，正在发货'],
  ['include one that was given away', [card(1)], {}, '卡片已不在中转仓'],
])(
  'findTakeOut for cards that %s',
  async (_, cards, { addressId = 3, transportType = 3 }: { addressId?: number; transportType?: number }, outcome) => {
    mockWarehouse(...cards)
    answer(orderApi.getOrderDetail, {
      jsonData: JSON.stringify({ transportType, buyerAddressJson: JSON.stringify({ addressId }) }),
    } as OrderInfo)
    // `toEqual` is needed for `{ unpaid: '9' }`, because `toBe` would compare the objects by
    // identity.
    expect(await findTakeOut({ authenticNumber: [1, 2], addressID: 3, transSportType: 3, type: 0 })).toEqual(outcome)
  },
)

test.each([
  ['is still in the warehouse', card(1), '周经纪', false],
  ['went to auction', card(1, 6), '周经纪', true],
  ['went to auction without a broker', card(1, 6), '', true],
  ['went to auction through another broker', card(1, 6), '青石代拍', '「卡1」已提交上拍'],
  ['was taken out', card(1, 5), '周经纪', '「卡1」已取出，正在发货'],
])('findReAuction for a card that %s', async (_, storedCard, nickName, outcome) => {
  mockWarehouse(storedCard)
  // Order A has two cards, one more than the request. Order B has one and exists only if the
  // card's status is 6.
  answer(orderApi.wareReAuctionList, {
    list: [{ orderNo: 'A', cardCount: 2 }, ...(storedCard.status === 6 ? [{ orderNo: 'B', cardCount: 1 }] : [])] as ReAuctionOrder[],
  })
  answer(orderApi.wareReAuctionDetail, { agentUserInfo: { nickName }, list: [{ authenticNumber: 1, title: '' }] } as ReAuctionOrderDetail)
  expect(await findReAuction({ authenticNumber: [1], agent: nickName ? { userId: 7, nickName: '周经纪' } : undefined })).toBe(outcome)
})

test('a card on the second page is found', async () => {
  // The first page holds the cards 100 to 149, so card 1 is found only if another page is
  // requested.
  answer(orderApi.getWareCardListInfo, ({ pageNumber }) => ({
    WareOrderList: pageNumber === 1 ? Array.from({ length: 50 }, (_, n) => card(100 + n)) : [card(1, 6)],
  }))
  expect(await findGift({ authenticNumber: [1], toUserID: 5 })).toBe('「卡1」已提交上拍')
})

test('the outcome is unknown while the warehouse does not respond', async () => {
  answer(orderApi.getWareCardListInfo, noReply)
  expect([
    await findGift({ authenticNumber: [1], toUserID: 5 }),
    await findTakeOut({ authenticNumber: [1], transSportType: 0, type: 0 }),
    await findReAuction({ authenticNumber: [1] }),
  ]).toEqual([undefined, undefined, undefined])
})
