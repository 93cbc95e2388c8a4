/*
 * Checks the favourites list and the market list on a browser page signed in as the collector,
 * comparing what the screen shows with the requests that the sandbox recorded. The first walk
 * removes a favourite, then filters one tab and opens another. The second aims two touches at one
 * spot while the list moves under it.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('favourites are filtered per tab, and a removed one stays in the list with an empty heart', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/collection/index')
  await top(page).getByRole('tab', { name: '换卡' }).tap()
  const cards = top(page).getByRole('tabpanel', { name: '换卡' }).getByRole('article')
  await cards.first().getByRole('button', { name: '收藏' }).tap()
  await cards.first().getByRole('button', { name: '收藏', pressed: false }).waitFor()
  await expect.poll(async () => (await sandbox.requests('cabinet/favorite')).map(({ method }) => method)).toEqual(['DELETE'])

  await top(page).getByRole('button', { name: '筛选' }).tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByLabel('最低价').fill('900')
  // The bounds are entered the wrong way round and with a fraction: 900 as lowest and 400.5 as
  // highest must arrive as priceMin 400 and priceMax 900.
  await sheet.getByLabel('最高价').fill('400.5')
  await sheet.getByRole('radiogroup', { name: '价格排序' }).getByRole('radio', { name: '升序' }).tap()
  await sheet.getByRole('button', { name: '筛选' }).tap()
  await cards.first().getByText('405').waitFor()
  const { body } = (await sandbox.requests('favoriteCabinet')).at(-1) ?? {}
  expect(body).toMatchObject({ page: 1, userID: collector, priceMin: 400, priceMax: 900, sortType: 'rmb_price', ascSort: 'asc' })

  await top(page).getByRole('tab', { name: '接报价' }).tap()
  await top(page).getByRole('tabpanel', { name: '接报价' }).getByRole('article').first().waitFor()
  const offers = (await sandbox.requests('favoriteCabinet')).at(-1)
  // Unlike toMatchObject, toEqual rejects extra keys, so this also proves that the other tab's
  // prices and sorting are not sent here.
  expect(offers?.body).toEqual({ page: 1, pageSize: 10, type: 7, userID: collector })
})

walk('a quick second tap on a heart does not remove the next card from the favourites', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/collection/index')
  const cards = top(page).getByRole('article')
  await cards.nth(2).waitFor()
  const heart = cards.first().getByRole('button', { name: '收藏' })
  await heart.tap({ trial: true })
  const { x, y, width, height } = (await heart.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  // Touches fixed coordinates, because the locator would look up the first card again after the
  // list has changed.
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  await cards.nth(2).waitFor({ state: 'detached' })
  await tap()
  await cards.nth(1).getByRole('button', { name: '收藏', pressed: true }).waitFor()
  expect((await sandbox.requests('v2/favorite')).filter(({ method }) => method === 'DELETE')).toHaveLength(1)
})
