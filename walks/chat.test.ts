import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

async function enterChat(page: Page, userId: number, partner: number) {
  await signIn(page, userId)
  await page.waitForFunction(() => kits.$UIKitStore?.connectStore.connectState === 'connected')
  await page.evaluate(async (id) => {
    await kits.$UIKitStore?.uiStore.selectSession(id)
    await openPage('/pages/message/chat/index')
  }, `p2p-${partner}`)
  const chat = top(page)
  const field = chat.getByRole('textbox', { name: '消息' })
  return {
    chat,
    field,
    async write(text: string) {
      await field.fill(text)
      await chat.getByRole('button', { name: '发送', exact: true }).tap()
    },
    says: (text: string) => chat.getByRole('log').getByText(text, { exact: true }).waitFor(),
  }
}

walk('two people write to each other, and see what was read', async ({ page, openPhone }) => {
  const buyer = await enterChat(page, collector, seller)
  await buyer.write('还有第二张吗？')
  await buyer.says('还有第二张吗？')
  await buyer.chat.getByText('未读').waitFor()
  const shop = await enterChat(await openPhone(), seller, collector)
  await shop.says('还有第二张吗？')
  await buyer.chat.getByText('未读').waitFor({ state: 'detached' })
  await shop.write('有的')
  await buyer.says('有的')
  expect(await buyer.field.inputValue()).toBe('')
})
