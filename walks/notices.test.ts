import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('what the system has to say is counted until it was read, and lets somebody into a group', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  const entry = top(page).getByRole('button', { name: /系统消息/ })
  // Two notices of the seed, an application and an invitation.
  await expect.poll(() => entry.innerText()).toMatch(/^4/)
  const data = { title: '今晚八点专场', content: '两百张新秀签字', eventUrl: '/tabs/pages/appHome/index', eventName: '去看看' }
  await sandbox.act(10, 'post card', { to: collector, msgType: 202, data, pushContent: data.title })
  await expect.poll(() => entry.innerText()).toMatch(/^5/)

  await entry.tap()
  const notices = top(page).getByRole('article')
  const application = notices.filter({ hasText: '申请入群通知' })
  await application.getByRole('button', { name: '同意' }).tap()
  await application.getByText('已同意').waitFor()

  await page.getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => entry.innerText()).toMatch(/^1\s[^]*邀请入群/)
  await entry.tap()
  await notices.filter({ hasText: '邀请入群通知' }).waitFor()
  expect(await application.count()).toBe(0)
  // Opened anew, the page is there before the chats are.
  await page.reload()

  await notices.filter({ hasText: '今晚八点专场' }).getByRole('button', { name: '去看看' }).tap()
  await page.getByRole('navigation', { name: '主导航' }).locator('[aria-current=page]', { hasText: '首页' }).waitFor()
})

walk('whoever was invited to a group looks at it first, and is in it when they are back at their chats', async ({ page }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  const entry = top(page).getByRole('button', { name: /系统消息/ })
  await expect.poll(() => entry.innerText()).toMatch(/^4/)
  await entry.tap()
  await top(page)
    .getByRole('button', { name: /邀请您加入/ })
    .tap()
  await top(page).getByRole('heading', { name: '送评拼单群' }).waitFor()
  await top(page).getByRole('button', { name: '同意' }).tap()
  await expect.poll(() => entry.innerText()).toMatch(/^1\s[^]*入群申请/)
  await page.waitForFunction(() => kits.$UIKitStore?.uiStore.teamList.some(({ name }) => name === '送评拼单群'))
})

walk('a word that somebody wrote leads back to their chat', async ({ page }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  await page.getByRole('button', { name: '请输入聊天内容' }).tap()
  const word = page.getByRole('searchbox', { name: '请输入搜索内容' })
  await word.fill('专场')
  await word.press('Enter')
  // A group's chat holds the word too.
  const chats = top(page).getByRole('article')
  await chats.filter({ hasText: '晨光卡社' }).getByText('[1条相关记录]').waitFor()
  expect(await chats.count()).toBe(1)

  await chats.getByRole('button').tap()
  await top(page).getByText('今晚八点有一场专场').tap()
  await page.waitForFunction(
    () => kits.$UIKitStore?.uiStore.selectedSession === 'p2p-10002' && location.hash.includes('/pages/message/chat/index'),
  )
})
