/*
 * Checks the ways to look up past sales: by text with filters, by photo, and on the price page of
 * one card. Domestic and overseas sales have separate tabs, requests and currencies, so much of
 * the checking is about not mixing them up. Failures are injected just before a tab or search is
 * changed, to see that old results or prices aren't passed off as the new ones.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('past sales can be searched and filtered, and show the price of their market', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/search/index?tabActiveIndex=1')
  await top(page).getByRole('button', { name: 'PSA 10', exact: true }).tap()
  const rows = top(page).getByRole('tabpanel', { name: '国内交易' }).getByRole('article')
  await rows.first().waitFor()

  await top(page).getByRole('button', { name: '筛选' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: /^年代/ }).tap()
  // The cancel button stays visible even if the list of options is long.
  const cancel = page.getByRole('dialog', { name: '年代' }).getByRole('button', { name: '取消' })
  await expect.poll(async () => (await cancel.boundingBox())?.y).toBeLessThan(844)
  await cancel.tap()
  await page.getByRole('textbox', { name: '最低价' }).fill('725')
  await page.getByRole('checkbox', { name: '只看新秀' }).tap()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^开始日期/ })
    .tap()
  // A start date is confirmed and then reset, so that the request can be checked for having no
  // `dateZone` at all.
  await page.getByRole('dialog', { name: '开始日期' }).getByRole('button', { name: '确定' }).tap()
  await page.getByRole('button', { name: '重置交易时间' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '筛选' }).tap()
  await top(page).getByRole('button', { name: '取消高于￥725' }).waitFor()
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  await top(page).getByRole('tabpanel', { name: '国外交易' }).getByRole('article').first().waitFor()
  // Takes the latest request, because each change of the search can send another one.
  const asked = async (path: string) => (await sandbox.requests(path)).at(-1)?.body
  // The rookie checkbox adds a word to the keyword. The minimum of 725 is sent as it is here but
  // as 100 for overseas sales, which is 725 / 7.25, and the maximum that was left empty becomes
  // -1.
  expect(await asked('localTrade')).toMatchObject({ keyword: 'PSA 10 新秀', priceZone: [725, -1], sortType: 'sold_date', ascSort: false })
  expect(await asked('localTrade')).not.toHaveProperty('dateZone')
  expect(await asked('overseaTrade')).toMatchObject({ keyword: 'PSA 10 新秀', priceZone: [100, -1] })

  const row = top(page).getByRole('tabpanel', { name: '国外交易' }).getByRole('article').first()
  // Read before the row is opened, while the list is still on top. If no price is found, the text
  // 'none' makes the wait on the next page fail.
  const price = /≈\$[\d,.]+/.exec(await row.innerText())?.[0] ?? 'none'
  await row.locator('.open').tap()
  await top(page).getByRole('button', { name: '分享' }).waitFor()
  await top(page).getByText(price).waitFor()
})

walk('a photo finds past sales of similar cards, and a failed upload ends the search', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/search/index?keyword=PSA')
  await top(page).getByRole('article').first().waitFor()
  const photo = await page.request.get('/oss/userUpImage/cards/125.jpg')
  const card = { name: 'card.jpg', mimeType: 'image/jpeg', buffer: await photo.body() }
  const takePhoto = async () => {
    // The wait must start before the tap, or the event could fire with nobody listening. It isn't
    // awaited here, since the chooser opens only after the tap.
    const chooser = page.waitForEvent('filechooser')
    await top(page).getByRole('button', { name: '拍照查价' }).tap()
    await (await chooser).setFiles(card)
  }

  await sandbox.fault({ path: '/api/v2/config/getSignUrl', status: 500 })
  await takePhoto()
  await page.getByText('图片上传失败，请重试').waitFor()

  // The same photo again, now without a fault, must lead to results, so the failed upload can't
  // have left the search stuck.
  await takePhoto()
  const found = top(page).getByRole('article')
  await top(page).getByRole('button', { name: '去反馈' }).waitFor()
  // The selected tab names the market of the displayed sales, so it changes only with a successful response.
  await sandbox.fault({ path: '/search/getCardTradeInfoByImg', status: 500 })
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  await page.getByText('网络异常，请重试').waitFor()
  await top(page).getByRole('tab', { name: '国内交易', selected: true }).waitFor()
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  // Only overseas prices carry this sign, so the domestic rows still on the screen can't satisfy
  // the wait.
  await found.filter({ hasText: '≈$' }).first().waitFor()

  await top(page).getByRole('button', { name: '去反馈' }).tap()
  await page.getByRole('checkbox', { name: '裁剪问题' }).tap()
  await page.getByRole('button', { name: '提交' }).tap()
  await page.getByText('反馈成功').waitFor()
  // The text is compared as a whole, including its leading comma.
  expect((await sandbox.requests('errTradeReport')).at(-1)?.body).toMatchObject({ eventContent: ',裁剪问题', eventType: 0 })

  // Results of the earlier text search must not be shown for the next photo.
  await sandbox.fault({ path: '/search/getCardTradeInfoByImg', status: 500 })
  await takePhoto()
  await top(page).getByRole('heading', { name: '历史记录' }).waitFor()
})

walk('a price is never shown for another market or grade, and favourites and reports need a sign-in', async ({ page, sandbox }) => {
  await page.goto('/#/pages/historicalPrices/index?id=300005')
  await top(page).getByRole('button', { name: '收藏' }).tap()
  await page.getByText('微信登录').waitFor()
  // The tap must stop at the sign-in prompt, without sending anything for the favourite.
  expect(await sandbox.requests('/api/v2/favorite')).toEqual([])

  await signIn(page, collector)
  await page.goto('/#/pages/historicalPrices/index?id=300005')
  const price = top(page).locator('.last')
  await price.getByText('≈$').waitFor()
  // Kept to prove later that the domestic price is a different one, not the overseas price left in
  // place.
  const overseas = await price.innerText()
  await sandbox.fault({ path: '/api/v2/card/hist', status: 500 })
  await top(page).getByRole('tab', { name: '国内数据' }).tap()
  await top(page).getByText('走势加载失败').waitFor()
  // The text is read once, without polling, so the wait for the error message has to come first.
  // No digit may remain, as it would belong to the overseas market.
  expect(await price.innerText()).not.toMatch(/\d/)
  await top(page).getByRole('button', { name: '重试' }).tap()
  // The date appears only with loaded data, so it marks the moment when the price can be compared.
  await price.getByText(/\d{4}-\d\d-\d\d/).waitFor()
  expect(await price.innerText()).not.toBe(overseas)

  await top(page).getByRole('radio', { name: 'PSA 9' }).tap()
  await top(page).getByRole('radio', { name: '两年' }).tap()
  await top(page).getByRole('button', { name: '国内交易详情' }).tap()
  const trades = top(page).getByRole('article')
  await trades.filter({ hasText: 'PSA9' }).first().waitFor()
  expect(await trades.filter({ hasNotText: 'PSA9' }).count()).toBe(0)
  // The grade and period chosen on the price page must be carried over to the first request for
  // the trades. The rows write the grade without a space, the request with one.
  expect((await sandbox.requests('detailTrade'))[0]?.body).toEqual({
    id: 300_005,
    isOversea: false,
    pageNumber: 1,
    pageSize: 10,
    period: '2year',
    sortType: 'sold_date',
    grade: 'PSA 9',
  })
  await trades.first().getByRole('button', { name: '纠错' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByText('纠错成功，我们会及时处理！').waitFor()
})
