/*
 * Checks that `http` turns a reply with `code` and `message` into one with `resultCode` and
 * `data`, and shows the message in a toast after success and failure alike.
 */
import { expect, test, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import { sendRequest } from '@/platform/http'
import { http } from './request'

// Vitest hoists these calls above the imports, so `./request` loads with the mocks.
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn(), showLoading: vi.fn(), hideLoading: vi.fn() }))
vi.mock('@/platform/http', () => ({ sendRequest: vi.fn(), TransportError: class extends Error {} }))
vi.mock('@/platform/pages', () => ({ open: vi.fn(), relaunch: vi.fn(), topPage: vi.fn() }))
vi.mock('@/platform/storage', () => ({ getStorage: vi.fn(), removeStorage: vi.fn() }))
vi.mock('@/platform/system', () => ({ systemInfo: () => ({}) }))

test.each([
  [{ code: 200, message: '发布成功', data: { listingId: 7 } }, { resultCode: 200, data: { listingId: 7 } }],
  [{ code: 500, message: '卡片已在交易中' }, { resultCode: 500, data: null }],
])('the exchange service has its own form of a reply: %o', async (body, reply) => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 200, body })
  // Extra fields in the reply are ignored, but absent `data` must become null.
  expect(await http({ url: '/pay/v1/cardListing', method: 'POST' })).toMatchObject(reply)
  expect(toast).toHaveBeenCalledWith(body.message)
})
