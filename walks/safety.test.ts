/*
 * Checks three limits on what the app shows: the markup of a shop's notice, the app inside another
 * site's frame, and history entries left by another account.
 */
import { broker, collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a notice of a shop cannot cover the app', async ({ page, sandbox }) => {
  await sandbox.act(seller, 'introduce shop', {
    remark:
      '<div style="color:red;position:fixed;inset:0;z-index:9999;pointer-events:none;background:url(/seen)"><img src="/seen">全场八折</div>',
  })
  await page.goto('/#/pages/auction/index?auctionItemId=500015')
  await signIn(page, collector)
  // Comparing the whole element shows that the colour stays, while the positioning, the background
  // and the image are gone.
  expect(await page.getByText('全场八折').evaluate(({ outerHTML }) => outerHTML)).toBe('<div style="color:red">全场八折</div>')
})

walk('a foreign site that embeds the app gets only a button that opens it', async ({ page, sandbox }) => {
  // Another host name of the same machine counts as a foreign site.
  const foreign = new URL('/delayedAuction.html', sandbox.url)
  // Both names reach the same server, but the browser treats them as different origins.
  foreign.hostname = foreign.hostname === 'localhost' ? '127.0.0.1' : 'localhost'
  sandbox.expectedErrors.push('favicon')
  await page.goto(foreign.href)
  // The new content keeps the address of the page that was opened, so the frame's parent is the
  // foreign origin.
  await page.setContent(`<iframe src="${sandbox.url}" width="390" height="800"></iframe>`)
  const frame = page.frameLocator('iframe')
  await frame.getByRole('button', { name: '打开 Tessaro' }).waitFor()
  expect(await frame.getByRole('navigation').count()).toBe(0)
})

walk('the browser history does not show pages of the previous account', async ({ page }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pagesA/addShippingAddress/index', {}))
  await top(page).getByLabel('联系人').waitFor()
  // This page lies outside the app, so going back from it has to load the app anew from the
  // history entry.
  await page.goto('/static/pay-result.html')
  await page.goto('/')
  await signIn(page, broker)
  await page.evaluate(() => history.back())
  await page.waitForURL(/pay-result/)
  // This step returns to the entry where the first account had its address form open. The app must
  // show its home page there instead.
  await page.goBack()
  await page.waitForURL(/appHome/)
  expect(await page.getByLabel('联系人').count()).toBe(0)

  // Pages of the current account are restored.
  await page.evaluate(() => void openPage('/pagesA/addShippingAddress/index', {}))
  await top(page).getByLabel('联系人').waitFor()
  await page.reload()
  await top(page).getByLabel('联系人').waitFor()
})
