/*
 * Checks the start page: its auction feed, the retry after a failed start, the price filter and
 * the user's preference tags. The walks prepare faults or delays in the sandbox, act on the page,
 * and compare the rows with the recorded request bodies. The small helpers find rows, read their
 * prices and scroll. The page is already at the feed when a walk begins, so some start without
 * opening it.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, walk } from './support'

const search = '/search/searchAuctionItem'
const rowsOf = (page: Page) => page.getByRole('article')
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).tap()
/**
 * Turns "￥1,234.5" into 1234.5. A row without a price gives NaN, which makes Math.max NaN too and
 * fails the comparisons below.
 */
const readPrices = async (page: Page) =>
  (await rowsOf(page).allInnerTexts()).map((text) => Number(/￥([\d,.]+)/.exec(text)?.[1]?.replaceAll(',', '')))
/**
 * Bringing the last row into view is what makes the feed load its next page.
 */
const scrollDown = (page: Page) =>
  rowsOf(page)
    .last()
    .evaluate((row) => row.scrollIntoView())

walk('a row of the feed shows the bids made while its auction was open', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await openTab(page, '最新上架')
  const row = rowsOf(page).first()
  // The count is read first, because the checks expect exactly one bid more on the auction page
  // and, after going back, in the row.
  const bids = Number(/(\d+)次竞价/.exec(await row.innerText())?.[1])
  await row.getByRole('button').tap()
  await page.waitForURL(/auctionItemId=/)
  const auctionItemId = Number(/auctionItemId=(\d+)/.exec(page.url())?.[1])
  await sandbox.act(seller, 'bid', { auctionItemId, price: 88_000 })
  await page
    .locator('[data-page="pages/auction/index"]')
    .getByText(`${bids + 1}次`)
    .first()
    .waitFor()
  await page.goBack()
  await row.getByText(`${bids + 1}次竞价`).waitFor()
})

walk('one tap on "重试" loads everything that failed: banners, configuration and rows', async ({ page, sandbox }) => {
  for (const path of ['/api/*', '/search/*']) await sandbox.fault({ path, status: 500, times: 1000 })
  // Leaves the app, so that requests of the page opened earlier are not mixed into the count. The
  // two expected afterwards are the first attempt and one automatic retry.
  await page.goto('about:blank')
  const asked = async () => (await sandbox.requests('systemBanner')).length
  const before = await asked()
  await page.goto('/')
  // Wait until the app has retried automatically.
  await expect.poll(asked, { timeout: 12_000 }).toBe(before + 2)
  await sandbox.clearFaults()
  await page.getByRole('button', { name: '重试' }).tap()
  await rowsOf(page).first().waitFor()
  await page.getByRole('button', { name: '横幅 1/3' }).waitFor()
  // The configuration hides this picture.
  await page.getByRole('img', { name: '新' }).waitFor({ state: 'detached' })
})

walk('the price filter works, also while a page of the previous search is loading', async ({ page, sandbox }) => {
  const [lowest, highest] = [page.getByLabel('最低价'), page.getByLabel('最高价')]
  const find = page.getByRole('button', { name: '搜索', exact: true })
  await rowsOf(page).first().waitFor()
  await find.tap()
  await page.getByText('请输入价格').waitFor()

  // Holds back the next page of the unfiltered search for 1.5 seconds, so that the new search
  // starts while the old one is still under way.
  await sandbox.fault({ path: search, delay: 1500, times: 1 })
  await scrollDown(page)
  await lowest.fill('0')
  await highest.fill('500.9')
  await find.tap()
  // The fraction is cut off, not rounded: 500.9 becomes 500.
  expect(await highest.inputValue()).toBe('500')
  await expect.poll(async () => Math.max(...(await readPrices(page))), { timeout: 8000 }).toBeLessThanOrEqual(500)
  await scrollDown(page)
  // A third page may load at once.
  const secondPage = async () =>
    (await sandbox.requests(search)).map(({ body }) => body as Record<string, unknown>).findLast((body) => body.page === 2)
  await expect.poll(secondPage).toMatchObject({ page: 2, priceMax: 500, fromType: 0, timestamp: expect.any(Number) })
  // A lowest price of 0 sets no limit, so it is left out of the request.
  expect(await secondPage()).not.toHaveProperty('priceMin')
  // Checked again after more loading, as rows of the delayed search must not slip in among the
  // filtered ones.
  expect(Math.max(...(await readPrices(page)))).toBeLessThanOrEqual(500)
})

walk('preferences are shared between phones, and not saved before they could be loaded', async ({ page, sandbox, openPhone }) => {
  const path = '/api/v2/user/userPersonalConfig'
  // Lists the tags of each save in order, so its length is the number of saves and its last entry
  // the current state.
  const saved = async () => {
    const writes = (await sandbox.requests(path)).filter(({ method }) => method === 'POST')
    return writes.map(({ body }) => JSON.parse((body as { jsonData: string }).jsonData).tags)
  }
  const add = async (name: string) => {
    await page.getByRole('button', { name: '添加偏好' }).tap()
    await page.getByRole('textbox', { name: '偏好标签' }).fill(name)
    await page.getByRole('button', { name: '确定' }).tap()
  }
  // Only loading fails, so a save would get through and be recorded. None may be sent, because it
  // could overwrite tags that the phone has not seen.
  await sandbox.fault({ path, method: 'GET', status: 500, times: 100 })
  await signIn(page, collector)
  await openTab(page, '您的偏好')
  await page.getByRole('dialog', { name: '偏好标签使用说明' }).tap()
  await add('签字')
  await page.getByRole('button', { name: '签字', pressed: true }).waitFor()
  // More than one request shows that loading was tried again, which makes the empty list of saves
  // meaningful.
  await expect.poll(async () => (await sandbox.requests(path)).length).toBeGreaterThan(1)
  expect(await saved()).toEqual([])

  await sandbox.clearFaults()
  await add('新秀')
  await expect.poll(saved).toHaveLength(1)
  // A pending change is saved when the page hides.
  await page.getByRole('button', { name: '签字', exact: true }).tap()
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '我的' }).tap()
  await expect.poll(saved).toHaveLength(2)
  expect((await saved()).at(-1)).toEqual([
    { name: '新秀', checked: true },
    { name: '签字', checked: false },
  ])

  // The account's other phone adds a tag, which moves this one while it is being renamed.
  const tags = [{ name: '球衣', checked: true }, ...(await saved()).at(-1)]
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '首页' }).tap()
  // Holding the button for 600 ms opens the tag for renaming, where a short tap switches it on or
  // off.
  await page.getByRole('button', { name: '新秀', exact: true }).click({ delay: 600 })
  const field = page.getByRole('textbox', { name: '偏好标签' })
  await field.fill('编号')
  const other = await openPhone()
  await signIn(other, collector)
  await openTab(other, '您的偏好')
  await other.getByRole('button', { name: '添加偏好' }).tap()
  await other.getByRole('textbox', { name: '偏好标签' }).fill('球衣')
  await other.getByRole('button', { name: '确定' }).tap()
  await expect.poll(async () => (await saved()).at(-1)).toEqual(tags)
  // Hiding and showing the page makes it load the preferences again, while the rename dialog stays
  // open.
  await page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  await page.getByText('球衣', { exact: true }).waitFor()
  await page.getByRole('button', { name: '确定' }).tap()
  // The other phone's tag moved "新秀" from first to second place. The rename must follow the tag
  // and not its old position, and leave the others as they were.
  await expect.poll(async () => (await saved()).at(-1)).toEqual(tags.map((tag) => (tag.name === '新秀' ? { ...tag, name: '编号' } : tag)))
})
