/*
 * Pays, tops up and withdraws deposits through the screens while replies are delayed, lost or
 * refused. The walks use the sandbox in two ways: `fault` disturbs one path just before the step
 * that needs it, and `requests` afterwards shows how often that path was really called. That count
 * matters as much as the screen, because a payment or withdrawal whose reply got lost must not be
 * sent again. The other walks cover an auction that ends meanwhile, the way back from a bank's
 * page and a balance that can't be loaded at first.
 */
import { broker, collector, seller, smsCode } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('after topping up and paying a deposit the user can bid, also when the reply is lost', async ({ page, sandbox }) => {
  // Without `exact`, "支付" would also match "支付保证金".
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const enter = async (auctionItemId: number) => {
    // A different query before the "#" makes the browser load the app again.
    await page.goto(`/?start=${auctionItemId}#/pages/auction/index?auctionItemId=${auctionItemId}`)
    const depositButton = page.getByRole('button', { name: '交保证金' })
    // Measured before the tap, since the button may be gone afterwards. `position` counts from the
    // button's corner but the touchscreen from the page's, so a button at (20, 600) gets its
    // second tap at (120, 620).
    const { x = 0, y = 0 } = (await depositButton.boundingBox()) ?? {}
    await depositButton.tap({ position: { x: 100, y: 20 } })
    // A quick second tap at the same place must not hit the payment button of the next page.
    await page.touchscreen.tap(x + 100, y + 20)
  }
  await signIn(page, collector)
  // The account's deposit is sufficient for these two auctions.
  for (const auctionItemId of [500042, 500058]) {
    await enter(auctionItemId)
    await page.getByRole('button', { name: '支付保证金' }).waitFor()
    // The log also holds payments for other auctions, so only those for this one count.
    const payments = async () =>
      (await sandbox.requests('payMargin')).filter(({ body }) => (body as { auctionItemId: number }).auctionItemId === auctionItemId).length
    // Shows that the quick second tap didn't pay.
    expect(await payments()).toBe(0)
    // The delay leaves time to break `detail` after the payment was requested but before its reply
    // arrives.
    await sandbox.fault({ path: '/api/v2/auction/payMargin', delay: 500, times: 1 })
    await tap('支付保证金')
    await expect.poll(payments).toBe(1)
    // The user can bid even if the auction can't be loaded again.
    await sandbox.fault({ path: '/api/v2/auction/detail', status: 502 })
    await page.getByRole('button', { name: '竞价', exact: true }).waitFor()
    // The next round has to load its auction again.
    await sandbox.clearFaults()
    // Wait for the browser to go back before opening the next address, or it would undo that.
    await page.waitForURL(/pages\/auction\/index/)
  }

  await enter(500050)
  await tap('去充值')
  await tap('充值100元')
  await tap('立即充值')
  // Cancelling leads to the failure page, from which the second attempt starts.
  await tap('取消')
  await page.getByText('支付失败').waitFor()
  await tap('重新充值')
  await tap('立即充值')
  await tap('支付')
  await page.getByText('支付成功').waitFor()
  // Has to be in place before "完成" returns to the page that loads the balance.
  await sandbox.fault({ path: '/api/v2/auction/marginBalance', status: 502 })
  await tap('完成')
  // An unknown balance is shown as "--" and not as an amount.
  await page.getByText('您当前的保证金余额为: --').waitFor()
  // The app loads the balance again automatically.
  await page.getByRole('button', { name: '支付保证金' }).waitFor()

  await sandbox.fault({ path: '/api/v2/auction/payMargin', lost: true })
  // The two payments above are in the log too, so only the difference counts.
  const before = (await sandbox.requests('payMargin')).length
  await tap('支付保证金')
  await page.getByRole('button', { name: '竞价', exact: true }).waitFor()
  // The app has to find out that the payment succeeded without paying a second time.
  expect(await sandbox.requests('payMargin')).toHaveLength(before + 1)
})

walk('the deposit can no longer be paid when the auction has ended', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // The deposit page has to be open before these five seconds are over.
  await sandbox.act(seller, 'end', { auctionItemId: 500042, seconds: 5 })
  await page.evaluate(() => void openPage('/pages/auction/index', { auctionItemId: 500042 }))
  await page.getByRole('button', { name: '交保证金' }).tap()
  await page.getByRole('button', { name: '支付保证金' }).waitFor()
  await top(page).getByRole('button', { name: '竞价已结束', disabled: true }).waitFor()
  // `count` doesn't wait, so it may only run once the ended state is visible. Neither the demand
  // for a deposit nor a countdown stuck at zero may remain.
  expect(
    await top(page)
      .getByText(/需要支付|00s/)
      .count(),
  ).toBe(0)
})

walk('paying by bank card opens the web page of the bank, which returns to the result', async ({ page }) => {
  await signIn(page, collector)
  // Browsers keep at most 50 history entries, so the length of the history no longer grows.
  await page.goto('/static/pay-result.html')
  // Fills the history up to the limit, so the app can't tell from its length how far to go back.
  await page.evaluate(() => Array.from({ length: 50 }, () => history.pushState(null, '')))
  await page.goto('/#/pages/auction/marginRecharge/index?isAuctionMargin=1')
  await page.getByRole('button', { name: '充值100元' }).tap()
  await page.getByText('银行卡').tap()
  await page.getByRole('button', { name: '立即充值' }).tap()
  await page.getByRole('button', { name: '确认付款' }).tap()
  await page.getByText('支付成功').waitFor()
  await page.getByRole('button', { name: '完成' }).tap()
  await page.waitForURL(/pages\/appHome\/index/)
})

walk('listing cards for offers requires a deposit, which can be withdrawn', async ({ page, sandbox }) => {
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).tap()
  await signIn(page, broker)
  await page.goto('/#/pages/appHome/quote/index')
  await tap('上架卡片')
  await page.getByRole('menuitem', { name: '手动录入上架' }).tap()
  await page.getByRole('button', { name: '同意并缴纳' }).tap()
  // The amount for listing cards is already chosen, so the walk doesn't pick one.
  await top(page).getByRole('button', { name: '充值500元', pressed: true }).waitFor()
  await tap('立即充值')
  await page.getByRole('button', { name: '支付', exact: true }).tap()
  await page.getByRole('button', { name: '完成' }).tap()
  await top(page).getByRole('button', { name: '上架卡片' }).waitFor()
  // The amount is sent in hundredths of a yuan: 500 × 100 = 50,000.
  expect((await sandbox.requests('rechargeSubmit')).map(({ body }) => body)).toMatchObject([{ amount: 50_000, isAuctionMargin: 2 }])

  await page.goto('/#/pages/my/margin/marginQuote/index')
  await top(page).getByText('500.00').waitFor()
  await tap('前往提现')
  await page.getByRole('button', { name: '提现到支付宝' }).tap()
  // The first attempt only leads to binding an account. The withdrawal starts again after that.
  await page.getByText('提现需绑定支付宝').waitFor()
  await page.getByRole('button', { name: '确定' }).tap()
  await top(page).getByPlaceholder('输入支付宝实名认证姓名').fill('周经纪')
  await top(page)
    .getByPlaceholder(/输入支付宝账号/)
    .fill('zhou@example.com')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await top(page).getByRole('checkbox').tap()
  await tap('提交')
  await page.getByText('您已成功绑定支付宝账号').waitFor()
  await page.goBack()
  await tap('前往提现')
  await page.getByRole('button', { name: '提现到支付宝' }).tap()
  await tap('全部提现')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await sandbox.fault({ path: '/api/v2/order/withdrawOfferMargin', lost: true })
  await tap('申请提现')
  await top(page).getByText('-500.00').waitFor()
  // The withdrawal shows up although its reply was lost, and it was requested only once.
  expect(await sandbox.requests('withdrawOfferMargin')).toHaveLength(1)
})

walk('the tab "我的" shows the deposit as soon as it can be loaded', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await sandbox.fault({ path: '/api/v2/auction/marginBalance', status: 502 })
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '我的' }).tap()
  const deposit = top(page).getByRole('button', { name: /^保证金/ })
  await deposit.filter({ hasText: '--' }).waitFor()
  // Nothing is tapped or reloaded in between, so the tab has to ask for the balance again by
  // itself.
  await deposit.filter({ hasText: '￥' }).waitFor()
})
