/*
 * Walks through the search page: saving and reopening a search, the shortcut to one sport, and the
 * price filter above an open keyboard. Besides the results on the screen, the first two read the
 * sandbox's request log, because a search with wrong or missing conditions can still show cards.
 * Request paths come from the app's own API definitions where one endpoint is meant.
 */
import { collector } from '../sandbox/accounts'
import { auctionApi } from '../src/serve/auction'
import { cabinetApi } from '../src/serve/cabinet'
import { userApi } from '../src/serve/user'
import { expect, signIn, top, walk } from './support'

walk('a search is saved once, can be subscribed to, and can be opened again', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.getByRole('button', { name: '请输入搜索内容' }).tap()
  const box = top(page).getByRole('searchbox')
  await box.fill('Basketball')
  await box.press('Enter')
  await top(page).getByRole('article').first().waitFor()
  // The tip shows after the search, after saving and after clearing. The tap waits for it, so each
  // call also requires that it appears.
  const closeTip = async () => {
    await top(page).getByRole('button', { name: '我知道了' }).tap()
  }
  await closeTip()

  await top(page).getByRole('button', { name: '筛选' }).tap()
  await page.getByRole('checkbox', { name: '只看签字' }).tap()
  // The exact name matches both the button that opened the filter and the one that applies it; the
  // last is the one in the sheet.
  await page.getByRole('button', { name: '筛选', exact: true }).last().tap()
  // The number counts the conditions in use, here only the signature.
  await top(page).getByRole('button', { name: '筛选·1' }).waitFor()

  await top(page)
    .getByRole('button', { name: '保存此搜索' })
    .evaluate((button: HTMLElement) => {
      // Both clicks happen in one task, before any reply can arrive, so only the app's own guard
      // can prevent a second save.
      button.click()
      button.click()
    })
  await page.getByText('搜索保存成功').waitFor()
  await closeTip()
  await page.getByRole('switch', { name: '订阅通知' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await top(page).getByRole('button', { name: '已保存' }).waitFor()
  expect(await sandbox.requests(userApi.postUserSaveSearchTag.path)).toHaveLength(1)

  await top(page).getByRole('button', { name: '清空' }).tap()
  await closeTip()
  // The plain keyword remains in the history beside the saved search, whose name also holds the
  // filter.
  await top(page).getByRole('button', { name: 'Basketball', exact: true }).waitFor()
  await top(page).getByLabel('已订阅').waitFor()
  await top(page).getByRole('button', { name: 'Basketball 签字' }).tap()
  await top(page).getByRole('article').first().waitFor()
  // Requests are logged oldest first, so the last one belongs to the reopened search. It must
  // carry the saved filter as well as the keyword.
  expect((await sandbox.requests(auctionApi.searchAuctionItem.path)).at(-1)?.body).toMatchObject({
    keyword: 'Basketball',
    sign: 1,
    orderStatus: '1',
  })

  // Choosing the current sort order searches again.
  const searches = async () => (await sandbox.requests(auctionApi.searchAuctionItem.path)).length
  // The first round picks the order, the second picks it again while it is already selected. The
  // count is taken anew each time, so each round must add a search.
  for (const _ of ['new', 'same']) {
    const before = await searches()
    await top(page).getByRole('button', { name: '排序' }).tap()
    const sheet = page.getByRole('dialog', { name: '排序' })
    await sheet.getByRole('radio', { name: '升序' }).first().tap()
    await sheet.waitFor({ state: 'detached' })
    await expect.poll(searches).toBeGreaterThan(before)
  }
})

walk(
  'the shortcut to a sport finds only that sport, also when the sports load late, and after a reload',
  async ({ sandbox, openPhone }) => {
    // With 99 failures the list of sports stays unavailable until the faults are cleared below.
    await sandbox.fault({ path: cabinetApi.getSportsList.path, status: 500, times: 99 })
    // A new phone, because the first one has already loaded the sports.
    const page = await openPhone()
    await signIn(page, collector)
    await page.getByRole('button', { name: '足球' }).tap()
    // While the sport is unknown the page must offer a retry, not results for every sport.
    await top(page).getByRole('button', { name: '重试' }).waitFor()
    await sandbox.clearFaults()
    await top(page).getByRole('button', { name: '重试' }).tap()
    await top(page).getByRole('article').first().waitFor()
    await top(page).getByRole('tab', { name: '接报价' }).tap()
    await top(page).getByRole('tabpanel', { name: '接报价' }).getByRole('article').first().waitFor()
    await page.reload()
    await top(page).getByRole('tab', { name: '接报价', selected: true }).waitFor()
    await top(page).getByRole('article').first().waitFor()

    const asked = (await sandbox.requests('/search/'))
      .map(({ body }) => body as Record<string, unknown>)
      .filter(({ fromPage }) => fromPage === 'search')
    // One kind of search names the sport in cardType, another gives its number in sportId. A
    // search without either would add undefined to the set and fail the comparison.
    expect(new Set(asked.map(({ cardType, sportId }) => cardType ?? sportId))).toEqual(new Set(['足球', '2']))
    expect(await top(page).getByRole('tab').allInnerTexts()).toEqual(['竞价中', '竞价售出', '交换', '接报价'])
  },
)

walk('a price field in the filter stays visible when the keyboard opens', async ({ page }) => {
  await page.goto('/#/pages/appHome/appSearch/index?keyword=Hale')
  await top(page).getByRole('button', { name: '筛选' }).tap()
  const price = page.getByRole('textbox', { name: '最高价' })
  await price.tap()
  // No real keyboard opens here, so the visible height is reduced by 400 pixels and the resize
  // event is sent by hand.
  await page.evaluate(() => {
    const { visualViewport } = window
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 400 })
    visualViewport?.dispatchEvent(new Event('resize'))
  })
  // Looks up the topmost element at the middle of the field. It is a different one if something
  // covers the field, and null if that point lies outside the window.
  const isSeen = (field: Element) => {
    const { x, y, width, height } = field.getBoundingClientRect()
    return field === document.elementFromPoint(x + width / 2, y + height / 2)
  }
  await expect.poll(() => price.evaluate(isSeen)).toBe(true)
})
