/*
 * Runs launchPayment with the platform's openers mocked, then checks which opener got which
 * address and what the user is told when nothing opens. `launch` fills in a usual response and
 * result page, so a test names just the channel and what differs. The mocked openers report
 * success, except openOutside for an address that isn't https.
 */
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { openInPlace } from '@/platform/openInPlace'
import { openMiniProgram, openOutside } from '@/platform/outside'
import { hasApp } from '@/platform/phone'
import type { PayChannel } from '@/serve/order'
import { settings } from '@/settings'
import { launchPayment } from './payment'

// The spy keeps the real hasApp, so the WeChat test relies on its own answer until the last test
// overrides it.
vi.mock('@/platform/phone', { spy: true })
vi.mock('@/platform/openInPlace', () => ({ openInPlace: vi.fn(async () => true) }))
vi.mock('@/platform/outside', () => ({
  openMiniProgram: vi.fn(async () => true),
  openOutside: vi.fn((address: string) => address.startsWith('https:')),
}))

/**
 * The `&` and `%25` would come out changed if the address were encoded or decoded on the way.
 */
const payUrl = 'https://pay.example.com/?a=1&b=50%25'
const launch = (payChannel: PayChannel, info: object = { payUrl }) =>
  launchPayment(info, { payChannel, resultPage: '/pages/order/orderDetail?orderNo=12' })

test("a bank's payment page replaces the app, and its URL stays unchanged", async () => {
  expect(await launch('AGGPAY')).toBe(true)
  expect(openInPlace).toHaveBeenCalledExactlyOnceWith(payUrl)
})

test('WeChat payments open the mini program from the response, or the default one', async () => {
  expect(await launch('WECHAT', { payUrl, appUserName: 'gh_1' })).toBe(true)
  expect(await launch('WECHAT')).toBe(true)
  expect(vi.mocked(openMiniProgram).mock.calls).toEqual([[{ id: 'gh_1', path: payUrl }], [{ id: settings.payMiniProgram, path: payUrl }]])
})

test('other payment apps get the page to return to', async () => {
  expect(await launch('ALIPAY')).toBe(true)
  expect(openOutside).toHaveBeenCalledWith(`${payUrl}&thirdPartSchema=tessaro://path=/pages/order/orderDetail?orderNo=12`)
})

test('shows a toast when no app can take the payment', async () => {
  vi.mocked(hasApp).mockReturnValue(false)
  expect([await launch('WECHAT'), dialogs.toast?.text]).toEqual([false, '未安装微信'])
  // Only the WECHAT branch asks hasApp, so this launch fails in openOutside, whose mock refuses
  // the scheme.
  expect([await launch('ALIPAY', { payUrl: 'javascript:alert(1)' }), dialogs.toast?.text]).toEqual([false, '无法打开支付页面'])
})
