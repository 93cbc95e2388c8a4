/*
 * Checks the channel for external auctions and eBay offers, mostly by comparing the requests that
 * the screens send with the expected ones. `enterZone` signs in and waits for the first auctions,
 * and each walk starts from there. Prices are entered and shown in dollars but sent in yuan, and
 * the expected numbers rest on a rate of 7.18 yuan. The other walks follow one auction to its
 * auction house and back, and load a long list of offers page by page after a failed start.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

async function enterZone(page: Page) {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '频道' }).getByRole('button', { name: 'ebay专区' }).tap()
  await top(page).getByText('次竞价').first().waitFor()
}

walk('a collector searches auctions of external auction houses by price in dollars', async ({ page, sandbox }) => {
  await enterZone(page)
  const screen = top(page)
  // A short list loads its next page automatically, so look for the latest first page.
  const asked = async (path = 'searchAuctionItem') =>
    (await sandbox.requests(path)).findLast(({ body }) => (body as { page: number }).page === 1)?.body
  const first = {
    page: 1,
    pageSize: 10,
    notFilterType: false,
    orderStatus: '1',
    sortType: 'final_price',
    ascSort: 'desc',
    isSearchEbay: 10,
  }
  // `toEqual` also rejects additional fields, so a filter that was never chosen can't slip in.
  await expect.poll(() => asked()).toEqual(first)
  expect(await sandbox.requests('searchOfferItem'), 'the other tab loads only when it is opened').toEqual([])

  await screen.getByRole('button', { name: '筛选' }).tap()
  const filter = page.getByRole('dialog', { name: '筛选' })
  // The lowest price is above the highest on purpose, and it has a fraction.
  await filter.getByLabel('最低价').fill('30.7')
  await filter.getByLabel('最高价').fill('20')
  await filter.getByRole('button', { name: '筛选' }).tap()
  // The bounds are swapped and the fraction is dropped before the conversion: 20 × 7.18 = 143.6
  // and 30 × 7.18 = 215.4. With the fraction, 30.7 would give 220.426.
  const inYuan = { priceMin: 143.6, priceMax: 215.4 }
  await expect.poll(() => asked()).toEqual({ ...first, ...inYuan })
  // The two bounds count as one filter.
  await screen.getByRole('button', { name: '筛选·1' }).waitFor()

  await screen.getByRole('radio', { name: '今日截标' }).tap()
  // This choice sends no `orderStatus`, while the price range stays.
  const { orderStatus: _, ...anyState } = first
  await expect
    .poll(() => asked())
    .toEqual({ ...anyState, ...inYuan, sortType: 'auction_end', ascSort: 'asc', searchType: 1, timestamp: expect.any(Number) })

  await screen.getByRole('searchbox').fill('Basketball')
  await screen.getByRole('tab', { name: 'ebay接报价' }).tap()
  // The keyword moves along to the other tab, but the price range doesn't.
  const quotations = {
    page: 1,
    pageSize: 10,
    listFlag: '2,3',
    ebayItemOrderStatus: 1,
    orderStatus: '0',
    sortType: 'bid_cnt',
    ascSort: 'desc',
    keyword: ['Basketball'],
  }
  await expect.poll(() => asked('searchOfferItem')).toEqual(quotations)
})

walk('an external auction updates its price and links to the auction house', async ({ page, sandbox }) => {
  await enterZone(page)
  const screen = top(page)
  const row = screen
    .getByRole('feed')
    .locator('.row')
    .filter({ has: page.getByText('ALT', { exact: true }) })
    .first()
  await row.getByRole('button', { name: /^20\d\d/ }).tap()
  await screen.getByRole('button', { name: '查看链接' }).waitFor()

  // The address holds the id only once the auction is open, hence the wait above.
  const auctionItemId = Number(/auctionItemId=(\d+)/.exec(page.url())?.[1])
  await sandbox.act(collector, 'bid', { auctionItemId, price: 717_750 })
  // Outbids the collector, which causes "已被超过". At 7.18 yuan, 718,000 is exactly 100,000 dollars.
  await sandbox.act(seller, 'bid', { auctionItemId, price: 718_000 })
  await screen.getByText('$100,000.00').waitFor()
  await screen.getByText('已被超过').waitFor()

  // The tap can trigger the request at once, so the listener comes first.
  const house = page.context().waitForEvent('request', (request) => request.url().endsWith(`/items/${auctionItemId}`))
  await screen.getByRole('button', { name: '查看链接' }).tap()
  await house
  await page.goBack()
  await screen.getByText('≈￥718,000.00').waitFor()
  await screen.getByText('$100,000.00').waitFor()

  // A link contains only the auction's id and the page for the platform's own auctions.
  await page.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  // A change after the "#" alone doesn't load the document again, so the reload makes the app
  // start from the link.
  await page.reload()
  await screen.getByRole('button', { name: '查看链接' }).waitFor()
})

walk('all offers from eBay are listed, also when the first request fails', async ({ page, sandbox }) => {
  await enterZone(page)
  const screen = top(page)
  await screen.getByRole('tab', { name: 'ebay接报价' }).tap()
  await screen.getByText('议价次数: 25').waitFor()
  await sandbox.fault({ path: '/api/v3/bidorder/queryEbayOfferDetail', status: 500, times: 1 })
  await screen.getByRole('tabpanel', { name: 'ebay接报价' }).getByRole('feed').getByRole('button').first().tap()
  await screen.getByRole('button', { name: '重试' }).tap()
  await screen.getByText('(25)').waitFor()
  const end = screen.getByText('没有更多数据了')
  await expect
    .poll(async () => {
      // Each poll scrolls to the current end, because the list grows with every page that arrives.
      await screen.locator('.scroller').evaluate((list) => list.scrollTo(0, list.scrollHeight))
      return end.isVisible()
    })
    .toBe(true)
  const pages = (await sandbox.requests('queryEbayOfferDetail')).map(({ query }) => query.page)
  // Page 1 appears twice, once for the failed request and once for the retry. No later page is
  // skipped or requested twice.
  expect(pages).toEqual(['1', '1', '2', '3'])
})
