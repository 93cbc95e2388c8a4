/*
 * Walks through the channels of the home screen: brokers, exchange with its price range, jerseys
 * and card shops. openChannel switches between them by the navigation bar. The checks compare the
 * screen with the latest request recorded by the sandbox, mostly by polling, because a tap returns
 * before its search is sent. The price walk builds its expected requests from one base object and
 * adds what each step changes.
 */
import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const openChannel = (page: Page, name: string) => page.getByRole('navigation', { name: '频道' }).getByRole('button', { name }).tap()

walk('a broker can be hidden and shown again, and nothing changes when saving fails', async ({ page, sandbox }) => {
  const path = '/api/v2/user/userPersonalConfig'
  await signIn(page, collector)
  await openChannel(page, '经纪人')
  const broker = top(page).getByRole('article').filter({ hasText: '海棠代拍' })
  // Opens the broker's menu, then picks an action. The action is looked up on the page, because it
  // is not inside the broker's row.
  const choose = async (action: string) => {
    await broker.getByRole('button', { name: '更多' }).tap()
    await page.getByRole('button', { name: action }).tap()
  }
  // The fault is limited to POST, so reading the settings from the same path still works.
  await sandbox.fault({ path, method: 'POST', resultCode: 500, message: '系统繁忙', times: 1 })
  await choose('屏蔽该经纪人卡片')
  await page.getByText('系统繁忙').waitFor()
  expect(await broker.getByText('已屏蔽').count()).toBe(0)

  await choose('屏蔽该经纪人卡片')
  await broker.getByText('已屏蔽').waitFor()
  // The settings are a JSON text inside the JSON body, so they need a second parse. Only the last
  // write counts.
  const saved = async () => {
    const writes = (await sandbox.requests(path)).filter(({ method }) => method === 'POST')
    return writes.map(({ body }) => JSON.parse((body as { jsonData: string }).jsonData)).at(-1)
  }
  expect(await saved()).toEqual({ tags: [], blackAgentIds: '10031' })
  await choose('解除屏蔽')
  await broker.getByText('已屏蔽').waitFor({ state: 'detached' })
  expect(await saved()).toEqual({ tags: [], blackAgentIds: '' })
})

walk('exchangeable cards can be filtered by price, and the price range is kept for the next start', async ({ page, sandbox }) => {
  const search = '/search/cardListings'
  await signIn(page, collector)
  await openChannel(page, '交换')
  const screen = top(page)
  await screen.getByRole('tabpanel', { name: '猜你喜欢' }).getByRole('article').first().waitFor()
  // Only requests for page 1 mark a new search. Loading further rows must not disturb the checks.
  const questions = async () =>
    (await sandbox.requests(search)).map(({ body }) => body as { page: number }).filter((body) => body.page === 1)
  const asked = async () => (await questions()).at(-1)
  const all = {
    ascSort: 'desc',
    searchother: collector,
    sortType: 'rmb_price',
    status: '0,1',
    switchSt: '4,5,6,7',
    type: 0,
    hideLoading: true,
    page: 1,
    pageSize: 10,
  }
  await screen.getByRole('tab', { name: '价格区间' }).tap()
  await expect.poll(asked).toEqual(all)

  const [lowest, highest] = [screen.getByLabel('最低价'), screen.getByLabel('最高价')]
  const find = async (from: string, to: string) => {
    await lowest.fill(from)
    await highest.fill(to)
    await screen.getByRole('button', { name: '搜索', exact: true }).tap()
  }
  // An empty range is refused with a message and sends no search.
  await find('', '')
  await page.getByText('请输入价格').waitFor()
  await find('', '0.5')
  // The body is the same as before, so only the count shows that a second search was sent. The
  // limit of 0.5 does not appear in it.
  await expect.poll(async () => (await questions()).length).toBe(2)
  expect(await asked()).toEqual(all)

  // A new search while the reply to the previous one is pending.
  await sandbox.fault({ path: search, delay: 1500, times: 1 })
  await find('12.8', '')
  // The limits are entered in reverse. Both the request and the fields must show them as 100 and
  // 500.
  await find('500', '100')
  await expect.poll(asked, { timeout: 8000 }).toEqual({ ...all, priceMin: 100, priceMax: 500 })
  expect([await lowest.inputValue(), await highest.inputValue()]).toEqual(['100', '500'])

  await screen.getByRole('button', { name: '排序' }).tap()
  await page.getByRole('radiogroup', { name: '卡片上架时间' }).getByRole('radio', { name: '升序' }).tap()
  await screen.getByRole('button', { name: '筛选' }).tap()
  const filter = page.getByRole('dialog', { name: '筛选' })
  // The same words can occur more than once in the dialog, so the last match is taken.
  for (const name of ['篮球', '足球', '签字']) await filter.getByText(name, { exact: true }).last().tap()
  await filter.getByRole('button', { name: '筛选' }).tap()
  await screen.getByRole('button', { name: '筛选·3' }).waitFor()
  // Sports are joined into one text, while 签字 becomes a field of its own. Together they make up
  // the 3 on the filter button.
  const chosen = { sortType: 'on_sale_expire_ts', ascSort: 'asc', cardType: '篮球,足球', sign: 1 }
  await expect.poll(asked).toEqual({ ...all, priceMin: 100, priceMax: 500, ...chosen })
  await screen.getByRole('tabpanel', { name: '价格区间' }).getByRole('button', { name: '重置' }).tap()
  // Resetting the panel drops both limits and narrows switchSt to '6', but leaves the order and
  // the filter as chosen.
  await expect.poll(asked).toEqual({ ...all, switchSt: '6', ...chosen })
  await find('200', '')
  await expect.poll(asked).toEqual({ ...all, switchSt: '6', priceMin: 200, ...chosen })

  // Storing may take a moment on a busy machine.
  await page.evaluate(() => flushStorage())
  await page.reload()
  await screen.getByRole('tab', { name: '价格区间' }).tap()
  // After the restart the price and switchSt are kept, while the order and the filter are back at
  // their defaults.
  await expect.poll(asked).toEqual({ ...all, switchSt: '6', priceMin: 200 })
  expect(await lowest.inputValue()).toBe('200')
})

walk('jerseys can be searched, and card shops lead to their groups', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await openChannel(page, '球衣周边')
  const rows = top(page).getByRole('article')
  await top(page).getByRole('searchbox', { name: '请输入关键字' }).fill('高桥健')
  await page.keyboard.press('Enter')
  // The set reduces all rows to the distinct answers. [true] means that each row contains the
  // name; an empty list gives [] and keeps polling.
  await expect.poll(async () => [...new Set((await rows.allInnerTexts()).map((text) => text.includes('高桥健')))]).toEqual([true])
  expect((await sandbox.requests('/search/cabinetItem')).at(-1)?.body).toMatchObject({
    page: 1,
    subType: 2,
    keyword: '高桥健',
    keyWord: '高桥健',
  })
  await page.goBack()

  await openChannel(page, '入驻卡社')
  await top(page).getByRole('button', { name: '申请入驻' }).waitFor()
  await rows.filter({ hasText: '海棠卡社' }).getByRole('button', { name: '加入社群' }).tap()
  // The page is recognised by the end of its data-page value, so the part before it does not
  // matter.
  await top(page).and(page.locator('[data-page$="group-join"]')).waitFor()
  await page.goBack()
  // This shop offers 进群 where the other has 加入社群, and the tap leads straight to its group.
  await rows.filter({ hasText: '晨光卡社' }).getByRole('button', { name: '进群' }).tap()
  await top(page).getByText('篮球卡竞价交流').first().waitFor()
})
