/*
 * Plays the bargaining over a listing from both sides: the page under test is the buyer's or the
 * owner's, and the other party acts on a second phone or through `sandbox.act`. `openCard` signs
 * the collector in, opens the bargaining sheet and returns the price. The walks derive their
 * offers as fractions of it, which decides whether the listing's rules answer at once or a person
 * has to. `enterPrice` types and confirms an offer in the open sheet, and the recorded `postBid`
 * requests show what was sent.
 */
import type { Page } from 'playwright-core'
import { broker, collector, newcomer, seller } from '../sandbox/accounts'
import { cardsOf } from '../sandbox/cabinets'
import { ebayBuyer } from '../src/serve/order'
import { expect, signIn, top, walk } from './support'

/** A listing of the seller's. It refuses offers below half its price automatically, and accepts those above nine tenths. */
const offerId = 800_027

/** A listing of the collector's that is also on eBay. */
const ebayListing = 800_017

/**
 * Needs the open sheet and a whole amount, as it taps the digits one by one: 45 becomes 4 and 5.
 * It returns once the sheet is gone, so it doesn't suit amounts that the sheet rejects.
 */
async function enterPrice(page: Page, amount: number) {
  const sheet = page.getByRole('dialog', { name: '议价', exact: true })
  for (const key of String(amount)) await sheet.getByRole('button', { name: key, exact: true }).tap()
  await sheet.getByRole('button', { name: '出价' }).tap()
  await page.getByRole('alertdialog', { name: '是否确认议价' }).getByRole('button', { name: '确定' }).tap()
  await sheet.waitFor({ state: 'detached' })
}

/**
 * Ends with the tap on 议价, so before a first offer `enterPrice` can follow directly.
 */
async function openCard(page: Page) {
  await signIn(page, collector)
  await page.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), { offerId })
  // Cuts off the approximate amount after ≈, then whatever is neither digit nor point: "￥1,234.50
  // ≈ $170" becomes 1234.50, and the result is 1235. Without the first cut, the digits of both
  // amounts would run together. The flag `s` lets the cut go past line breaks.
  const price = Number((await top(page).locator('.price').first().innerText()).replace(/≈.*/s, '').replace(/[^\d.]/g, ''))
  await top(page).getByRole('button', { name: '议价' }).tap()
  return Math.round(price)
}

walk('buyer and owner bargain until they agree, and the buyer pays', async ({ page, openPhone, sandbox }) => {
  const price = await openCard(page)
  // Six tenths lie between the two automatic limits, so the offer waits for the owner. For a price
  // of 1000, it is 600.
  const offered = Math.round(price * 0.6)
  await enterPrice(page, offered)
  await top(page).getByText('我的当前报价').waitFor()
  expect((await sandbox.requests('postBid')).map(({ body }) => body)).toEqual([{ auctionOfferID: offerId, offerPrice: offered }])

  const owner = await openPhone()
  await signIn(owner, seller)
  await owner.evaluate((query) => void openPage('/pages/my/myQuote/QuotationDetail', query), { id: offerId, buyerId: collector })
  await top(owner).getByRole('button', { name: '拒绝并报价' }).tap()
  await enterPrice(owner, Math.round(price * 0.8))
  await top(owner).getByText('我的当前报价').waitFor()

  // The buyer's page is still open and shows the reply.
  await top(page).getByText('对方当前报价').waitFor()
  // Back on the card, the same button now leads to the running thread, where the owner's reply can
  // be accepted.
  await page.goBack()
  await top(page).getByRole('button', { name: '议价' }).tap()
  await top(page).getByRole('button', { name: '同意' }).tap()
  const question = page.getByRole('alertdialog', { name: '是否同意议价' })
  await question.waitFor()
  // When another page opens, the dialog is hidden until the user returns.
  await page.evaluate(() => void openPage('/pages/auction/index', { auctionItemId: 500_015 }))
  await question.waitFor({ state: 'detached' })
  await page.goBack()
  // `question` is looked up anew here, so it finds the dialog again after the return.
  await question.getByRole('button', { name: '确定' }).tap()
  await top(page).getByRole('button', { name: '立即支付' }).waitFor()
})

walk('the dialog to accept an offer closes when the card is sold to someone else', async ({ page, sandbox }) => {
  // No card page is open yet, so the price comes from the sandbox's own data.
  const price = cardsOf(seller).find((card) => card.offerId === offerId)?.rmbPrice ?? 0
  await sandbox.act(collector, 'offer', { offerId, price: Math.round(price * 0.6) })
  await signIn(page, seller)
  await page.evaluate((query) => void openPage('/pages/my/myQuote/QuotationDetail', query), { id: offerId, buyerId: collector })
  await top(page).getByRole('button', { name: '同意' }).tap()
  const question = page.getByRole('alertdialog', { name: '是否同意议价' })
  await question.waitFor()
  // This offer is accepted automatically.
  await sandbox.act(broker, 'offer', { offerId, price })
  await page.getByText('商品已售出').waitFor()
  await question.waitFor({ state: 'detached' })
})

walk('a first offer joins the thread that the other phone of the account has opened', async ({ page, openPhone, sandbox }) => {
  const price = await openCard(page)
  // The sheet must be open here before the other phone makes its offer, so that this page starts
  // from a state without a thread.
  await page.getByRole('dialog', { name: '议价', exact: true }).waitFor()
  const other = await openPhone()
  await openCard(other)
  await enterPrice(other, Math.round(price * 0.6))
  await top(other).getByText('我的当前报价').waitFor()

  await enterPrice(page, Math.round(price * 0.7))
  await top(page).getByText('我的当前报价').waitFor()
  // One request from each phone: the second offer was sent once and not repeated when it met the
  // existing thread.
  expect((await sandbox.requests('postBid')).length).toBe(2)
})

walk('an offer above the price is rejected, and an offer for a deal already made opens the order', async ({ page, sandbox }) => {
  const price = await openCard(page)
  const sheet = page.getByRole('dialog', { name: '议价', exact: true })
  // Two zeros too many: for a price of 1000, this types 60000. The keys are tapped here because
  // `enterPrice` would wait for a confirmation that doesn't come.
  for (const key of `${Math.round(price * 0.6)}00`) await sheet.getByRole('button', { name: key, exact: true }).tap()
  await sheet.getByRole('button', { name: '出价' }).tap()
  await page.getByText('您的出价高于一口价').waitFor()
  // Two deletions, one for each extra zero, bring the amount back to six tenths.
  for (const _ of '00') await sheet.getByRole('button', { name: '删除' }).tap()
  await sheet.getByRole('button', { name: '出价' }).tap()
  await page.getByRole('alertdialog', { name: '是否确认议价' }).getByRole('button', { name: '确定' }).tap()
  await top(page).getByText('我的当前报价').waitFor()

  await sandbox.act(seller, 'offer', { offerId, buyerId: collector, price: Math.round(price * 0.8) })
  await page.reload()
  await top(page).getByRole('button', { name: '重新议价' }).tap()
  // This happens on the account's other phone.
  await sandbox.act(collector, 'accept offer', { offerId })
  // The sheet was opened before the deal, so this offer comes too late. The page must show the
  // deal instead of a new offer.
  await enterPrice(page, Math.round(price * 0.7))
  await top(page).getByRole('button', { name: '对方已同意(去支付)' }).waitFor()
  // The offers of six and seven tenths. The excessive amount was stopped before any request.
  expect((await sandbox.requests('postBid')).length).toBe(2)
})

walk('the buyer can make a new offer after a refusal or when an offer has expired', async ({ page, sandbox }) => {
  const price = await openCard(page)
  // Three tenths are below the automatic limit of half the price, so the refusal comes without the
  // owner.
  await enterPrice(page, Math.round(price * 0.3))
  await top(page).getByRole('button', { name: '去报价' }).tap()
  await enterPrice(page, Math.round(price * 0.6))
  await top(page).getByText('我的当前报价').waitFor()

  // Makes the offer 25 hours older, after which the page must treat it as expired and offer 重新报价.
  await sandbox.act(seller, 'age offers', { offerId, hours: 25 })
  await page.goBack()
  await top(page).getByRole('button', { name: '议价' }).tap()
  await top(page).getByRole('button', { name: '重新报价' }).tap()
  const sheet = page.getByRole('dialog', { name: '议价', exact: true })
  await sheet.waitFor()
  // This happens on the account's other phone.
  await sandbox.act(collector, 'offer', { offerId, price: Math.round(price * 0.7) })
  await page.getByText('您已在其他设备上报价').waitFor()
  await sheet.waitFor({ state: 'hidden' })
  // The page is still open when the owner accepts.
  await sandbox.act(seller, 'accept offer', { offerId, buyerId: collector })
  // The match is exact because 对方已同意(去支付), the text for the other party's consent, contains this
  // one.
  await top(page).getByRole('button', { name: '已同意(去支付)', exact: true }).waitFor()
})

walk('an owner makes one counteroffer on eBay, in dollars, although the reply is lost', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate((query) => void openPage('/pages/my/myQuote/QuotationDetail', query), { id: ebayListing, buyerId: ebayBuyer })
  const screen = top(page)
  await screen.getByRole('button', { name: '拒绝并报价' }).tap()
  await screen.getByRole('checkbox').first().tap()
  await screen.getByRole('button', { name: '确认' }).tap()
  // The offer is stored but its reply gets lost. The page must still report success, and the
  // single entry in `sent` shows that it didn't send the offer again.
  await sandbox.fault({ path: '/api/v3/bidorder/postBid', times: 1, lost: true })
  await enterPrice(page, 45)
  await page.getByText('报价成功').waitFor()
  await screen.getByRole('button', { name: '拒绝并报价' }).tap()
  await expect.poll(() => screen.getByRole('checkbox').count()).toBe(1)
  const sent = (await sandbox.requests('postBid')).map(({ body }) => body)
  // The 45 goes out as `usdOfferPrice`, not as the `offerPrice` of other offers.
  expect(sent).toEqual([{ auctionOfferID: ebayListing, auctionOfferDetailID: expect.any(Number), usdOfferPrice: 45 }])
})

walk('the first offer requires a signed contract, if the operators have configured that', async ({ page, sandbox }) => {
  // Set before the sign-in, so that the app starts with this configuration.
  await sandbox.act(collector, 'configure', { needSignOfferContract: '1' })
  await signIn(page, collector)
  await page.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), { offerId })
  const bargain = top(page).getByRole('button', { name: '议价' })
  await bargain.tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  const contract = page.frameLocator('iframe')
  // Sends the click straight to the button in the frame, without Playwright's checks that a finger
  // could reach it.
  await contract.getByRole('button', { name: '签署' }).dispatchEvent('click')
  await contract.getByText('签署成功').waitFor()
  await page.getByRole('button', { name: '返回' }).last().tap()
  await bargain.tap()
  await page.getByText('您的议价金额').waitFor()
  // Both taps on 议价 together cause one check: after the signature, the sheet opens without
  // another.
  expect(await sandbox.requests('isSignFascOfferContract')).toHaveLength(1)
})

walk('the empty list of received offers has a button to list a card', async ({ page }) => {
  // This account has received no offers, which the empty list depends on.
  await signIn(page, newcomer)
  await page.evaluate(() => void openPage('/pages/my/myQuote/index'))
  await top(page).getByRole('button', { name: '去上架卡片' }).tap()
  await page.getByRole('button', { name: '手动录入上架' }).tap()
  await page.getByRole('dialog', { name: '接报价协议' }).waitFor()
})
