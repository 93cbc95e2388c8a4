/*
 * Runs createPlannedOrder against prepared replies for submitting and listing orders, and checks
 * the returned number and the toast. The shared plan is an exchange in which seller 1 gives card
 * 12 and buyer 5 gives card 13.
 */
import { expect, test } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi, type OrderInfo } from '@/serve/order'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { createPlannedOrder } from './createPlannedOrder'

const card = (cabinetId: number) => ({ cabinetId, title: '', imgs: '', rmbPrice: 1 })
const planned = { sellType: 0, buyerId: 5, sellerId: 1, sellerCabinetBrief: [card(12)], buyerCabinetBrief: [card(13)] } as OrderInfo
const create = () => createPlannedOrder({ negociationId: 3, toUserId: 5, feeDetail: {}, orderInfo: planned }, planned)

test('an exchange whose number got lost is found again, whoever of the two gives which cards', async () => {
  answer(orderApi.submitOrder, noReply)
  // Order 1 has the right cards but buyer 6, so it must be skipped. Order 2 has no
  // sellerCabinetBrief; card 12 is found in its cabinetBrief, after 13.
  const orders = [{ ...planned, orderNo: '1', buyerId: 6 }, { ...planned, orderNo: '2', sellerCabinetBrief: undefined, cabinetBrief: [card(13), card(12)] }]
  answer(orderApi.getOrderList, { orders } as Answer<{ orders: OrderInfo[] }>)
  expect(await create()).toBe('2')
})

test('cards that are gone are not told by their ids', async () => {
  answer(orderApi.submitOrder, fail(801, '12,13'))
  expect([await create(), dialogs.toast?.text]).toEqual([undefined, '存在无法交易的卡片'])
})
