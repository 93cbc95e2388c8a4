/*
 * Both walks sign in, open the card cabinet through the client's own openPage, and finish with a
 * browser back that must close only the inner state. The first takes a tracking sheet through one
 * failed request and a retry; the second enters card selection and ticks everything.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a parcel from the warehouse shows its tracking and its cards', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
  // Playwright locator methods need their receiver, so they are bound before being destructured.
  const { getByRole, getByText } = { getByRole: top(page).getByRole.bind(top(page)), getByText: top(page).getByText.bind(top(page)) }
  await getByRole('tab', { name: '物流' }).tap()
  await getByText('共3张卡').waitFor()

  // Set before the tap: with times at 1, the first tap gets the 500 and its message, and the
  // second opens the sheet.
  await sandbox.fault({ path: '/api/v2/userWare/withDrawOutLogisticStatus', status: 500, times: 1 })
  await getByRole('button', { name: '竞价' }).tap()
  await page.getByText('获取物流信息失败').waitFor()

  await getByRole('button', { name: '竞价' }).tap()
  const sheet = page.getByRole('dialog', { name: '物流信息' })
  await sheet.getByText('派件', { exact: true }).waitFor()
  const more = sheet.getByRole('button', { name: '查看更多' })
  await more.tap()
  expect(await more.getAttribute('aria-expanded')).toBe('true')
  await page.goBack()
  await sheet.waitFor({ state: 'detached' })
  await getByText('共3张卡').waitFor()
})

walk('"back" ends the selection of cards in the warehouse without leaving the page', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
  const button = (name: string) => top(page).getByRole('button', { name, exact: true })
  await button('取卡').waitFor()
  await button('取卡').tap()
  const all = top(page).getByRole('checkbox', { name: '全选' })
  await all.waitFor()
  expect(await button('确认').isDisabled()).toBe(true)
  // Polled because the request may land after the checkbox appears; the query value is compared as
  // text.
  await expect.poll(async () => (await sandbox.requests('wareCardListInfo')).at(-1)?.query.status).toBe('0')
  await all.tap()
  expect(await all.getAttribute('aria-checked')).toBe('true')
  expect(await button('确认').isDisabled()).toBe(false)
  await page.goBack()
  await button('取卡').waitFor()
  await top(page).getByRole('tab', { name: '物流' }).waitFor()
})
