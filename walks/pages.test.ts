/*
 * Tests the app's page stack against the browser: history, reloads, quick taps, lost connections
 * and missing files. Pages are opened by setting the hash, and a name in the address tells apart
 * instances that show the same auction. The walks about failures announce the expected errors
 * first, then block the network or single files, and lift the block to see the app recover. Most
 * checks poll the address or the top page, because navigation goes on after the call that started
 * it.
 */
import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const address = (page: Page) => page.evaluate(() => decodeURIComponent(location.hash))
/**
 * The name is encoded here and decoded once by address. For example, 100% travels as 100%25 and is
 * compared as 100% again.
 */
const openAuction = (page: Page, name: string) =>
  page.evaluate((value) => (location.hash = `#/pages/auction/index?auctionItemId=500001&from=${encodeURIComponent(value)}`), name)
const isOnTop = (page: Page, name: string) => expect.poll(() => address(page)).toContain(`from=${name}`)

walk('the browser goes back through several instances of the same page, also after a reload', async ({ page }) => {
  await page.getByRole('navigation', { name: '主导航' }).waitFor()
  // The first two names contain characters with a meaning in addresses. Lost encoding on the way
  // through history would change or cut them.
  const names = ['100%', 'a&b=#1', '三', '四', '五']
  for (const name of names) {
    await openAuction(page, name)
    await isOnTop(page, name)
  }
  // All five instances stay in the document, since going back must show them again.
  await expect.poll(() => page.locator('[data-page="pages/auction/index"]').count()).toBe(5)
  await page.goBack()
  await isOnTop(page, '四')
  await page.reload()
  await isOnTop(page, '四')
  await page.goBack()
  await isOnTop(page, '三')
  // "Forward" must not reopen a closed page or close another one.
  await page.evaluate(() => {
    history.forward()
    // Waits for two history events: one from the step forward, the other from the app's step back.
    // Going on after the first would mix the next steps with the app's correction.
    return new Promise((resolve) =>
      addEventListener('popstate', () => addEventListener('popstate', resolve, { once: true }), { once: true }),
    )
  })
  // From 三, two steps lead past the second name to the first. A page lost or added by the step
  // forward would show up here.
  await page.goBack()
  await page.goBack()
  await isOnTop(page, '100%')
  await page.goBack()
  await expect.poll(() => address(page)).toBe('#/pages/appHome/index')
  await page.getByRole('navigation', { name: '主导航' }).getByText('我的').click()
  // This tab opens the sign-in page for users who aren't signed in.
  await expect.poll(() => address(page)).toBe('#/pages/login/index')
})

walk('a quick second tap on the back arrow does not close a second page', async ({ page }) => {
  const pages = page.locator('[data-page="pages/auction/index"]')
  for (const [index, name] of ['一', '二', '三'].entries()) {
    await openAuction(page, name)
    // Wait until this instance is on top before opening the next one, so that the three pages are
    // stacked in a known order.
    await top(page).and(pages.nth(index)).waitFor()
  }
  const arrow = top(page).getByRole('button', { name: '返回' }).first()
  // Wait for the end of the transition, because the arrow moves with the page.
  await arrow.tap({ trial: true })
  const { x = 0, y = 0 } = (await arrow.boundingBox()) ?? {}
  // Taps a fixed spot on the screen. A tap through the locator would look for the arrow again and
  // wait, and so could not repeat a user's hasty second tap.
  const tap = () => page.touchscreen.tap(x + 20, y + 20)
  // Sent together, because on a busy machine too much time might pass between two sequential taps.
  await Promise.all([tap(), tap()])
  await arrow.tap({ trial: true })
  // Three pages were open and one may be closed, whatever the second tap hit.
  expect(await pages.count()).toBe(2)
  await isOnTop(page, '二')
})

walk('a page that fails to load offers "back", and loads automatically when the network returns', async ({ page, sandbox }) => {
  const rules = '#/pages/auction/rules/index'
  // Let the app finish loading first, so that going offline affects just the page opened next.
  await page.waitForLoadState('networkidle')
  sandbox.expectedErrors.push('ERR_INTERNET_DISCONNECTED')
  await page.context().setOffline(true)
  await page.evaluate((hash) => (location.hash = hash), rules)
  await top(page).getByText('请检查网络后重试').waitFor()
  await top(page).getByRole('button', { name: '返回' }).last().tap()
  await page.getByRole('navigation', { name: '主导航' }).waitFor()

  // This changes only the part after the #, so the document stays and the step works without a
  // network.
  await page.goto(`/${rules}`)
  await top(page).getByText('请检查网络后重试').waitFor()
  // Nothing is tapped from here on: the page has to notice the connection by itself.
  await page.context().setOffline(false)
  await top(page).getByText('代理出价').first().waitFor()
})

walk('a page missing after a new release keeps the open form, until the user starts the update', async ({ page, sandbox }) => {
  await page.evaluate(() => (location.hash = '#/pages/login/index'))
  await page.getByRole('button', { name: '手机号登录' }).tap()
  const phone = page.getByPlaceholder('请输入您的手机号')
  await phone.fill('13800000001')
  sandbox.expectedErrors.push('/assets/')
  // A 404 stands for a file that a release has removed. Unlike a lost connection, it leads to the
  // offer to update.
  await page.route('**/assets/rules-*', (route) => route.fulfill({ status: 404 }))
  const openRules = () => page.goto('/#/pages/auction/rules/index')
  await openRules()
  await top(page).getByRole('button', { name: '立即更新' }).waitFor()
  await top(page).getByRole('button', { name: '返回' }).last().tap()
  await top(page).and(page.locator('[data-page="pages/login/index"]')).waitFor()
  // The number is still there, so neither the missing page nor the way back has restarted the app.
  expect(await phone.inputValue()).toBe('13800000001')

  await openRules()
  // The file is still missing when the update starts, so the app reports that it is updating. It
  // can load after the route is removed.
  await top(page).getByRole('button', { name: '立即更新' }).tap()
  await top(page).getByText('应用正在更新').waitFor()
  await page.unroute('**/assets/rules-*')
  await top(page).getByRole('button', { name: '重试' }).tap()
  await top(page).getByText('代理出价').first().waitFor()
})

walk('the app works when every file fails once, and no script request of the browser itself fails', async ({ page, sandbox }) => {
  sandbox.expectedErrors.push('/assets/')
  const lost = new Set<string>()
  // Older browsers never load a script again after its request has failed.
  const refused: string[] = []
  page.on('requestfailed', (request) => request.resourceType() === 'script' && refused.push(request.url()))
  await page.route('**/assets/*', (route) => {
    const request = route.request()
    // Aborts the first fetch of each file and lets everything else pass. The address is recorded
    // after this test, otherwise no request would count as new.
    const isNew = request.resourceType() === 'fetch' && !lost.has(request.url())
    lost.add(request.url())
    return isNew ? route.abort() : route.continue()
  })
  // Start listening before signing in, because the connection may open before signIn returns.
  const chats = page.waitForEvent('websocket', (socket) => socket.url().includes('/socket/chat'))
  await signIn(page, collector)
  await chats
  await page.evaluate(() => (location.hash = '#/pages/auction/index?auctionItemId=500015'))
  await page.locator('.pictures img').first().tap()
  await page.locator('.van-image-preview').waitFor()
  // The losses hit fetch requests alone, so a script element must not have met a failed file.
  expect(refused).toEqual([])
})
