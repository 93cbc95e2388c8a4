/*
 * Walks through the page of a single card as buyer and as owner: buying, paying, taking the card
 * down and opening a chat. The page is opened with openPage and an item holding the card's ids,
 * and the steps then follow the buttons it offers. Those buttons reflect the state of the order,
 * so several checks consist of going back and finding a different button.
 */
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/** A card of the seller's, listed for offers. */
const listed = { cabinetId: 600_037, offerId: 800_037 }

walk('a listed card can be bought at its price, and taken down by its owner', async ({ page, openPhone }) => {
  await signIn(page, collector)
  await page.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), listed)
  // Takes only the amount out of the price element, for example "￥ 1,280" without the words around
  // it.
  const price = /￥\s*[\d,.]+/.exec(await top(page).locator('.price').innerText())?.[0] ?? '-'
  await top(page).getByRole('button', { name: '购买' }).tap()
  await top(page).getByRole('button', { name: '确认订单' }).waitFor()
  // White space is removed on both sides because the two pages may space the amount differently:
  // "￥ 1,280" and "￥1,280" both become "￥1,280".
  expect((await top(page).innerText()).replace(/\s/g, '')).toContain(price.replace(/\s/g, ''))

  // The card belongs to the seller, so the owner's part needs a second phone with another account.
  const owner = await openPhone()
  await signIn(owner, seller)
  await owner.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), listed)
  await owner.getByRole('button', { name: '管理' }).tap()
  await owner.getByRole('button', { name: '下架' }).tap()
  await owner.getByRole('button', { name: '确定' }).tap()
  await owner.getByRole('button', { name: '已下架' }).waitFor()
})

walk('the page of a card that the user has bought leads to the payment, then shows that the card is sold', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // Only the first payment is refused. The order exists by then, which is why the card's page
  // offers 去付款 after going back.
  await sandbox.fault({ path: '/api/v2/order/pay', resultCode: 500, message: '余额不足', times: 1 })
  await page.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), listed)
  await top(page).getByRole('button', { name: '购买' }).tap()
  await top(page).getByRole('button', { name: '确认订单' }).tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await page.getByText('余额不足').waitFor()
  await page.goBack()
  await top(page).getByRole('button', { name: '去付款' }).tap()
  await top(page).getByRole('button', { name: '立即支付' }).tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  // The match is exact because 立即支付 contains 支付 as well.
  await page.getByRole('button', { name: '支付', exact: true }).tap()
  // Going back too early would leave from the payment page, before the order is paid.
  await page.waitForURL(/orderDetail/)
  await page.goBack()
  await top(page).getByRole('button', { name: '已售出' }).waitFor()
})

walk('"我想要" on the page of a card opens the chat with its owner', async ({ page }) => {
  await signIn(page, collector)
  // Wait until the chats are connected.
  await page.goto('/#/pages/message/index')
  await top(page).getByRole('article').first().waitFor()
  await page.evaluate(() => void openPage('/pages/appHome/CardDetail', { item: { cabinetId: 600_033 } }))
  // The button in the heading opens a page with myHomePage in its address. Going back must restore
  // the card's page with 我想要 still usable.
  await top(page).getByRole('heading', { level: 1 }).getByRole('button').tap()
  await page.waitForURL(/myHomePage/)
  await page.goBack()
  await top(page).getByRole('button', { name: '我想要' }).tap()
  // The hash is read inside the page and polled, since the chat opens some time after the tap.
  await expect.poll(() => page.evaluate(() => location.hash)).toContain('message/chat')
  await top(page).getByText('晨光卡社').first().waitFor()
})
