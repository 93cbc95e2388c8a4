/*
 * Checks groups from the side of a member and of a buyer. The first walk joins a group through the
 * search and reads the unread state from the text of its row. The second buys a card whose price
 * changes while its page is open, then loses the reply to the purchase and looks for the sale in
 * the chat and in the user's trades.
 */
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const member = 10011

walk('a user finds and joins a group, and its row shows unread messages until the chat is opened', async ({ page, sandbox }) => {
  await signIn(page, member)
  const tabs = page.getByRole('navigation', { name: '主导航' })
  await tabs.getByRole('button', { name: /^社群/ }).tap()
  await top(page).getByRole('button', { name: '搜索群名称' }).tap()
  await top(page).getByPlaceholder('请输入群相关信息').fill('竞价')
  await page.keyboard.press('Enter')
  await top(page)
    .getByRole('button', { name: /篮球卡竞价交流.*加入/ })
    .tap()
  await top(page).getByRole('button', { name: '申请加入' }).tap()

  await top(page)
    .getByRole('tab', { name: /我的社群/ })
    .tap()
  const row = top(page).getByRole('article').filter({ hasText: '篮球卡竞价交流' })
  await row.filter({ hasText: '加入了群聊' }).waitFor()
  await sandbox.act(seller, 'write', { to: '5000003', scene: 'team', text: '欢迎 @所有人', ext: { yxAitMsg: { ait_all: {} } } })
  // The row's text must start with the unread count 1 and contain the mention before the message.
  // [^] also matches line breaks, which innerText puts between the parts.
  await expect.poll(() => row.innerText()).toMatch(/^1\s[^]*\[有人@我\]\s*欢迎/)
  await row.getByRole('button').first().tap()
  await top(page).getByText('欢迎 @所有人').waitFor()
  await top(page).getByRole('button', { name: '返回' }).tap()
  // Either alternative would match, so both the count and the mention must be gone.
  await expect.poll(() => row.innerText()).not.toMatch(/^1|有人@我/)
})

walk('a card in a group is sold at its current price, and bought once although the reply is lost', async ({ page, sandbox }) => {
  await sandbox.act(member, 'offer card in group', { teamId: '5000001', title: '新秀签字一张', price: 100 })
  await signIn(page, collector)
  await page.evaluate(() => openPage('/pages/message/chat/index', { sessionId: 'team-5000001' }))
  const card = top(page).locator('[data-card]').filter({ hasText: '新秀签字一张' })
  await card.getByText('购买').tap()
  await top(page).getByText('￥100.00').waitFor()
  // The page still shows 100 when the price becomes 80, so the first tap on buy must stop with a
  // notice and send no purchase.
  await sandbox.act(member, 'reprice card in group', { teamId: '5000001', price: 80 })
  const buy = top(page).getByRole('button', { name: '立即购买' })
  await buy.tap()
  await page.getByText('卖家修改了卡片信息').waitFor()
  expect(await sandbox.requests('groupBuyCard')).toEqual([])

  await top(page).getByText('￥80.00').waitFor()
  await sandbox.fault({ path: '/api/v2/group/groupBuyCard', lost: true })
  await buy.tap()
  await top(page).getByText('实付金额').waitFor()
  expect(await sandbox.requests('groupBuyCard')).toHaveLength(1)
  await page.goBack()
  await card.getByText('已售出').waitFor()
  await top(page).getByRole('tab', { name: '我的交易' }).tap()
  await top(page).getByRole('article').filter({ hasText: '新秀签字一张' }).getByRole('button', { name: '去付款' }).waitFor()
})
