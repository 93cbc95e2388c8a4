/*
 * Checks the offer market from both ends: the search requests that a collector's input produces,
 * and the offer lists of a seller. The search walk compares whole request bodies with one base
 * body, and each filter builds on the input left by the previous step. The second walk opens one
 * received and one sent offer and checks that the thread names the right side.
 */
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a collector searches cards listed for offers by words, prices and tags', async ({ page, sandbox }) => {
  await page.goto('/')
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '频道' }).getByRole('button', { name: '接报价' }).tap()
  const screen = top(page)
  const cards = screen.getByRole('tabpanel', { name: '报价最多' }).getByRole('feed')
  await cards.getByText('议价次数').first().waitFor()
  // Reads the newest search request, or undefined before the first one. It is polled because a tap
  // returns before its request has been recorded.
  const asked = async () => (await sandbox.requests('searchOfferItem')).at(-1)?.body

  await screen.getByRole('searchbox', { name: '请输入搜索信息' }).fill('Basketball')
  await page.keyboard.press('Enter')
  const first = { page: 1, pageSize: 10, orderStatus: '0', sortType: 'bid_cnt', ascSort: 'desc', keyword: ['Basketball'] }
  await expect.poll(asked).toEqual(first)

  // The next filter includes the typed text, even if it wasn't submitted.
  await screen.getByRole('searchbox', { name: '请输入搜索信息' }).fill('Halden')
  await page.getByRole('button', { name: '更多', exact: true }).tap()
  const filter = page.getByRole('dialog', { name: '筛选' })
  // An amount with a Chinese numeral is refused with a message. The dialog stays open, so the next
  // lines can correct the same field.
  await filter.getByLabel('最低价').fill('8千')
  await filter.getByRole('button', { name: '筛选' }).tap()
  await page.getByText('请输入正确的金额').waitFor()
  await filter.getByLabel('最低价').fill('￥8,000')
  await filter.getByLabel('最高价').fill('20.9')
  await filter.getByRole('button', { name: '筛选' }).tap()
  // The limits were entered the wrong way round. The lowest price ￥8,000 becomes 8000, the highest
  // price 20.9 becomes 20, and the request carries them in ascending order.
  await expect.poll(asked).toEqual({ ...first, keyword: ['Halden'], priceMin: 20, priceMax: 8000 })

  await screen.getByRole('tab', { name: '您的偏好' }).tap()
  await screen.getByRole('button', { name: '添加偏好' }).tap()
  const dialog = page.getByRole('dialog', { name: '添加偏好标签' })
  await dialog.getByRole('textbox').fill('签字')
  await dialog.getByRole('button', { name: '确定' }).tap()
  // The tag joins the typed word in a single string, separated by a space, and the price limits
  // survive the change of tab. The tab itself brings its own sorting.
  await expect
    .poll(asked)
    .toEqual({ ...first, sortType: 'expiration_at', ascSort: 'asc', keyword: ['Halden 签字'], priceMin: 20, priceMax: 8000 })
})

walk('received and sent offers show whose turn it is, and open their thread', async ({ page }) => {
  await page.goto('/')
  await signIn(page, seller)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '我的' }).tap()
  await page.getByRole('button', { name: '我的报价' }).tap()
  const screen = top(page)
  const received = screen.getByRole('tabpanel', { name: '收到的报价' })
  await received.getByText('等待我的回复').first().waitFor()
  await received.getByRole('feed').getByRole('button').first().tap()
  await screen.getByText('对方当前报价').waitFor()
  await screen.getByRole('button', { name: '同意' }).waitFor()
  // The same locator now finds the list again, because it is resolved anew at each use.
  await page.goBack()

  await screen.getByRole('tab', { name: '给出的报价' }).tap()
  const made = screen.getByRole('tabpanel', { name: '给出的报价' })
  await made.getByText('等待对方的回复').first().waitFor()
  await made.getByRole('feed').getByRole('button').first().tap()
  await screen.getByText('我的当前报价').waitFor()
})
