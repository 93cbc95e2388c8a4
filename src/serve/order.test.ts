import { beforeEach, expect, test, vi } from 'vitest'
import { http } from './request'
import { orderApi } from './order'

vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))
beforeEach(() => vi.mocked(http).mockClear())

test.each([
  ['an order number in the path only', () => orderApi.getOrderDetail('20240101'), { url: '/api/v2/order/20240101', data: undefined }],
  ['a quiet read', () => orderApi.getOrderDetail('1', { hideLoading: true }), { url: '/api/v2/order/1', hideLoading: true }],
  ['a quiet balance without fields', () => orderApi.getBalance({}, { hideLoading: true }), { data: {}, hideLoading: true }],
  ['a parcel list', () => orderApi.getLogistic('1'), { url: '/api/v2/order/logistic/1', data: undefined }],
  [
    'an offer id in the path only',
    () => orderApi.removeQuoteItem(7),
    { url: '/api/v3/bidorder/lightingOffer/7', method: 'DELETE', data: undefined },
  ],
  [
    'an order number in path and body',
    () => orderApi.removeReAuction({ orderNo: '1' }),
    { url: '/api/v2/userWare/removeReAuction/1', method: 'DELETE', data: { orderNo: '1' } },
  ],
])('sends %s', (_, call, request) => {
  void call()
  expect(vi.mocked(http).mock.lastCall?.[0]).toEqual(expect.objectContaining(request))
})

test.each([
  [
    'an order without them',
    () => orderApi.getOrderDetail('1'),
    { sellerId: 7 },
    { sellType: 0, diliveryType: 0, buyerPay: 0, sellerId: 7 },
  ],
  [
    'orders with texts',
    () => orderApi.getOrderList({ pageNumber: 1, pageSize: 1, type: 1 }),
    { orders: [{ status: '2', sellType: '4' }] },
    { orders: [expect.objectContaining({ status: 2, sellType: 4 })] },
  ],
  ['a listing that can be bargained about', () => orderApi.getQuoteCardDetail(1), { offerId: 1 }, { offerType: 0, orderStatus: 0 }],
  [
    'a card that lies in the warehouse',
    () => orderApi.getWareCardListInfo({ pageNumber: 1, pageSize: 1 }),
    { WareOrderList: [{ title: 'A' }] },
    { WareOrderList: [{ title: 'A', status: 0 }] },
  ],
  ['a plan by mail', () => orderApi.getCardBargainDetail({ oppUserId: 1 }), { negociationId: 3 }, { diliveryType: 0, sellType: 0 }],
])('numbers whose 0 has a meaning are always there: %s', async (_, call, data, expected) => {
  vi.mocked(http).mockResolvedValueOnce({ resultCode: 200, message: '', data })
  expect((await call())?.data).toMatchObject(expected)
})
