/*
 * Walks through the price screens: the price trend with its lists, the detail page of one card,
 * and the two ways to find a card. Each walk signs in as the collector, taps through the page on
 * top, and then compares what the app sent with the request bodies that the sandbox has recorded.
 * Where a walk depends on the `isOldCheckList` setting, it changes it before signing in, so that
 * the configuration loaded by the page already contains it. Faults set in the sandbox make single
 * requests fail, to show how a page recovers.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const list = '/checklist/list'

walk('the index and both lists follow the chosen filters, and a failure shows no outdated figures', async ({ page, sandbox }) => {
  const view = top(page)
  // Takes the newest recorded request, since each filter change sends another. Before the first
  // one it gives undefined, so callers either poll or wait for the page to show the data.
  const bodyOf = async (path: string) => (await sandbox.requests(path)).at(-1)?.body
  await sandbox.act(0, 'configure', { isOldCheckList: 'false' })
  await signIn(page, collector)
  // This button appears once the configuration is loaded.
  await page.getByRole('button', { name: /新.*查卡价/ }).tap()
  await view
    .getByText(/已成交：\d/)
    .first()
    .waitFor()
  // This body is read once, without polling, so the wait for a number of sold cards has to come
  // first.
  expect(await bodyOf(list)).toMatchObject({ sportId: 1, tradeScope: 'global', timeScope: 'quarter', page: 1, pageNumber: 1 })

  await view.getByRole('button', { name: /^球员/ }).tap()
  await view.getByRole('searchbox').fill('okoye')
  await view
    .getByRole('button', { name: /^阿玛拉/ })
    .first()
    .tap()
  // An invisible character stands before the dot in the name, so copy this text instead of
  // retyping it.
  await view.getByText('篮球 阿玛拉⁠·奥科耶 卡价走势').waitFor()
  await view.getByRole('button', { name: /^限编数量/ }).tap()
  await view.getByRole('radio', { name: '无' }).tap()
  await view.getByRole('button', { name: '确认' }).tap()
  // The whole body is compared, so a leftover filter would fail here. The choice 无 is sent as
  // `printNum: 0`, not left out.
  await expect
    .poll(() => bodyOf('/checklist/index'))
    .toEqual({ sportId: 1, player: 'Amara Okoye', printNum: 0, marketType: 3, lastDayCount: 90 })

  // Three taps: descending, ascending, then unsorted.
  for (const orderType of ['desc', 'asc', undefined]) {
    await view.getByRole('button', { name: '价格' }).tap()
    await expect
      .poll(async () => (await bodyOf(list)) as object)
      .toMatchObject(orderType ? { sortField: 'price', orderType } : { timeScope: 'quarter' })
  }
  expect(await bodyOf(list)).not.toHaveProperty('orderType')

  // Only one request fails: the one caused by the change of sport gets the error, and the retry
  // below gets through.
  await sandbox.fault({ path: '/api/v2/checklist/index', status: 500, times: 1 })
  await view.getByRole('radio', { name: '足球' }).tap()
  await view.getByText('走势加载失败').waitFor()
  // The parent of the label also holds its figure. It has to read "--", because the number for
  // basketball would be wrong under football.
  expect(await view.getByText('指数').locator('..').innerText()).toContain('--')
  await view.getByRole('button', { name: '重试' }).tap()
  await view.getByRole('img', { name: /^卡价走势：/ }).waitFor()

  await view.getByRole('tab', { name: '市场机会' }).tap()
  await view.getByRole('button', { name: 'Tessaro链接' }).first().tap()
  await page.waitForURL(/auctionItemId=/)
})

walk('a checklist card shows its value by grade, can be shared, and lets the user report a sale', async ({ page, sandbox }) => {
  const view = top(page)
  await signIn(page, collector)
  await page.goto('/#/pages/appHome/CardPriceTrend/checkListCardDetail?id=300012')
  const asked = async () => (await sandbox.requests('/checklist/tradeData')).at(-1)?.body as { grade?: string }
  const grade = view.getByRole('group', { name: '评级' }).getByRole('button', { pressed: true })
  // The locator looks for the pressed button anew on each use, so the grade is read before the tap
  // below releases it.
  const first = await grade.innerText()
  await expect.poll(asked).toMatchObject({ cardSetItemId: 300_012, grade: first, tradeScope: 'cn' })
  // Tapping the pressed grade again clears it, and the next request then has no `grade` key at
  // all.
  await grade.tap()
  await expect.poll(asked).not.toHaveProperty('grade')

  // The wait starts before the tap, or a quick upload could be missed.
  const uploaded = page.waitForRequest((request) => request.method() === 'PUT' && request.url().includes('/oss.com/'))
  await view.getByRole('button', { name: '分享' }).tap()
  const text = Buffer.from((await uploaded).postDataBuffer() ?? '').toString('utf16le')
  // The upload is UTF-16LE text that was encoded as JSON three times: the first two calls each
  // return a string, and the third returns the object.
  expect(JSON.parse(JSON.parse(JSON.parse(text)))).toMatchObject({
    cardSetItemId: 300_012,
    cardInfo: { brand: expect.any(String) },
    latestDomesticValue: expect.any(Number),
  })
  await page
    .getByRole('dialog')
    .getByText(/checkListShare\.html\?title=/)
    .waitFor()
  await page.goBack()

  await view.getByRole('button', { name: '价差' }).tap()
  const complain = view.getByRole('button', { name: '纠错' }).first()
  await complain.tap()
  await view.getByPlaceholder('请输入纠错原因').fill('价格不对')
  await sandbox.fault({ path: '/api/v2/checklist/tradeData/errReport', status: 500, times: 1 })
  await view.getByRole('button', { name: '确定' }).tap()
  await page.getByText('网络异常，请重试').waitFor()
  // The reason isn't typed again, so the form has to keep it after the failed report.
  await view.getByRole('button', { name: '确定' }).tap()
  await page.getByText('纠错成功，我们会及时处理！').waitFor()
  expect((await sandbox.requests('errReport')).at(-1)?.body).toMatchObject({
    tradeId: expect.any(String),
    cardSetItemId: 300_012,
    reason: '价格不对',
  })
})

walk('a photo finds its card in the checklist, and the older guide finds cards by filters', async ({ page, sandbox }) => {
  const view = top(page)
  const photo = await page.request.get('/oss/userUpImage/cards/125.jpg')
  const card = { name: 'card.jpg', mimeType: 'image/jpeg', buffer: await photo.body() }
  await sandbox.act(0, 'configure', { isOldCheckList: 'false' })
  await signIn(page, collector)
  // This button appears once the configuration is loaded.
  await page.getByRole('button', { name: /新.*查卡价/ }).waitFor()
  // Playwright reports the file chooser only to a listener that already waits, hence the order of
  // these lines.
  const taken = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '拍照查价' }).tap()
  await (await taken).setFiles(card)
  await view.getByText('选择匹配项以获取价格趋势和近期销售情况等详细数据').waitFor()
  await view.locator('.open').first().tap()
  await view.getByText('每日估价').waitFor()
  expect(page.url()).toContain('checkListCardDetail?id=300126')

  // `void` drops the result of `openPage`, so `evaluate` doesn't wait for it.
  await page.evaluate(() => void openPage('/pages/appHome/pictorialGuide/index'))
  const choose = async (level: string, option: RegExp) => {
    await view.getByRole('button', { name: level }).tap()
    await view.getByRole('radio', { name: option }).first().tap()
    await view.getByRole('button', { name: '确认' }).tap()
  }
  await choose('类型', /^篮球/)
  // Only the type is chosen so far, so this query has to be refused.
  await view.getByRole('button', { name: '查询' }).tap()
  await page.getByText('请至少选择类型和年份').waitFor()
  await choose('年份', /^2024/)
  await choose('厂商', /^Lumora/)
  await view.getByRole('button', { name: '查询' }).tap()
  await view.getByRole('article').first().waitFor()
  // Index 0 is the first query ever sent, so this also fails if the refused one reached the
  // server. Year and maker are joined into the keyword, while the type travels as `sportId`.
  expect((await sandbox.requests('cardsetsByTxt'))[0]?.body).toEqual({
    pageNumber: 1,
    pageSize: 10,
    keyword: '2024 Lumora',
    sortType: 'sold_date',
    ascSort: false,
    sportId: 1,
  })
})
