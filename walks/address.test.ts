/*
 * Drives the app in a browser through its address book, the payment page of an order and the
 * address change of a paid order. The collector signs in at the start of the walks, and the last
 * one adds the seller on a second phone. `fillAddress` fills and saves the form for both order
 * walks, while the first walk taps through its forms itself. Later steps rely on what earlier ones
 * have saved, so their order matters.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/**
 * Expects the address form to be on top. It returns right after the tap on 保存 without waiting for
 * the result, so callers must wait for the page that follows.
 */
async function fillAddress(phone: Page, detail: string) {
  const form = top(phone)
  await form.getByLabel('联系人').fill('晚风')
  await form.getByLabel('手机号码').fill('138 0000 0009')
  await form.getByRole('button', { name: /所在地区/ }).tap()
  for (const name of ['浙江省', '杭州市', '西湖区']) await phone.getByRole('button', { name, exact: true }).tap()
  await form.getByLabel('详细地址').fill(detail)
  await form.getByRole('button', { name: '保存' }).tap()
}

walk('the user completes an old address, adds one from the map and deletes it', async ({ page }) => {
  await signIn(page, collector)
  await page.goto('/#/pagesA/shippingAddressList/index')
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const rows = top(page).getByRole('article')
  await rows.filter({ hasText: '公司' }).getByRole('radio', { name: '设置为默认地址' }).tap()
  await tap('去修改')
  await top(page)
    .getByRole('button', { name: /所在地区/ })
    .tap()
  // The middle level is named just 县, which is also part of 城口县. Without the exact match in `tap`,
  // the name could fit both buttons, and Playwright refuses to tap an ambiguous match.
  for (const name of ['重庆市', '县', '城口县']) await tap(name)
  await tap('保存')
  await rows.filter({ hasText: '重庆市县城口县' }).getByRole('radio', { name: '设置为默认地址' }).tap()
  await rows.filter({ hasText: '重庆市县城口县' }).getByRole('radio', { name: '当前默认地址' }).waitFor()

  await tap('添加收货地址')
  await tap('保存')
  await page.getByText('联系人不能为空').waitFor()
  await top(page).getByLabel('联系人').fill('晚风')
  await top(page).getByLabel('手机号码').fill('138 0000 0009')
  await tap('定位')
  await tap('允许')
  await tap('北京市东城区王府井大街1号')
  await tap('保存')
  const added = rows.filter({ hasText: '北京市东城区王府井大街1号' })
  // The number was typed as 138 0000 0009. The list has to show it without the spaces and with the
  // country code.
  expect(await added.innerText()).toContain('+86 13800000009')
  await added.getByRole('button', { name: '删除' }).tap()
  await tap('确定')
  await added.waitFor({ state: 'detached' })
})

walk('an order uses the address that was added or chosen on its payment page', async ({ page }) => {
  await signIn(page, collector)
  // `void` drops the result of `openPage`, because `evaluate` would wait for a returned promise.
  await page.evaluate(() => void openPage('/pages/order/creatOrder/index', { orderNo: '2026010001' }))
  const order = top(page)
  await order.getByRole('radio', { name: '中转' }).tap()
  await order.getByText('漕溪北路').tap()
  await top(page).getByRole('button', { name: '添加收货地址' }).tap()
  await fillAddress(page, '灵隐路 1 号')
  // The choice of 中转 must have survived the visit to the address form.
  await order.getByRole('radio', { name: '中转', checked: true }).waitFor()
  await order.getByText('灵隐路 1 号').tap()
  // The chosen address also reaches the payment page after a restart of the app.
  await top(page)
    .getByRole('button', { name: /漕溪北路/ })
    .waitFor()
  await page.reload()
  await top(page)
    .getByRole('button', { name: /漕溪北路/ })
    .tap()
  await order.getByText('漕溪北路').waitFor()
})

walk('the address of a paid order changes once the seller agrees', async ({ page: buyer, openPhone, sandbox }) => {
  const orderNo = '2026010002'
  await signIn(buyer, collector)
  await buyer.evaluate((number) => void openPage('/pages/order/orderDetail/index', { orderNo: number }), orderNo)
  await top(buyer).getByRole('button', { name: '更多' }).tap()
  await buyer.getByRole('button', { name: '修改地址' }).tap()
  await top(buyer).getByRole('button', { name: '添加收货地址' }).tap()
  await fillAddress(buyer, '灵隐路 1 号')
  // The next step reads the recorded requests once, without polling, so the form must be done by
  // then.
  await buyer.waitForURL(/orderDetail/)

  const [proposed] = await sandbox.requests('postChgAddressCard')
  const { jsonData = '{}' } = (proposed?.body ?? {}) as { jsonData?: string }
  // The other phone composes this text. Forged parts of it (another order, another address) must be ignored.
  const forged = { ...JSON.parse(jsonData), orderNo: '2026010001', json: { userName: '别人', detailAddress: '别处' } }
  const shop = await openPhone()
  await signIn(shop, seller)
  // The shipping form warns of the pending address change.
  await shop.evaluate((number) => void openPage('/pages/order/ship/index', { orderNo: number }), orderNo)
  await top(shop).getByRole('alert').filter({ hasText: '有修改收货地址的申请待处理' }).waitFor()
  await shop.evaluate((query) => void openPage('/pagesA/addShippingAddress/index', query), { orderNo, jsonData: JSON.stringify(forged) })
  // The region that the buyer entered must appear, although the forged text says 别处 and names
  // another order.
  await top(shop).getByText('浙江省杭州市西湖区').waitFor()
  await top(shop).getByRole('button', { name: '同意' }).tap()
  await top(shop).getByRole('alert').waitFor({ state: 'detached' })
  await top(shop).getByText('浙江省杭州市西湖区灵隐路 1 号').waitFor()
  await buyer.reload()
  await top(buyer).getByText('浙江省杭州市西湖区灵隐路 1 号').waitFor()
})
