import { collector } from '../sandbox/accounts'
import { expect, signIn, top, untilOpen, walk } from './support'

walk('what a card sold for is found by words, narrowed down, and shown with its market\'s price', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/search/index?tabActiveIndex=1')
  await top(page).getByRole('button', { name: 'PSA 10', exact: true }).tap()
  const rows = top(page).getByRole('tabpanel', { name: '国内交易' }).getByRole('article')
  await rows.first().waitFor()

  await top(page).getByRole('button', { name: '筛选' }).tap()
  await untilOpen(page)
  await page.getByRole('textbox', { name: '最低价' }).fill('725')
  await page.getByRole('checkbox', { name: '只看新秀' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '筛选' }).tap()
  await top(page).getByRole('button', { name: '取消高于￥725' }).waitFor()
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  await top(page).getByRole('tabpanel', { name: '国外交易' }).getByRole('article').first().waitFor()
  const asked = async (path: string) => (await sandbox.requests(path)).at(-1)?.body
  expect(await asked('localTrade')).toMatchObject({ keyword: 'PSA 10 新秀', priceZone: [725, -1], sortType: 'sold_date', ascSort: false })
  expect(await asked('overseaTrade')).toMatchObject({ keyword: 'PSA 10 新秀', priceZone: [100, -1] })

  const row = top(page).getByRole('tabpanel', { name: '国外交易' }).getByRole('article').first()
  const price = /≈\$[\d,.]+/.exec(await row.innerText())?.[0] ?? 'none'
  await row.locator('.open').tap()
  await top(page).getByRole('button', { name: '分享' }).waitFor()
  await top(page).getByText(price).waitFor()
})

walk('a photo finds what cards like it sold for, and a photo that could not be sent is no endless search', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/search/index')
  const photo = await page.request.get('/oss/userUpImage/cards/125.jpg')
  const card = { name: 'card.jpg', mimeType: 'image/jpeg', buffer: await photo.body() }
  const takePhoto = async () => {
    const chooser = page.waitForEvent('filechooser')
    await top(page).getByRole('button', { name: '拍照查价' }).tap()
    await (await chooser).setFiles(card)
  }

  await sandbox.fault({ path: '/api/v2/config/getSignUrl', status: 500 })
  await takePhoto()
  await page.getByText('图片上传失败，请重试').waitFor()

  await takePhoto()
  const found = top(page).getByRole('article')
  await found.first().waitFor()
  // Its market is told by the tab, and changes with the answer only.
  await sandbox.fault({ path: '/search/getCardTradeInfoByImg', status: 500 })
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  await page.getByText('网络异常，请重试').waitFor()
  await top(page).getByRole('tab', { name: '国内交易', selected: true }).waitFor()
  await top(page).getByRole('tab', { name: '国外交易' }).tap()
  await found.filter({ hasText: '≈$' }).first().waitFor()

  await top(page).getByRole('button', { name: '去反馈' }).tap()
  await untilOpen(page)
  await page.getByRole('checkbox', { name: '裁剪问题' }).tap()
  await page.getByRole('button', { name: '提交' }).tap()
  await page.getByText('反馈成功').waitFor()
  expect((await sandbox.requests('errTradeReport')).at(-1)?.body).toMatchObject({ eventContent: ',裁剪问题', eventType: 0 })
})
