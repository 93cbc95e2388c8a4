import { seller } from '../../sandbox/accounts.ts'
import { frameRows, measureFrames } from '../frames.mjs'

const firstId = 500_001

/** Replaces the list by static copies of its rows, to measure how long the browser itself takes to scroll them. */
function renderPlainRows(count) {
  const list = document.querySelector('.paged-list')
  const plain = list.cloneNode(true)
  const [box, scroller] = ['.rows', '.scroller'].map((name) => plain.querySelector(name))
  const drawn = [...box.children]
  const height = 8 + Math.max(...[...list.querySelectorAll('.row')].map((row) => row.offsetHeight))
  const rows = Array.from({ length: count }, (_, index) => {
    const row = drawn[index % drawn.length].cloneNode(true)
    row.style.top = `${Math.floor(index / 2) * height}px`
    row.dataset.column = String(index % 2)
    return row
  })
  box.replaceChildren(...rows)
  box.style.height = `${(count / 2) * height}px`
  list.replaceWith(plain)
  scroller.scrollTop = 3000
}

/** Measures scrolling in the home feed with 2,000 auctions in their last hour, whose countdowns change every second. */
export default async function feed({ openPhone, sandbox, url }) {
  const count = await sandbox.act(seller, 'fill', { count: 2000 })
  await Promise.all(
    Array.from({ length: count }, (_, i) => sandbox.act(seller, 'end', { auctionItemId: firstId + i, seconds: 1200 + (i % 2000) })),
  )
  await sandbox.act(seller, 'configure', { auctionPageSize: 200 })
  const page = await openPhone()
  await page.goto(url)
  await page.locator('[role=article]').first().waitFor()
  // The new page size applies to lists loaded after the configuration.
  await page.waitForFunction(() => document.querySelector('nav.entries'))
  await page.reload()
  await page.locator('[role=article]').first().waitFor()
  const scroller = page.locator('.scroller').first()
  const isLoaded = () => scroller.evaluate((area) => ((area.scrollTop = area.scrollHeight), area.textContent.includes('没有更多数据了')))
  while (!(await isLoaded())) await page.waitForTimeout(50)
  await scroller.evaluate((area) => void (area.scrollTop = 3000))
  // Wait for the requests that the app sends after its list has loaded.
  await page.waitForTimeout(3000)

  const distances = [-6000, -6000, 4000, -8000]
  const frames = await measureFrames(page, distances)
  const elements = await page.evaluate(() => document.querySelectorAll('*').length)
  await page.evaluate(renderPlainRows, 2000)
  await page.waitForTimeout(3000)
  const plain = await measureFrames(page, distances)
  await page.context().close()
  return [
    ...frameRows('feed of 2,000 rows', frames, plain),
    { what: 'feed of 2,000 rows, frames: plain rows are 1', value: frames.mean / plain.mean, limit: 1.1, unit: '×' },
    { what: 'feed of 2,000 rows, scrolled: elements on the page', value: elements, limit: 1000, unit: '' },
  ]
}
