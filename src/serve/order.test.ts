/*
 * Runs `orderApi` calls against a fake `http`, so nothing reaches the network. The first table
 * compares the request that `http` receives with the expected url, method and data. The second
 * goes the other way: `http` resolves to a prepared reply, and the data that the call returns must
 * have its number fields filled.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { http } from './request'
import { orderApi } from './order'

// Vitest hoists this above the imports, so `orderApi` is already loaded with the fake.
vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))
// Keeps the fake's implementation but drops recorded calls; otherwise `lastCall` could still hold
// an earlier case's request.
beforeEach(() => vi.mocked(http).mockClear())

test.each([
  ['an order number only in the path', () => orderApi.getOrderDetail('20240101'), { url: '/api/v2/order/20240101', data: undefined }],
  [
    'an order request without the loading indicator',
    () => orderApi.getOrderDetail('1', { hideLoading: true }),
    { url: '/api/v2/order/1', hideLoading: true },
  ],
  [
    'a balance request without fields or loading indicator',
    () => orderApi.getBalance({}, { hideLoading: true }),
    { data: {}, hideLoading: true },
  ],
  [
    'the order number of a parcel list only in the path',
    () => orderApi.getLogistic('1'),
    { url: '/api/v2/order/logistic/1', data: undefined },
  ],
  [
    'an offer id only in the path',
    () => orderApi.removeQuoteItem(7),
    { url: '/api/v3/bidorder/lightingOffer/7', method: 'DELETE', data: undefined },
  ],
  [
    'an order number in path and body',
    () => orderApi.removeReAuction({ orderNo: '1' }),
    { url: '/api/v2/userWare/removeReAuction/1', method: 'DELETE', data: { orderNo: '1' } },
  ],
])('sends %s', (_, call, request) => {
  // Not awaited, so the next line passes only if the call reaches `http` synchronously.
  void call()
  expect(vi.mocked(http).mock.lastCall?.[0]).toEqual(expect.objectContaining(request))
})

// Plans are completed only with a `negociationId` above 0, hence the 3 in the last row.
test.each([
  [
    'an order without these fields',
    () => orderApi.getOrderDetail('1'),
    { sellerId: 7 },
    { sellType: 0, diliveryType: 0, buyerPay: 0, sellerId: 7 },
  ],
  [
    'orders with numbers as text',
    () => orderApi.getOrderList({ pageNumber: 1, pageSize: 1, type: 1 }),
    { orders: [{ status: '2', sellType: '4' }] },
    { orders: [expect.objectContaining({ status: 2, sellType: 4 })] },
  ],
  ['a listing that takes offers', () => orderApi.getQuoteCardDetail(1), { offerId: 1 }, { offerType: 0, orderStatus: 0 }],
  [
    'a card in the warehouse',
    () => orderApi.getWareCardListInfo({ pageNumber: 1, pageSize: 1 }),
    { WareOrderList: [{ title: 'A' }] },
    { WareOrderList: [{ title: 'A', status: 0 }] },
  ],
  [
    'a trade plan with delivery by mail',
    () => orderApi.getCardBargainDetail({ oppUserId: 1 }),
    { negociationId: 3 },
    { diliveryType: 0, sellType: 0 },
  ],
])('status codes and amounts are completed as numbers, with 0 for missing ones: %s', async (_, call, data, expected) => {
  // Serves one request; later ones resolve to undefined again.
  vi.mocked(http).mockResolvedValueOnce({ resultCode: 200, message: '', data })
  expect((await call())?.data).toMatchObject(expected)
})
