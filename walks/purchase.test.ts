/*
 * Three walks follow a purchase from a card's page to the trade proposal in the region "交易方案" and,
 * in the first and last, on to the order. Each picks its cards from the sandbox's cabinets, signs
 * in as the collector and opens the card page by calling the app's own openPage inside the
 * browser. The screen shows what the buyer is told, while the sandbox's request log proves what
 * was or wasn't sent to the server.
 */
import { collector, seller } from '../sandbox/accounts'
import { cardsOf } from '../sandbox/cabinets'
import { titleText } from '../src/look/titleText'
import { expect, signIn, top, walk } from './support'

walk('a card is bought from its page, despite a lost reply and a reload', async ({ page, openPhone, sandbox }) => {
  const wanted = cardsOf(seller).find(({ type, status, switchSt }) => !type && !status && switchSt === 5)
  // The exact name matters, because "购买" is also a part of "立即购买".
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).first().tap()
  const bar = top(page).getByRole('region', { name: '交易方案' })
  const asked = bar.getByRole('button', { name: wanted?.title })
  await signIn(page, collector)
  await page.evaluate((cabinetId) => void openPage('/pages/appHome/CardDetail', { item: { cabinetId } }), wanted?.cabinetId)
  await tap('我想要')
  await asked.tap()

  // The fault applies to one request only, so a second proposal would get a normal reply and raise
  // the count checked below.
  await sandbox.fault({ path: '/api/v2/negociation/postNegociation', lost: true, times: 1 })
  await tap('购买')
  // Asking for an enabled button makes the wait last until the purchase can really go on.
  const buy = bar.getByRole('button', { name: '立即购买', disabled: false })
  await buy.waitFor()
  await page.reload()
  await buy.waitFor()
  // One logged request means that neither the lost reply nor the reload made the app propose the
  // trade again.
  expect(await sandbox.requests('postNegociation')).toHaveLength(1)

  // The card chosen before is ticked in the list.
  await tap('挑选卡片')
  await top(page).getByRole('checkbox', { checked: true }).waitFor()
  await page.goBack()

  await buy.tap()
  await tap('确认订单')
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await page.getByRole('button', { name: '支付', exact: true }).tap()
  await page.waitForURL(/orderDetail/)

  // The sold card is no longer offered, neither on its page nor in the chat.
  await page.goBack()
  await bar.waitFor()
  await page.goBack()
  await top(page).getByRole('button', { name: '交易中' }).waitFor()
  // count() doesn't wait, so zero means something only after "交易中" has appeared.
  expect(await top(page).getByRole('button', { name: '购买' }).count()).toBe(0)
  await page.goBack()
  await bar.waitFor()
  await asked.waitFor({ state: 'detached' })

  const shop = await openPhone()
  await signIn(shop, seller)
  await shop.goto('/#/pages/message/index')
  await top(shop).getByRole('button', { name: '林远' }).first().tap()
  await top(shop).getByText('对方已付款，等待您发货').tap()
  await top(shop).getByText('您卖出的卡').waitFor()
  await top(shop).getByText(titleText(wanted?.title)).waitFor()
})

walk('buying a card asks before it replaces a proposal of its owner, and keeps a lower price', async ({ page, sandbox }) => {
  const [wanted, other] = cardsOf(seller).filter(({ type, status, switchSt }) => !type && !status && switchSt === 5)
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).first().tap()
  const bar = top(page).getByRole('region', { name: '交易方案' })
  // buyerPay counts hundredths of a yuan: 100 is shown as ￥1.00. The rmbPrice in the next walk
  // counts whole yuan.
  const lowered = { to: collector, isSeller: true, isFixedPrice: 1, sellerCabinetIds: [wanted?.cabinetId], buyerPay: 100 }
  await sandbox.act(seller, 'propose trade', lowered)
  await signIn(page, collector)
  // Both rounds end at ￥1.00. The first card keeps the lowered price of the existing proposal, and
  // the second can't replace that proposal until the buyer agrees in the dialog.
  for (const card of [wanted, other]) {
    await page.evaluate((cabinetId) => void openPage('/pages/appHome/CardDetail', { item: { cabinetId } }), card?.cabinetId)
    await tap('购买')
    await bar.getByText('支付 ￥1.00').waitFor()
  }
  await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).tap()
  await bar.getByRole('button', { name: '立即购买', disabled: false }).waitFor()
  expect(await sandbox.requests('postNegociation')).toEqual([])
})

walk('a price that the seller changes under an open page is named before the buyer pays it', async ({ page, sandbox }) => {
  const wanted = cardsOf(seller).find(({ type, status, switchSt }) => !type && !status && switchSt === 5)
  const setPrice = (rmbPrice: number) => sandbox.act(seller, 'change card', { cabinetId: wanted?.cabinetId, rmbPrice })
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).first().tap()
  const bar = top(page).getByRole('region', { name: '交易方案' })
  await signIn(page, collector)
  await page.evaluate((cabinetId) => void openPage('/pages/appHome/CardDetail', { item: { cabinetId } }), wanted?.cabinetId)
  await top(page).getByRole('button', { name: '购买' }).waitFor()
  // The page has already rendered with the old price, so the change can only come to light on the
  // tap.
  await setPrice(800)
  await tap('购买')
  await page.getByText('价格已变为 ￥800.00').waitFor()
  await bar.getByText('支付 ￥800.00').waitFor()

  await setPrice(200)
  // This tap only names the new price. The same button has to be tapped again to reach the order.
  await tap('立即购买')
  await page.getByText('价格已变为 ￥200.00').waitFor()
  await bar.getByText('支付 ￥200.00').waitFor()
  await tap('立即购买')
  // The order page must be ready before the price moves. Otherwise it could load with 900 at once,
  // and nothing would change under the buyer.
  await top(page).getByRole('button', { name: '确认订单', disabled: false }).waitFor()
  await setPrice(900)
  await tap('确认订单')
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await page.getByText('价格已变为 ￥900.00，请返回聊天重新购买').waitFor()
  expect(await sandbox.requests('order/submit')).toEqual([])
})
