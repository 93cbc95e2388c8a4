/*
 * Checks how the app starts: on the home tab, with an early first picture, and after losing its
 * own files. Routes on the asset addresses delay or abort the scripts and styles, so the walks
 * must set them up before the navigation they are meant for and remove them before files may load
 * again.
 */
import { expect, walk } from './support'

walk('the app opens the home tab, and the user can switch tabs', async ({ page }) => {
  const tabs = page.getByRole('navigation', { name: '主导航' })
  const current = tabs.locator('[aria-current=page]')
  expect(await current.innerText()).toBe('首页')

  await tabs.getByRole('button', { name: '我的' }).tap()
  await current.filter({ hasText: '我的' }).waitFor()
})

walk('the first picture starts loading before the app has loaded, with a single request', async ({ page, sandbox }) => {
  const starts = [
    { address: '/', asked: 'systemBanner', picture: '.banner img' },
    { address: '/#/pages/auction/index?auctionItemId=500015', asked: 'auction/detail', picture: '.pictures img' },
  ]
  for (const { address, asked, picture } of starts) {
    // Leave the app first. The two addresses differ only after the #, and going from one to the
    // other directly would not load the document again.
    await page.goto('about:blank')
    await sandbox.reset()
    const request = page.waitForRequest(/\/oss\/userUpImage/)
    await page.route(/\/assets\/index-.*\.js/, async (route) => {
      // The main script is held back until the picture has been requested. If the picture depended
      // on that script, both would wait for each other and the walk would time out.
      await request
      await route.continue()
    })
    await page.goto(address)
    await page.locator(picture).first().waitFor()
    expect(await sandbox.requests(asked)).toHaveLength(1)
    await page.unroute(/\/assets\/index-.*\.js/)
  }
})

walk('the app restarts when a file fails to load, and shows a message when that fails too', async ({ page, sandbox }) => {
  const home = page.getByRole('navigation', { name: '主导航' })
  sandbox.expectedErrors.push('/assets/')
  const lose = (file: string, times?: number) => page.route(`**/assets/${file}`, (route) => route.abort(), { times })
  // Each file is lost just once, so the app's own restart can succeed without a tap.
  for (const file of ['index-*.js', 'library-*.js', 'index-*.css']) {
    await lose(file, 1)
    await page.reload({ waitUntil: 'commit' })
    // The position shows that the styles are loaded.
    await expect.poll(() => home.evaluate((bar) => getComputedStyle(bar).position).catch(() => '')).toBe('absolute')
  }
  // Without a limit the script fails on the restart too, until the route is removed below. This
  // leads to the message instead of another start.
  await lose('index-*.js')
  await page.reload({ waitUntil: 'commit' })
  await page.getByText('没有打开').waitFor()
  await page.unroute('**/assets/index-*.js')
  await page.getByRole('button', { name: '重试' }).tap()
  await home.waitFor()
})
