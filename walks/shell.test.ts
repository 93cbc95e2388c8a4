/*
 * Checks what reaches the app from its shell: notifications, launches by a link, updates and
 * adverts. The sandbox stands in for the device by sending events to the window, and its own
 * buttons and dialogs take the place of the store and the installer. Each walk then follows the
 * address to see which page opened.
 */
import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import { expect, signIn, walk } from './support'

const currentTab = (page: Page) => page.getByRole('navigation', { name: '主导航' }).locator('[aria-current=page]')
/**
 * Sends a window event such as "sandbox:push" with the given details.
 */
const tell = (page: Page, event: string, detail: object) =>
  page.evaluate(([name, about]) => void dispatchEvent(new CustomEvent(`sandbox:${name}`, { detail: about })), [event, detail] as const)

walk('push notifications, shared links and the middle button open their pages', async ({ page }) => {
  await signIn(page, collector)
  // The notification below concerns a team chat, so the chat connection has to be up first.
  await page.waitForFunction(() => 'kits' in globalThis && kits.$UIKitStore?.connectStore.connectState === 'connected')
  await page.getByRole('button', { name: '发布' }).tap()
  await page.waitForURL(/#.pages.publish.index$/)

  await tell(page, 'push', { text: '新消息', payload: { sessionType: 'team' } })
  await page.getByRole('button', { name: /新消息/ }).waitFor()
  // The notification alone must not leave the current page; only the tap on it does.
  expect(page.url()).toContain('pages/publish')
  await page.getByRole('button', { name: /新消息/ }).tap()
  await page.waitForURL(/cardFriends.index\?tabIndex=0$/)
  expect(await currentTab(page).innerText()).toContain('社群')

  // A cardSetId of 0 counts as none, so userId decides and the profile of user 9 opens.
  await tell(page, 'launch', { cardSetId: 0, userId: 9 })
  await page.waitForURL(/myHomePage.index\?userId=9$/)
})

walk('an update can be downloaded again after a failure, and adverts are shown after it', async ({ page, sandbox }) => {
  await sandbox.act(0, 'configure', {
    appHomeAd: 'userUpImage/cards/3.jpg?data={"popMode":0,"popFrequency":1,"adEvent":"/pages/publish/index"}',
  })
  await sandbox.act(0, 'release app', {
    platformVersion: '2.0.0',
    is_silently: false,
    platform: 'android',
    platformUrl: `${sandbox.url}/oss/userUpImage/cards/1.jpg`,
    store_list: [{ enable: true, scheme: 'market://tessaro' }],
  })
  await signIn(page, collector)
  const update = page.getByRole('dialog', { name: '发现新版本' })
  const start = update.getByRole('button', { name: '立即升级' })
  await start.tap()
  // The browser logs the aborted download as an error, which would otherwise fail the walk.
  sandbox.expectedErrors.push('/oss/')
  // Only the first download is aborted, so the second attempt gets the file.
  await page.route('**/cards/1.jpg', (route) => route.abort(), { times: 1 })
  // Without a store on the device the app turns to downloading the file itself.
  await page.getByRole('button', { name: '没有这个商店' }).tap()
  await page.getByText('更新失败，请重新下载').waitFor()
  await start.tap()
  await page.getByRole('button', { name: '没有这个商店' }).tap()
  await update.getByRole('button', { name: '下载完成，立即安装' }).tap()
  await page.getByRole('button', { name: '安装', exact: true }).tap()
  // The advert is looked for only after the update dialog is closed. Its adEvent holds the page
  // that the tap opens.
  await update.getByRole('button', { name: '关闭' }).tap()

  const advert = page.getByRole('dialog', { name: '活动' })
  await advert.getByRole('button', { name: '活动' }).tap()
  await page.waitForURL(/#.pages.publish.index$/)
})
