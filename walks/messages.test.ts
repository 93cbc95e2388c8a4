import { broker, collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('who writes stands on top with a count, until the chat was opened or everything was read', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  const chats = top(page).getByRole('article')
  await chats.filter({ hasText: '周经纪' }).waitFor()
  await sandbox.act(broker, 'write', { to: collector, text: '今晚上新' })
  await expect.poll(() => chats.first().innerText()).toMatch(/1\s+周经纪[^]*今晚上新/)

  await page.getByRole('button', { name: '清除未读' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect.poll(() => chats.first().innerText()).toMatch(/^周经纪/)
})
