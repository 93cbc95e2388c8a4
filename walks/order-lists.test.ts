/*
 * Works in the order lists of buyer and seller: combined payment with its limit of twenty, and
 * single actions from a row. The helpers open a list at a tab and then look only at the visible
 * panel, so rows of other tabs are not counted. Titles and counts are read before an action and
 * compared afterwards, also on the other side's phone.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/** Opens a list of orders at one of its tabs. */
async function openOrders(phone: Page, page: 'index' | 'auctionOrder', type: 1 | 2, current: number) {
  await phone.evaluate(([path, query]) => void openPage(path, query), [`/pages/my/myOrder/${page}` as const, { type, current }] as const)
  // Several tabs can be selected at once, and waiting on more than one match would be an error,
  // hence last().
  await top(phone).getByRole('tab', { selected: true }).last().waitFor()
}
const rows = (phone: Page) => top(phone).locator('[role=tabpanel]:visible').getByRole('article')
const tab = (phone: Page, name: string) => top(phone).getByRole('tab', { name }).tap()

walk('at most twenty won auctions can be paid together', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await openOrders(page, 'auctionOrder', 2, 1)
  await rows(page).first().waitFor()

  // Load the next page, which contains further orders.
  await page.mouse.move(200, 500)
  const listRequests = () => sandbox.requests('auction/list')
  // Scrolls until a second page of the list has been requested, so that there are more rows than
  // can be paid together.
  while ((await listRequests()).length < 2) await page.mouse.wheel(0, 1500)
  await top(page).getByRole('checkbox', { name: '全选' }).tap()
  const pay = top(page).getByRole('button', { name: /^竞价合并支付/ })
  // Selecting all stops at the limit, although the list goes on.
  await pay.filter({ hasText: '(20/20)' }).waitFor()

  const unticked = rows(page).getByRole('checkbox', { checked: false })
  while ((await unticked.count()) === 0) await page.mouse.wheel(0, 600)
  // The twenty-first row is refused with a message. Unticking a row afterwards gives 19, which
  // shows that the refused one was not added.
  await unticked.first().tap()
  await page.getByText('竞价合并支付最多20单').waitFor()
  await rows(page).getByRole('checkbox', { checked: true }).first().tap()
  await pay.filter({ hasText: '(19/20)' }).waitFor()

  // Both clicks happen in one script, so the app cannot render in between. A second payment page
  // would still cover the list after the single step back below.
  await pay.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await page.locator('[data-page="pages/order/payOrderList/index"]').first().waitFor()
  await page.goBack()
  await pay.filter({ hasText: '(19/20)' }).waitFor()
})

walk('both sides find an order under its current status, and can act from its row', async ({ page, sandbox, openPhone }) => {
  const shop = await openPhone()
  await Promise.all([signIn(page, collector), signIn(shop, seller)])
  await openOrders(page, 'index', 2, 3)
  await openOrders(shop, 'index', 1, 4)
  await rows(shop).first().waitFor()
  const before = await rows(shop).count()

  const parcel = rows(page).filter({ hasText: '晨光卡社' }).first()
  // The title is the link between the two phones: it identifies the same order in the buyer's and
  // the seller's list.
  const title = await parcel.getByRole('button').first().innerText()
  await parcel.getByRole('button', { name: '确认收货' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByText('收货成功').waitFor()
  await rows(page).filter({ hasText: title }).waitFor({ state: 'detached' })

  // The seller's list updates too.
  const sold = rows(shop).filter({ hasText: title })
  await sold.getByRole('button', { name: '去评价' }).tap()
  await shop.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await shop.getByText('评价成功').waitFor()
  await sold.getByRole('button', { name: '去评价' }).waitFor({ state: 'detached' })
  // The rated order stays in the seller's list and loses just its button. The list is therefore
  // one row longer than before the buyer's confirmation.
  expect(await rows(shop).count()).toBe(before + 1)

  // A won auction appears as unpaid in both lists.
  await sandbox.act(seller, 'end', { auctionItemId: 500004 })
  // The number in the tab's label must already include the auction that has just ended.
  await tab(page, '待付款')
  await top(page)
    .getByRole('tab', { name: /待付款\s*27/ })
    .waitFor()
  await openOrders(page, 'auctionOrder', 2, 1)
  await rows(page).first().getByRole('button', { name: '去付款' }).waitFor()
})
