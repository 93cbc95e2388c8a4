/*
 * Follows cards through the warehouse: won and stored, given away, shipped, left unpaid and paid
 * later. `actionsOn` binds the usual taps to one phone, so a walk with two people holds one set
 * for each. The walks read the results on the screen and also compare the recorded requests,
 * because a duplicate order need not show there.
 */
import type { Page } from 'playwright-core'
import { collector, memberIds, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/**
 * Buttons and radios are matched exactly and on the top page, because covered pages keep theirs.
 * `answer` searches the whole page instead, for the open alert dialog.
 */
const actionsOn = (page: Page) => ({
  tap: (name: string) => top(page).getByRole('button', { name, exact: true }).first().tap(),
  choose: (name: string) => top(page).getByRole('radio', { name, exact: true }).tap(),
  answer: (name: string) => page.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap(),
  openWarehouse: () => page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index')),
  /** Starts an action on cards in the warehouse, and selects this card. */
  async choosing(action: string, card: string) {
    await top(page).getByRole('button', { name: action, exact: true }).tap()
    await top(page).getByRole('checkbox', { name: card }).tap()
    await top(page).getByRole('button', { name: '确认', exact: true }).tap()
  },
})

walk('a won card is stored in the warehouse, given to a friend and shipped to her', async ({ page, openPhone, sandbox }) => {
  const auctionItemId = 500007
  const title = 'Wade Harlow'
  await page.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  // `signIn` reloads, so the auction must open again at the same address, now signed in.
  await signIn(page, collector)
  const { tap, choose, answer } = actionsOn(page)
  await tap('竞价')
  const sheet = page.getByRole('dialog', { name: '出价' })
  for (const key of '5000') await sheet.getByRole('button', { name: key, exact: true }).tap()
  await sheet.getByRole('button', { name: '竞价', exact: true }).tap()
  await page.getByRole('dialog', { name: '是否确认出价？' }).getByRole('button', { name: '确定' }).tap()
  await sheet.getByText('您当前出价最高').first().waitFor()
  // Ended only once the bid is shown as the highest, so the collector wins.
  await sandbox.act(seller, 'end', { auctionItemId })

  await page.evaluate(() => void openPage('/pages/my/myOrder/auctionOrder', { type: 2, current: 1 }))
  // An older order contains another card of the same player.
  await top(page).getByRole('article').filter({ hasText: title }).first().getByRole('button', { name: '去付款' }).tap()
  await choose('寄存(中转仓)')
  await top(page).getByRole('radio', { name: '余额支付' }).tap()
  await tap('立即支付')
  await answer('确定')
  await page.waitForURL(/transferCardCabinet/)

  await tap('赠送卡片')
  // Giving cards away first asks for a password, confirmed by SMS code. The same 246810 is needed
  // again below to release the gift.
  await page.getByPlaceholder('请输入密码，最少6位数').fill('246810')
  await tap('获取验证码')
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await tap('确定')
  await page.getByText('设置成功').waitFor()
  await top(page).getByRole('checkbox', { name: title }).tap()
  await tap('确认')
  await top(page).getByRole('button', { name: '晨光卡社' }).tap()
  await page.getByPlaceholder('请输入手机号码').fill('13800000002')
  await page.getByPlaceholder('输入您设置的赠送密码').fill('246810')
  await tap('确定')
  await page.getByText('赠送成功').waitFor()
  await top(page).getByRole('log').getByText(title).waitFor()

  // The second phone has its own storage, so giver and receiver stay signed in side by side.
  const friend = await openPhone()
  await signIn(friend, seller)
  const friendActions = actionsOn(friend)
  await friend.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '消息' }).tap()
  await top(friend).getByRole('button', { name: '林远' }).first().tap()
  await top(friend).getByRole('log').getByText(title).tap()
  await friendActions.tap('前往中转仓')
  await friendActions.choosing('取卡', title)
  await friendActions.choose('顺丰到付')
  // With 顺丰到付 nothing is paid in advance, so the choice of payment must disappear before the order
  // is confirmed.
  await top(friend).getByRole('radiogroup', { name: '支付方式' }).waitFor({ state: 'detached' })
  await friendActions.tap('确认订单')
  await friendActions.answer('确定')
  await friend.getByText('请求成功，等待中转仓发货').waitFor()
  await top(friend).getByText('卡片状态:正在发货').waitFor()
  expect((await sandbox.requests('withDrawOutMyWareCard')).map(({ body }) => body)).toEqual([
    { authenticNumber: [expect.any(Number)], addressID: 2, transSportType: 0, type: 0 },
  ])
})

walk('an unpaid shipping order keeps its amount, cards and carrier when the user returns to it', async ({ page, sandbox }) => {
  const [friend = 0] = memberIds
  // Two cards make the total checkable: 99.99 + 200 = 299.99, the amount that `isSame` looks for.
  for (const [title, price] of [
    ['银折', 99.99],
    ['新秀', 200],
  ])
    await sandbox.act(friend, 'store card', { title, price })
  await signIn(page, friend)
  const { tap, choose, answer, openWarehouse } = actionsOn(page)
  await openWarehouse()
  await tap('取卡')
  await top(page).getByRole('checkbox', { name: '全选' }).tap()
  await tap('确认')
  await choose('空运')
  const pay = async () => {
    await choose('银行卡')
    await tap('确认订单')
    await answer('确定')
    await page.waitForURL(/sandbox\/pay/)
  }
  // Run after returning from the bank and again after reopening the order from the warehouse, so
  // both ways must restore the same details.
  const isSame = async () => {
    for (const text of ['新秀', '银折', '顺丰寄付', '空运', '老周 13800000004', '￥299.99'])
      await top(page).getByText(text, { exact: true }).first().waitFor()
    await top(page).getByText('￥23.00').first().waitFor()
  }
  await pay()
  await page.goBack()
  await answer('未支付')
  await isSame()

  await tap('取消')
  await top(page).getByText('卡片状态:待支付运费').first().waitFor()
  await tap('银折')
  await isSame()
  await pay()
  await page.getByRole('button', { name: '确认付款' }).tap()
  await page.getByText('请求成功，等待中转仓发货').waitFor()
  await top(page).getByText('卡片状态:正在发货').first().waitFor()
  // There were two payment attempts, but the second must reuse the order of the first.
  expect(await sandbox.requests('withDrawOutMyWareCard')).toHaveLength(1)
})

walk('cards are shipped only when the postage is known, and a user who leaves meanwhile pays nothing', async ({ page, sandbox }) => {
  // With this setting the page cannot calculate the postage. The later 1800 is shown as ￥18.00, so
  // fees are given in hundredths of a yuan.
  await sandbox.act(collector, 'configure', { ship_fee: '' })
  await signIn(page, collector)
  const { tap, answer, openWarehouse, choosing } = actionsOn(page)
  await openWarehouse()
  await choosing('取卡', '林晓雨')
  await page.getByText('暂时无法获取运费，请稍后重试').waitFor()
  await sandbox.act(collector, 'configure', { ship_fee: 1800 })
  await tap('重新计算费用')
  await top(page).getByText('￥18.00').first().waitFor()
  expect(await sandbox.requests('withDrawOutMyWareCard')).toEqual([])

  await sandbox.fault({ path: '/api/v2/userWare/withDrawOutMyWareCard', delay: 1000, times: 1 })
  await tap('确认订单')
  await answer('确定')
  // The user must leave while the order is under way: the poll waits until the request has
  // arrived, and the delay of one second holds back the reply.
  await expect.poll(async () => (await sandbox.requests('withDrawOutMyWareCard')).length).toBe(1)
  await page.goBack()
  await page.getByRole('alertdialog', { name: '取卡待支付运费' }).waitFor()
  await answer('稍后支付')
  await top(page).getByText('卡片状态:待支付运费').waitFor()
  await top(page).getByRole('button', { name: '林晓雨' }).tap()
  await top(page).getByText('-￥18.00').waitFor()
  // The order exists but stays unpaid, since the user left before the payment.
  expect(await sandbox.requests('order/pay')).toEqual([])
})
