import { seller } from '../../sandbox/accounts.ts'
import { measureScrolling } from '../frames.mjs'

const firstId = 500_001

/** The home feed with 2,000 auctions in their last hour under a thumb, on a slowed phone: each countdown changes every second. */
export default async function feed({ openPhone, sandbox, url }) {
  const count = await sandbox.act(seller, 'fill', { count: 2000 })
  await Promise.all(Array.from({ length: count }, (_, i) => sandbox.act(seller, 'end', { auctionItemId: firstId + i, seconds: 1200 + (i % 2000) })))
  await sandbox.act(seller, 'configure', { auctionPageSize: 200 })
  const page = await openPhone()
  await page.goto(url)
  await page.locator('[role=article]').first().waitFor()
  // The page size holds from the next list on.
  await page.waitForFunction(() => document.querySelector('nav.entries'))
  await page.reload()
  await page.locator('[role=article]').first().waitFor()
  const scroller = page.locator('.scroller').first()
  const isLoaded = () => scroller.evaluate((area) => ((area.scrollTop = area.scrollHeight), area.textContent.includes('没有更多数据了')))
  while (!(await isLoaded())) await page.waitForTimeout(50)
  await scroller.evaluate((area) => void (area.scrollTop = 3000))
  // The app has fetched what it fetches once its list rests.
  await page.waitForTimeout(3000)

  const frames = await measureScrolling(page, 'feed of 2,000 rows', [-6000, -6000, 4000, -8000])
  const elements = await page.evaluate(() => document.querySelectorAll('*').length)
  await page.context().close()
  return [
    ...frames,
    { what: 'feed of 2,000 rows, scrolled: elements on the page', value: elements, limit: 1000, unit: '' },
  ]
}
