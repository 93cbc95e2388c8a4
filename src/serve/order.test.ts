import { beforeEach, expect, test, vi } from 'vitest'
import { http } from '@/utils/request'
import { orderApi } from './order'

vi.mock('@/utils/request', () => ({ http: vi.fn(async () => undefined) }))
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
