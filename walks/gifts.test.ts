/*
 * Follows cards out of the warehouse: as a gift from a chat, to auction again, and as a gift whose
 * reply is lost. The page is driven through the helpers tap and choose, while the sandbox plays
 * the other side, which quotes, pays or gives a card away. Requests are counted where a repeated
 * one would give or submit cards twice. The gift walks first set a password, because the gift form
 * asks for it.
 */
import type { Page } from 'playwright-core'
import { broker, collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/**
 * The match is exact because names are otherwise matched as substrings, and one button's name can
 * be part of another's.
 */
const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap()

async function choose(page: Page, count: number) {
  // Without the u flag or not, \w matches only ASCII letters, digits and underscores, so
  // checkboxes with purely Chinese names are passed over.
  for (let index = 0; index < count; index++) await top(page).getByRole('checkbox', { name: /\w/ }).nth(index).tap()
  await tap(page, '确认')
}

walk(
  'after setting a password the user gives two cards from a chat, and the recipient finds them in the warehouse',
  async ({ page, openPhone, sandbox }) => {
    await signIn(page, collector)
    await page.evaluate(
      (to) => void openPage('/pages/my/transferCardCabinet/index', { giftUser: { to: String(to), nickName: 'A&B 100%' } }),
      seller,
    )
    await page.getByPlaceholder('请输入密码，最少6位数').fill('246810')
    await tap(page, '获取验证码')
    await page.getByPlaceholder('请输入验证码').fill('123456')
    await tap(page, '确定')
    await page.getByText('设置成功').waitFor()
    await choose(page, 2)

    await page.getByText('A&B 100%').waitFor()
    await page.getByText('共选择 2 张卡片').waitFor()
    await page.getByPlaceholder('请输入手机号码').fill('13800000002')
    const password = page.getByPlaceholder('输入您设置的赠送密码')
    await password.fill('000000')
    await tap(page, '确定')
    await page.getByText('赠送密码错误').waitFor()
    // The refused password stays in its field, so the user can correct it.
    expect(await password.inputValue()).toBe('000000')
    await password.fill('246810')
    // The reply is lost: the app checks whether the cards were given, and doesn't send them again.
    await sandbox.fault({ path: '/api/v2/userWare/giftToSomebody', lost: true, times: 1 })
    await tap(page, '确定')
    await page.getByText('赠送成功').waitFor()
    const requests = await sandbox.requests('giftToSomebody')
    // One request had the wrong password and one lost its reply. A third would mean that the cards
    // were sent again.
    expect(requests).toHaveLength(2)
    const { authenticNumber = [] } = (requests.at(-1)?.body ?? {}) as { authenticNumber?: number[] }
    expect(authenticNumber).toHaveLength(2)

    const friend = await openPhone()
    await signIn(friend, seller)
    await friend.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '消息' }).tap()
    await top(friend).getByRole('button', { name: '林远' }).first().tap()
    for (const number of authenticNumber) {
      await top(friend).getByRole('log').getByText(`鉴真编码:${number}`).tap()
      await friend.getByText('领取成功').waitFor()
      await tap(friend, '关闭')
      // The same message appears for each card, so the old one must be gone before the next round
      // waits for it.
      await friend.getByText('领取成功').waitFor({ state: 'hidden' })
    }
    await friend.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
    for (const number of authenticNumber) await top(friend).getByText(`鉴真编码:${number}`).waitFor()
  },
)

walk('the owner sends cards to auction again, accepts the quote for one of them and is paid', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
  await tap(page, '上拍')
  await choose(page, 2)
  await tap(page, '确认提交')
  await page.getByText('请先同意交易协议').waitFor()
  await top(page).getByRole('checkbox').tap()
  await tap(page, '确认提交')
  await top(page).getByText('等待审核').waitFor()

  await sandbox.act(collector, 'quote re-auction', { prices: [100, 50.5] })
  await tap(page, '共2张')
  await tap(page, '确认预付报价')
  // Two cards were quoted, but only the first is ticked, so just one may be submitted.
  await top(page).getByRole('checkbox').first().tap()
  await tap(page, '确认提交')
  // The price drops from 100 to 90 between choosing and confirming. The first confirmation must
  // therefore only report the change, and the second one submits.
  await sandbox.act(collector, 'quote re-auction', { prices: [90, 50.5] })
  await tap(page, '确定')
  await page.getByText('报价有变化，请核对后再提交').waitFor()
  await tap(page, '确定')
  await top(page).getByText('等待打款').waitFor()
  // The list holds the number of cards per submission, so [1] proves both a single request and a
  // single card.
  expect(
    (await sandbox.requests('wareReAuctionSubmit')).map(({ body }) => (body as { authenticNumber: number[] }).authenticNumber.length),
  ).toEqual([1])

  await sandbox.act(collector, 'pay re-auction')
  await page.evaluate(() => void openPage('/pages/my/wallet/walletBill/index'))
  await page.getByText('+90.00').waitFor()
})

walk('after a lost reply, a card that the other phone has given to someone else does not count as given', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(
    (to) => void openPage('/pages/my/transferCardCabinet/index', { giftUser: { to: String(to), nickName: '晨光卡社' } }),
    seller,
  )
  await page.getByPlaceholder('请输入密码，最少6位数').fill('246810')
  await tap(page, '获取验证码')
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await tap(page, '确定')
  await page.getByText('设置成功').waitFor()
  // Keeps just the digits of the label, so that the sandbox can give away the same card that
  // choose ticks next.
  const number = (
    await top(page)
      .getByText(/^鉴真编码:/)
      .first()
      .innerText()
  ).replace(/\D/g, '')
  await choose(page, 1)
  await page.getByPlaceholder('请输入手机号码').fill('13800000002')
  await page.getByPlaceholder('输入您设置的赠送密码').fill('246810')
  // The card goes to the broker before the form is sent. With the reply lost as well, the app
  // can't take the card's absence from the warehouse as proof that this gift succeeded.
  await sandbox.act(collector, 'give card', { to: broker, authenticNumber: Number(number) })
  await sandbox.fault({ path: '/api/v2/userWare/giftToSomebody', lost: true, times: 1 })
  await tap(page, '确定')
  const said = page.getByRole('alertdialog', { name: '没有查到这次赠送' })
  await said.getByText('已赠送给周经纪').waitFor()
  await said.getByRole('button').tap()
  expect(await page.getByText('赠送成功').count()).toBe(0)

  // The card is deselected, although the list now begins with a full page of newer cards.
  for (let i = 0; i < 10; i++) await sandbox.act(collector, 'store card', { title: '银折', price: 10 })
  await page.goBack()
  await page.goBack()
  await page.getByText('已不在中转仓').waitFor()
  // That card was the only one chosen, so with it deselected there is nothing left to confirm.
  expect(await top(page).getByRole('button', { name: '确认', exact: true }).isDisabled()).toBe(true)
})
