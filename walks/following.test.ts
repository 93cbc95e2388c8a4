/*
 * Checks that open pages keep up with changes made elsewhere: bids, offers, orders, withdrawals
 * and cards. A walk usually opens a page with openPage inside the browser, changes data through
 * sandbox.act or a direct request from ask, and then waits for the new text without touching that
 * page. Some walks cover the page and return to it, fail its requests or fake a long sleep.
 * Recorded request counts show when the app asked again, or that it did not.
 */
import type { Page } from 'playwright-core'
import { accounts, broker, collector, createToken, seller, smsCode } from '../sandbox/accounts'
import type { Sandbox } from './sandbox'
import { expect, signIn, top, walk } from './support'

/**
 * Looks only in the visible feed of the top page, so rows of hidden feeds don't shift the
 * positions used with first and nth. The locator is evaluated again at each use.
 */
const rows = (phone: Page) => top(phone).locator('[role=feed]:visible').getByRole('article')

/** Sends a request as this user, without a phone. */
async function ask(sandbox: Sandbox, userId: number, method: 'POST' | 'PUT' | 'DELETE', path: string, body: object) {
  const account = accounts.get(userId)
  // An id without an account sends an empty token instead of throwing.
  const token = account ? createToken(account) : ''
  const reply = await fetch(sandbox.url + path, {
    method,
    headers: { token, 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })
  // Only the data part is returned. The status is not looked at, so a refused request shows up in
  // a later wait and not here.
  return ((await reply.json()) as { data: unknown }).data
}

walk('a long list of bids updates the visible rows, even if auctions above them end', async ({ page, sandbox }) => {
  const ids = Array.from({ length: 40 }, (_, n) => 500_001 + n)
  // Bids on ended auctions fail.
  const bid = (who: number, price: number) =>
    Promise.allSettled(ids.map((auctionItemId) => sandbox.act(who, 'bid', { auctionItemId, price })))
  // The bids are placed before the sign-in, so the list already contains them when it first loads.
  await bid(collector, 100_000)
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/auction/bidding/index'))
  await rows(page).first().waitFor()
  // Wheel events go to whatever lies under the pointer, so it must be over the list before
  // scrolling.
  await page.mouse.move(200, 500)
  const twentieth = top(page).locator('[role=feed]:visible [aria-posinset="20"]')
  // isVisible answers at once, and with false for a row that is not rendered, so the loop scrolls
  // 400 pixels at a time until the twentieth row exists.
  while (!(await twentieth.isVisible())) await page.mouse.wheel(0, 400)
  await twentieth.scrollIntoViewIfNeeded()
  // From here on the row is found by its title, because its position can change when auctions
  // above it end.
  const title = await twentieth.getByRole('button').first().innerText()
  const seen = rows(page).filter({ hasText: title })
  await seen.getByText('您领先').waitFor()

  await Promise.allSettled(ids.slice(0, 8).map((auctionItemId) => sandbox.act(seller, 'end', { auctionItemId })))
  // 200,000 beats the collector's 100,000, so the watched row must change from leading to outbid.
  await bid(seller, 200_000)
  await seen.getByText('已被超过').waitFor()
})

walk('both sides see the state of an offer in their lists, and continue after failed requests', async ({ page, sandbox, openPhone }) => {
  const offerId = 800_027
  const owner = await openPhone()
  await Promise.all([signIn(page, collector), signIn(owner, seller)])
  await sandbox.act(collector, 'offer', { offerId, price: 800 })
  for (const phone of [page, owner]) await phone.evaluate(() => void openPage('/pages/my/myQuote/index'))
  await top(page).getByRole('tab', { name: '给出的报价' }).tap()
  // Both names are locators, not fixed elements, so each wait below reads the row as it is at that
  // moment.
  const [made, received] = [rows(page).first(), rows(owner).first()]
  await made.getByText('等待对方的回复').waitFor()
  await received.getByText('等待我的回复').waitFor()

  await sandbox.act(seller, 'refuse offer', { offerId, buyerId: collector })
  await made.getByText('已拒绝').waitFor()
  // 25 hours are enough for the seller's list to show the refused offer as lapsed. The new offer
  // of 801 must then bring the row back to waiting.
  await sandbox.act(seller, 'age offers', { offerId, hours: 25 })
  await received.getByText('已失效').waitFor()
  await sandbox.act(collector, 'offer', { offerId, price: 801 })
  await received.getByText('等待我的回复').waitFor()

  await made.getByRole('button').first().tap()
  await top(page).getByText('我的当前报价').waitFor()
  // The next two matching requests of the collector fail, and the counter-offer of 900 comes right
  // after, so the open page has to get past the failures to show it.
  await sandbox.fault({ path: '/api/v3/bidorder/*', status: 502, userId: collector, times: 2 })
  await sandbox.act(seller, 'offer', { offerId, buyerId: collector, price: 900 })
  await top(page).getByText('对方当前报价').waitFor()
})

walk('a page shows changes from elsewhere when the user returns to it', async ({ page, sandbox }) => {
  await signIn(page, collector)
  /** Runs `happens` while another page covers this one. */
  const meanwhile = async (happens: () => Promise<unknown>) => {
    await page.evaluate(() => void openPage('/pages/my/discountCoupon/index'))
    // The covering page must be on the screen before the change happens. Otherwise the page below
    // could pick the change up while it is still in front.
    await top(page).getByText('抵用券').first().waitFor()
    await happens()
    await page.goBack()
  }
  await page.evaluate(() => void openPage('/pages/my/wallet/withdraw/index', { withdrawType: 1 }))
  await top(page).getByText('138****0001').waitFor()
  const changed = { aliPayLogonId: '13912345678', realName: '林小远', smsCode }
  await meanwhile(() => ask(sandbox, collector, 'POST', '/api/v2/order/setAccountAliPayInfo', changed))
  // The page masks the middle four digits: 13912345678 appears as 139****5678.
  await top(page).getByText('139****5678').waitFor()

  await ask(sandbox, collector, 'POST', '/api/v2/order/withdraw', { amount: 200, smsCode })
  await page.evaluate(() => void openPage('/pages/my/wallet/withdrawalsRecord/index'))
  await rows(page).first().getByText('审核中').waitFor()
  await meanwhile(() => sandbox.act(collector, 'review withdrawal', { reason: '户名不符' }))
  await rows(page).first().getByText('户名不符').waitFor()

  // A page size of 1 fetches a single card of the seller, whose id is all that the rest of the
  // walk needs.
  const search = { page: 1, pageSize: 1, userID: seller, type: 0, status: '0,1', switchSt: '5,7' }
  const { cardCabinet } = (await ask(sandbox, seller, 'POST', '/search/cabinetItem', search)) as { cardCabinet: { cabinetId: number }[] }
  const cabinetId = cardCabinet[0]?.cabinetId ?? 0
  await page.evaluate((item) => void openPage('/pages/appHome/CardDetail', { item }), { cabinetId })
  await top(page).getByRole('button', { name: '我想要' }).waitFor()
  await meanwhile(() => ask(sandbox, seller, 'PUT', '/api/v2/cabinet/card', { cardsUpdateDetail: [{ cabinetId, rmbPrice: 123_456 }] }))
  await top(page).getByText('123,456').first().waitFor()
  await meanwhile(() => ask(sandbox, seller, 'DELETE', '/api/v2/cabinet/deleteItems', { cabinetIds: [cabinetId] }))
  await top(page).getByText('卡片不存在').waitFor()
  // The count does not wait, so it is taken only after the message about the missing card has
  // appeared.
  expect(await top(page).getByRole('button', { name: '我想要' }).count()).toBe(0)
})

walk('rows keep their order while others bid, and show new prices when the user returns', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // Only the first rows, because the number of rows rendered below the screen varies.
  const titles = () =>
    rows(page).evaluateAll((all) => all.slice(0, 4).map((row) => /20\d\d.*/.exec(row.textContent ?? '')?.[0].slice(0, 40)))
  await rows(page).first().waitFor()
  const before = await titles()
  // The first recorded search is the one that filled the list. Sending its body again gives the
  // auction ids in the order of the rows, which don't reveal them here.
  const { body } = (await sandbox.requests('searchAuctionItem'))[0] ?? {}
  const found = (await ask(sandbox, collector, 'POST', '/search/searchAuctionItem', body as object)) as {
    cardCabinet: { auctionItemId: number }[]
  }
  const [, second, third] = found.cardCabinet
  // Opening an auction covers the list, so the bids below are made while the user is away from it.
  await rows(page).nth(1).getByRole('button').first().tap()
  await top(page).getByText('竞价详情').waitFor()
  // Adding the user id gives the two bidders different prices. For the third row, 2,000,000 plus
  // an id from 10,000 to 10,009 is shown as 2,010,00 and one more digit, which the pattern below
  // accepts for either bidder.
  for (const [auction, price] of [
    [second, 1_000_000],
    [third, 2_000_000],
  ] as const)
    for (const who of [seller, broker]) await sandbox.act(who, 'bid', { auctionItemId: auction?.auctionItemId, price: price + who })
  await page.goBack()
  await rows(page)
    .nth(2)
    .getByText(/2,010,00/)
    .waitFor()
  // Read only after a new price is visible, so the comparison covers the refreshed rows and not
  // the old ones.
  expect(await titles()).toEqual(before)
})

walk('an order stays on the screen while the backend fails', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const orderNo = '2026010002'
  await page.evaluate((query) => void openPage('/pages/order/orderDetail/index', query), { orderNo })
  await top(page).getByText(orderNo).waitFor()
  const count = async () => (await sandbox.requests(`order/${orderNo}`)).length
  // Covers both ways to fail: an error code with a message in the reply, and an HTTP error status.
  for (const fault of [{ resultCode: 500, message: '系统繁忙' }, { status: 500 }]) {
    const asked = await count()
    await sandbox.fault({ path: `/api/v2/order/${orderNo}`, times: 2, ...fault })
    // The online event makes the app load the order again. Each fault applies twice, so waiting
    // for two more requests lets both failures happen before the screen is checked.
    await page.evaluate(() => void window.dispatchEvent(new Event('online')))
    await expect.poll(count).toBeGreaterThanOrEqual(asked + 2)
    expect(await top(page).getByText(orderNo).count()).toBe(1)
  }
})

walk('an offer thread is polled, but the market refreshes only when the user returns to it', async ({ page, sandbox, openPhone }) => {
  const offerId = 800_027
  const market = await openPhone()
  await Promise.all([signIn(page, collector), signIn(market, seller)])
  await sandbox.act(collector, 'offer', { offerId, price: 800 })
  await market.evaluate(() => void openPage('/pages/appHome/quote/index'))
  await rows(market).first().waitFor()
  const searches = async () => (await sandbox.requests('searchOfferItem')).length
  const before = await searches()
  await page.evaluate((id) => void openPage('/pages/my/myQuote/QuotationDetail', { id }), offerId)
  // Nobody touches either phone during this wait. Three history requests prove the polling, and
  // give the market the same time in which it must not search.
  await expect.poll(async () => (await sandbox.requests('bidHist')).length).toBeGreaterThanOrEqual(3)
  expect(await searches()).toBe(before)
  await market.evaluate(() => void openPage('/pages/my/discountCoupon/index'))
  await top(market).getByText('抵用券').first().waitFor()
  await market.goBack()
  // Exactly one more search: returning to the market refreshes it once.
  await expect.poll(searches).toBe(before + 1)
})

walk('after a long sleep, offers are polled again without a touch', async ({ page, sandbox }) => {
  const offerId = 800_027
  await signIn(page, collector)
  await sandbox.act(collector, 'offer', { offerId, price: 800 })
  await page.evaluate(() => void openPage('/pages/my/myQuote/index'))
  await top(page).getByRole('tab', { name: '给出的报价' }).tap()
  const offer = rows(page).first()
  await offer.getByText('等待对方的回复').waitFor()
  // Without chats, no message announces the answer.
  await sandbox.fault({ path: 'socket' })
  const count = async () => (await sandbox.requests('mySelfOfferOut')).length
  const before = await count()
  // Fakes the sleep inside the page: it becomes hidden, the clock jumps, and it becomes visible
  // again. Only performance.now moves, by 20 minutes or 1,200,000 ms.
  await page.evaluate(() => {
    const setVisibility = (state: string) => {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
    setVisibility('hidden')
    // The original must be bound, because performance.now throws when it is called without its
    // object.
    const now = performance.now.bind(performance)
    performance.now = () => now() + 20 * 60_000
    setVisibility('visible')
  })
  // The user is back before the seller answers.
  await expect.poll(count).toBeGreaterThan(before)
  await sandbox.act(seller, 'refuse offer', { offerId, buyerId: collector })
  await offer.getByText('已拒绝').waitFor()
})
