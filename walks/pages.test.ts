import type { Page } from 'playwright-core'
import { expect, walk } from './support'

const address = (page: Page) => page.evaluate(() => decodeURIComponent(location.hash))
const openAuction = (page: Page, name: string) =>
  page.evaluate((value) => (location.hash = `#/pages/auction/index?auctionItemId=500001&from=${encodeURIComponent(value)}`), name)
const isOnTop = (page: Page, name: string) => expect.poll(() => address(page)).toContain(`from=${name}`)

walk('the browser goes back through pages that lie over themselves, also after a reload', async ({ page }) => {
  await page.getByRole('navigation', { name: '主导航' }).waitFor()
  const names = ['100%', 'a&b=#1', '三', '四', '五']
  for (const name of names) {
    await openAuction(page, name)
    await isOnTop(page, name)
  }
  await expect.poll(() => page.locator('[data-page="pages/auction/index"]').count()).toBe(5)
  await page.goBack()
  await isOnTop(page, '四')
  await page.reload()
  await isOnTop(page, '四')
  await page.goBack()
  await isOnTop(page, '三')
  await page.goBack()
  await page.goBack()
  await isOnTop(page, '100%')
  await page.goBack()
  await expect.poll(() => address(page)).toBe('#/pages/appHome/index')
  await page.getByRole('navigation', { name: '主导航' }).getByText('我的').click()
  await expect.poll(() => address(page)).toBe('#/pages/my/index')
})
