/*
 * Follows money through the wallet: withdrawals to a bank card and to Alipay, a new bank card with
 * a top-up, and the commission of a broker. Amounts are typed in yuan but sent in hundredths, so
 * 19.99 becomes 1999. Each walk compares the text shown with a balance or with the recorded
 * requests, and `sandbox.act` plays the part of the staff who decide on a withdrawal or an
 * invoice. The expected sums rely on the starting balances of the accounts, such as 1,286.50 for
 * the collector.
 */
import { broker, collector, smsCode } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a withdrawal is sent once although the reply is lost, and its failure is shown', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/wallet/index')
  await page.getByRole('button', { name: '前往提现' }).tap()
  await page.getByRole('button', { name: '提现到银行卡' }).tap()
  const amount = top(page).getByLabel('提现金额')
  const send = page.getByRole('button', { name: '申请提现' })
  // Three decimals go below the smallest unit, so this amount has to be refused. The code typed
  // below stays in place for the second attempt.
  await amount.fill('1.234')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await send.tap()
  await page.getByText('仅支持分以上单位的提现').waitFor()

  await sandbox.fault({ path: '/api/v2/order/withdraw', silent: true })
  await amount.fill('19.99')
  // Two quick clicks and a missing reply are both reasons to send twice. The list of bodies below
  // allows just one request.
  await send.dblclick()
  const newest = top(page).getByRole('article').first()
  await newest.getByText('审核中,预计提现后24-48小时内到账').waitFor()
  expect(await newest.innerText()).toContain('-19.99')
  // The search takes part of a path and can match longer ones, so only paths that end in
  // `/withdraw` are kept.
  const sent = (await sandbox.requests('order/withdraw')).filter(({ path }) => path.endsWith('/withdraw'))
  expect(sent.map(({ body }) => body)).toEqual([{ amount: 1999, smsCode }])

  await sandbox.act(collector, 'review withdrawal', { reason: '户名不符' })
  await page.reload()
  await newest.getByText('提现失败！户名不符').waitFor()
})

walk('money can be withdrawn to Alipay, except the last 1.00', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/wallet/index')
  const wallet = top(page)
  const takeOut = async (way: string) => {
    await wallet.getByRole('button', { name: '前往提现' }).tap()
    await page.getByRole('button', { name: way }).tap()
  }
  await wallet.getByText('1,286.50').waitFor()
  await takeOut('提现到支付宝')
  // Leaves exactly 1.00 of the 1,286.50, which the end of the walk needs.
  await top(page).getByLabel('提现金额').fill('1285.5')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await page.getByRole('button', { name: '申请提现' }).tap()
  await top(page).getByText('-1,285.50').waitFor()
  const sent = (await sandbox.requests('order/withdraw')).filter(({ path }) => path.endsWith('/withdraw'))
  expect(sent.map(({ body }) => body)).toEqual([{ amount: 128_550, smsCode, isAliPay: true }])

  // Each heading is awaited before the next step back, so that the two steps don't run into each
  // other.
  for (const title of ['提现', '我的钱包']) {
    await page.goBack()
    await top(page).getByRole('heading', { name: title, exact: true }).waitFor()
  }
  await wallet.getByText('1.00').waitFor()
  // The remaining 1.00 isn't above the minimum, so the withdrawal is refused.
  await takeOut('提现到银行卡')
  await page.getByText('最低提现金额需1.00元以上').waitFor()
})

walk('a new bank card is saved with the right bank, and the wallet shows it and a top-up', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/wallet/index')
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).tap()
  await top(page).getByText('中国农业银行').waitFor()
  await tap('更换银行卡')
  // The reply for the first number arrives after that for the second.
  await sandbox.fault({ path: '/api/v2/getcardbin', delay: 1500 })
  const looked = page.waitForRequest(/getcardbin/)
  await top(page).getByLabel('新银行卡号').fill('6222020200012345678')
  await top(page).getByLabel('户名').fill('林远')
  // The lookup for the first number must be under way before the second is typed, or no late reply
  // would arrive.
  await looked
  await top(page).getByLabel('新银行卡号').fill('6217 0000 1000 1234 567')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await tap('提交')
  await top(page).getByText('中国建设银行').waitFor()
  // The code has to belong to the second number, and the form must be saved once. A late reply
  // that replaced the bank would show up here.
  expect((await sandbox.requests('setAccountBankInfo')).map(({ body }) => (body as { receiverBankCode: string }).receiverBankCode)).toEqual(
    ['01050000'],
  )

  await tap('余额充值')
  await tap('充值100元')
  await tap('立即充值')
  await page.getByRole('button', { name: '支付', exact: true }).tap()
  await page.getByRole('button', { name: '完成' }).tap()
  // 1,286.50 plus the 100 yuan.
  await top(page).getByText('1,386.50').waitFor()
})

walk('the commission of a broker becomes available once its invoice is approved', async ({ page, sandbox }) => {
  await signIn(page, broker)
  await page.goto('/#/pages/my/wallet/index')
  const wallet = top(page)
  await wallet.getByText('2,000.00').waitFor()
  await wallet.getByRole('button', { name: /冻结佣金/ }).tap()
  await top(page).getByRole('button', { name: '上传发票' }).tap()
  await page.getByLabel('发票金额').fill('120.5')
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /点击上传发票PDF/ }).tap()
  // Just the header and the end marker of a PDF, without any pages.
  await (await chooser).setFiles({ name: '发票.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4\n%%EOF') })
  await page.getByRole('button', { name: '提交审核' }).tap()
  await top(page).getByRole('article').first().getByText('审核中').waitFor()

  await sandbox.act(broker, 'review invoice')
  await page.getByRole('button', { name: '返回' }).last().tap()
  // The wallet isn't reloaded, so it has to refresh when the user returns: 2,000.00 plus 120.50.
  await wallet.getByText('2,120.50').waitFor()
})
