/*
 * Follows system messages from their entry in the chat list, whose text starts with the unread
 * count, to the notices page and back, and finally searches the chats. Two walks start from the
 * same four messages: one accepts the application and leaves the invitation, the other does the
 * opposite. The count is thus the common thread, and it shows which messages still need an answer.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('system messages are counted until they are read, and a group application can be accepted there', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  const entry = top(page).getByRole('button', { name: /系统消息/ })
  // The test data contains two notices, an application and an invitation.
  await expect.poll(() => entry.innerText()).toMatch(/^4/)
  const data = { title: '今晚八点专场', content: '两百张新秀签字', eventUrl: '/tabs/pages/appHome/index', eventName: '去看看' }
  await sandbox.act(10, 'post card', { to: collector, msgType: 202, data, pushContent: data.title })
  // Wait for the fifth message before opening the page, so that the new notice is known to have
  // arrived live.
  await expect.poll(() => entry.innerText()).toMatch(/^5/)

  await entry.tap()
  const notices = top(page).getByRole('article')
  const application = notices.filter({ hasText: '申请入群通知' })
  await application.getByRole('button', { name: '同意' }).tap()
  await application.getByText('已同意').waitFor()

  await page.getByRole('button', { name: '返回' }).tap()
  // Opening the page marks the three notices as read and accepting settles the application, so 5 -
  // 3 - 1 = 1. The invitation stays counted although it was on the screen.
  await expect.poll(() => entry.innerText()).toMatch(/^1\s[^]*邀请入群/)
  await entry.tap()
  await notices.filter({ hasText: '邀请入群通知' }).waitFor()
  // The count is taken once, without waiting. It proves something because the invitation above
  // shows that the list has been rendered.
  expect(await application.count()).toBe(0)
  // After a reload, the page opens before the chats have started.
  await page.reload()

  await notices.filter({ hasText: '今晚八点专场' }).getByRole('button', { name: '去看看' }).tap()
  await page.getByRole('navigation', { name: '主导航' }).locator('[aria-current=page]', { hasText: '首页' }).waitFor()
})

walk('an invited user sees the group first, and joins it', async ({ page }) => {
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
  // Here the application is what remains: of the four messages, two notices are read and the
  // invitation is accepted.
  await expect.poll(() => entry.innerText()).toMatch(/^1\s[^]*入群申请/)
  // Checks the group in the page's own chat store as well, since the count alone would not show
  // that the user has joined.
  await page.waitForFunction(() => kits.$UIKitStore?.uiStore.teamList.some(({ name }) => name === '送评拼单群'))
})

walk('a search for a word finds the chat that contains it', async ({ page }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  await page.getByRole('button', { name: '请输入聊天内容' }).tap()
  const word = page.getByRole('searchbox', { name: '请输入搜索内容' })
  await word.fill('专场')
  await word.press('Enter')
  // A group chat contains the word too, but this search covers only one-to-one chats.
  const chats = top(page).getByRole('article')
  await chats.filter({ hasText: '晨光卡社' }).getByText('[1条相关记录]').waitFor()
  expect(await chats.count()).toBe(1)

  await chats.getByRole('button').tap()
  await top(page).getByText('今晚八点有一场专场').tap()
  // Both conditions matter: the chat page must be open, and the selected session must be the one
  // that was found.
  await page.waitForFunction(
    () => kits.$UIKitStore?.uiStore.selectedSession === 'p2p-10002' && location.hash.includes('/pages/message/chat/index'),
  )
})
