/*
 * Checks how calls of `cardApi` and `cabinetApi` become requests: which values fill the path,
 * which stay in the body and whether the loading indicator is hidden. Each row of the table makes
 * one call, and the mocked `http` records the request instead of sending it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { http } from './request'
import { cabinetApi } from './cabinet'
import { cardApi } from './card'

vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))
beforeEach(() => vi.mocked(http).mockClear())

const search = { page: 1, pageSize: 10 }
const like = { itemId: 7, feedbackType: 'like' } as const

// `getCardLibraryList` compares `hideLoading` with true, so a search without it must send false,
// not undefined.
test.each([
  [
    'the version of the list of grades',
    () => cardApi.getPsaList({ id: 7, isOversea: true, period: '' }),
    { url: '/api/v2/card/psaList/7', data: { id: 7, isOversea: true, period: '', version: 2 } },
  ],
  [
    'the card id of an error report only in the path',
    () => cardApi.errReport({ cardId: 7, key: 'year', value: '2020' }),
    { url: '/api/v2/card/errReport/7', data: { key: 'year', value: '2020' } },
  ],
  ['feedback in path and body', () => cabinetApi.getFeedback(like), { url: '/api/v2/rec/feedback/order/7/like', data: like }],
  ['the deletion of a group without a body', () => cabinetApi.deleteGroup(7), { url: '/api/v2/cabinet/group/7', data: undefined }],
  ['a search with the loading indicator', () => cabinetApi.getCardLibraryList(search), { hideLoading: false }],
  [
    'a search without the loading indicator, with `hideLoading` in its body',
    () => cabinetApi.getCardLibraryList({ ...search, hideLoading: true }),
    { hideLoading: true, data: { ...search, hideLoading: true } },
  ],
])('sends %s', (_, call, request) => {
  // Needs no await: `send` runs synchronously up to its call of `http`, so the request is recorded
  // when `call` returns.
  void call()
  expect(vi.mocked(http).mock.lastCall?.[0]).toEqual(expect.objectContaining(request))
})
