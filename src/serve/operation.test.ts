/*
 * Checks the request that `define` builds for operations of several API objects. A row's call
 * passes through the operation's `from`, if it has one, then its placeholders are filled and its
 * options merged, and the mocked `http` receives the result. The rows cover path, query string,
 * body and call options.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { http } from './request'
import { configApi } from './config'
import { favoriteCabinetApi } from './favoriteCabinet'
import { homeApi } from './home'
import { shopApi } from './shop'
import { userApi } from './user'
import { walletApi } from './wallet'

// Vitest hoists this above the imports, so the API modules load with the mock. It must return a
// promise, because `send` chains `catch` to it; the undefined reply then ends `send` before it
// reads a result code.
vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))
// Drops the recorded calls but keeps the implementation, so `calls[0]` below belongs to the
// current row.
beforeEach(() => vi.mocked(http).mockClear())

const search = { pageNumber: 1, pageSize: 10 }

test.each([
  ['no area code for mainland China', () => userApi.getSmsCode({ phone: '138', areaCode: '86' }), { data: { phone: '138' } }],
  ['another area code', () => userApi.getSmsCode({ phone: '138', areaCode: '852' }), { data: { phone: '138', areaCode: '852' } }],
  ['a user id only in the path', () => userApi.getLastLogin({ userId: 7 }), { url: '/api/v2/lastLogin/7', data: undefined }],
  ['an id in path and body', () => userApi.deleteUserTmpFriends({ toUserId: 7 }), { url: '/api/v2/userToUser/7', data: { toUserId: 7 } }],
  ['a list as numbered fields', () => userApi.getHotPlayers(['1', '2']), { data: { 0: '1', 1: '2' } }],
  [
    'an id in the query string',
    () => configApi.getShipRuleDetail(7),
    { url: '/api/v2/merchant/shipRuleGroup/detail?id=7', data: undefined },
  ],
  [
    'the removal of a favourite without a body',
    () => favoriteCabinetApi.delCardCollectList({ itemId: 7 }),
    { url: '/api/v2/cabinet/favorite?itemId=7', data: undefined, hideLoading: true },
  ],
  [
    'a search without the loading indicator',
    () => shopApi.getShopList({ ...search, hideLoading: true }),
    { data: { ...search, hideLoading: true }, hideLoading: true },
  ],
  ['a search with the loading indicator', () => shopApi.getShopList(search), { data: search, hideLoading: undefined }],
  [
    'the kind of recommendation only in the path',
    () => homeApi.getRecommendList({ kind: 'order', page: 1, pageSize: 10 }),
    { url: '/api/v2/rec/order', data: { page: 1, pageSize: 10 } },
  ],
  ['call options, but not in the body', () => walletApi.getExchangeRate({ hideLoading: true }), { hideLoading: true, data: undefined }],
  ['fields and call options', () => walletApi.getAccountAliPayInfoList({}, { hideLoading: true }), { data: {}, hideLoading: true }],
])('sends %s', (_, call, request) => {
  void call()
  const [sent] = vi.mocked(http).mock.calls[0] ?? []
  // Request fields that a row leaves out, such as `method`, are ignored, but `data` is compared as
  // a whole: a `kind` left in the body beside `page` and `pageSize` would fail.
  expect(sent).toEqual(expect.objectContaining(request))
})
