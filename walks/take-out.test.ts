/*
 * Tests paying for shipment from the warehouse under lost replies, failed requests and a changing
 * balance. `ask` changes the account from outside the browser, as a second phone would, and
 * `sandbox.fault` breaks chosen replies, so the app has to notice that its own data is out of
 * date. The final assertions look at the recorded orders and payments.
 */
import type { Page } from 'playwright-core'
import { accounts, collector, createToken, memberIds } from '../sandbox/accounts'
import type { Sandbox } from './sandbox'
import { expect, signIn, top, walk } from './support'

const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap()

/** Sends a request as the account's other phone does. */
async function ask<Result>({ url }: Sandbox, userId: number, path: string, body: object): Promise<Result> {
  const account = accounts.get(userId)
  const headers = { 'content-type': 'application/json', token: account ? createToken(account) : '' }
  const reply = await fetch(`${url}/api/v2/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return ((await reply.json()) as { data: Result }).data
}

walk(
  'a card is shipped from the warehouse by air: ordered once despite a lost reply and a reload, then paid',
  async ({ page, sandbox }) => {
    const office = { userName: '林远', userPhone: '13800000001', provinceName: '上海市', cityName: '上海市', regionName: '黄浦区' }
    // Added before the app signs in. Its id is kept, because the last assertion expects the second
    // payment to use it.
    const { addressId } = await ask<{ addressId: number }>(sandbox, collector, 'address', { ...office, detailAddress: '外滩 1 号' })
    await signIn(page, collector)
    await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
    await top(page).getByRole('button', { name: '取卡', exact: true }).waitFor()
    await tap(page, '取卡')
    // The cheapest card, because shipping is free for expensive ones.
    await top(page).getByRole('checkbox', { name: /\w/ }).last().tap()
    await tap(page, '确认')
    await top(page).getByRole('radio', { name: '空运' }).tap()
    await top(page).getByText('￥23.00', { exact: true }).waitFor()
    // The order reaches the server but its reply is lost, and the payment that follows fails. The
    // app must go on from the existing order, not send another.
    await sandbox.fault({ path: '/api/v2/userWare/withDrawOutMyWareCard', lost: true, times: 1 })
    await sandbox.fault({ path: '/api/v2/order/pay', resultCode: 500, message: '系统繁忙', times: 1 })
    await tap(page, '确认订单')
    await page.getByRole('button', { name: '确定', exact: true }).tap()
    await page.getByText('系统繁忙').waitFor()
    await top(page).getByText('漕溪北路').tap()
    await top(page).getByRole('button', { name: '选择该地址' }).last().tap()
    await top(page).getByText('￥23.00', { exact: true }).waitFor()
    await page.reload()
    await top(page).getByText('￥23.00', { exact: true }).waitFor()
    await tap(page, '确认订单')
    await page.getByRole('button', { name: '确定', exact: true }).tap()
    await page.getByText('请求成功，等待中转仓发货').waitFor()
    await top(page).getByRole('button', { name: '取卡', exact: true }).waitFor()

    const bodies = (await sandbox.requests('withDrawOutMyWareCard')).map(({ body }) => body as { transSportType: number })
    expect(bodies.map(({ transSportType }) => transSportType)).toEqual([3])
    const payments = (await sandbox.requests('order/pay')).map(({ body }) => body as { addressId: number })
    // The failed payment used address 1, and the successful one the address chosen afterwards,
    // which therefore survived the reload.
    expect(payments.map((payment) => payment.addressId)).toEqual([1, addressId])
  },
)

walk('the wallet pays only the displayed postage: its balance is loaded before, and again at the tap', async ({ page, sandbox }) => {
  const [friend = 0] = memberIds
  await sandbox.act(friend, 'store card', { title: '银折', price: 99.99 })
  await signIn(page, friend)
  await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
  await tap(page, '取卡')
  await top(page).getByRole('checkbox', { name: '银折' }).tap()
  // Without the balance the costs are incomplete, so the page has to offer 重新计算费用. The fault hits
  // one request, and the retry succeeds.
  await sandbox.fault({ path: '/api/v1/user/balance', status: 500, times: 1 })
  await tap(page, '确认')
  await tap(page, '重新计算费用')
  await top(page).getByText('余额支付(余额不足)').waitFor()

  // The first request creates the recharge and returns a payment address; posting to that address
  // pays it. Amounts are in hundredths of a yuan, so 1000 adds ￥10.00.
  async function topUp(amount: number) {
    const request = { amount, payChannel: 'ALIPAY', redirectUrl: '' }
    const { buyerPayUrl } = await ask<{ buyerPayUrl: string }>(sandbox, friend, 'order/rechargeSubmit', request)
    await fetch(buyerPayUrl, { method: 'POST' })
  }
  await topUp(1000)
  // The page still shows the old balance. The tap loads it again and finds that ￥12.00 less ￥10.00
  // leaves ￥2.00, so it stops and shows the new amount instead of ordering.
  await tap(page, '确认订单')
  await page.getByRole('alertdialog').getByRole('button', { name: '确定', exact: true }).tap()
  await page.getByText('应付金额已变为 ￥2.00').waitFor()
  await top(page).getByText('-￥10.00').waitFor()

  // Without enough balance, nothing is ordered.
  await top(page).getByRole('radio', { name: '余额支付' }).tap()
  await tap(page, '确认订单')
  await page.getByText('余额不足', { exact: true }).waitFor()
  // If the payment changes just before a tap, the button ignores that tap: here from 2 yuan by another channel to the wallet alone.
  await page.evaluate(() => void openPage('/pages/protocol/index', { type: 'trade' }))
  await page.getByText('用户交易协议').first().waitFor()
  await topUp(1000)
  // The delay lets the covered page appear with its old amounts first; the second ￥10.00 then
  // makes the wallet cover the full ￥12.00.
  await sandbox.fault({ path: '/api/v1/user/balance', delay: 1000, times: 1 })
  await page.goBack()
  // Amount and hold are tested in one call, because the hold is brief and could end between two
  // calls.
  await page.waitForFunction(() => {
    const screen = document.querySelector('[data-page]:not([inert])')
    const button = screen?.querySelector('.main-button')
    return screen?.textContent?.includes('-￥12.00') && button && holdsTapOn(button)
  })
  expect(await sandbox.requests('withDrawOutMyWareCard')).toEqual([])
})
