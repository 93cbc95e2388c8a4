import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { openMiniProgram, openOutside } from '@/platform/outside'
import type { Moves } from '@/platform/pages'
import { hasApp } from '@/platform/phone'
import type { PayChannel } from '@/serve/order'
import { settings } from '@/settings'
import { launchPayment } from './payment'

vi.mock('@/platform/phone', { spy: true })
vi.mock('@/platform/outside', () => ({
  openMiniProgram: vi.fn(async () => true),
  openOutside: vi.fn((address: string) => address.startsWith('https:')),
}))

const payUrl = 'https://pay.example.com/?a=1&b=50%25'
const replace = vi.fn()
const page = { fullPath: () => '/pages/auction/marginRecharge/index?isAuctionMargin=2&payOrderNo=11&isBack=1', replace } as unknown as Moves
const launch = (payChannel: PayChannel, info: object = { payUrl }) =>
  launchPayment(page, info, { payChannel, orderNo: '12', resultPage: '/pages/order/orderDetail?orderNo=12', flags: { isOrderList: '1' } })

test('the cashier gets its address whole, and leads back to the paying page with this payment, not an earlier one', async () => {
  await launch('AGGPAY')
  const backUrl = '/pages/auction/marginRecharge/index?isAuctionMargin=2'
  expect(replace).toHaveBeenCalledExactlyOnceWith('/pages/pay/payWeb', { url: payUrl, title: '支付', orderNo: '12', backUrl, isOrderList: '1' })
})

test('WeChat pays in the mini program that the backend names, or in the usual one', async () => {
  expect(await launch('WECHAT', { payUrl, appUserName: 'gh_1' })).toBe(true)
  expect(await launch('WECHAT')).toBe(true)
  expect(vi.mocked(openMiniProgram).mock.calls).toEqual([[{ id: 'gh_1', path: payUrl }], [{ id: settings.payMiniProgram, path: payUrl }]])
})

test('other payers learn the way back', async () => {
  expect(await launch('ALIPAY')).toBe(true)
  expect(openOutside).toHaveBeenCalledWith(`${payUrl}&thirdPartSchema=tessaro://path=/pages/order/orderDetail?orderNo=12`)
})

test('a payment that nobody takes says so', async () => {
  vi.mocked(hasApp).mockReturnValue(false)
  expect([await launch('WECHAT'), dialogs.toast?.text]).toEqual([false, '未安装微信'])
  expect([await launch('ALIPAY', { payUrl: 'javascript:alert(1)' }), dialogs.toast?.text]).toEqual([false, '无法打开支付页面'])
})
