import { collector, smsCode } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('money is taken out once, although the answer got lost, and comes back when the bank refuses it', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/wallet/index')
  await page.getByRole('button', { name: '前往提现' }).tap()
  await page.getByRole('button', { name: '提现到银行卡' }).tap()
  const amount = top(page).getByLabel('提现金额')
  const send = page.getByRole('button', { name: '申请提现' })
  await amount.fill('1.234')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await send.tap()
  await page.getByText('仅支持分以上单位的提现').waitFor()

  await sandbox.fault({ path: '/api/v2/order/withdraw', silent: true })
  await amount.fill('19.99')
  await send.dblclick()
  const newest = top(page).getByRole('article').first()
  await newest.getByText('审核中,预计提现后24-48小时内到账').waitFor()
  expect(await newest.innerText()).toContain('-19.99')
  const sent = (await sandbox.requests('order/withdraw')).filter(({ path }) => path.endsWith('/withdraw'))
  expect(sent.map(({ body }) => body)).toEqual([{ amount: 1999, smsCode }])

  await sandbox.act(collector, 'review withdrawal', { reason: '户名不符' })
  await page.reload()
  await newest.getByText('提现失败！户名不符').waitFor()
})

walk('another card is bound with its own bank, and the wallet shows it, and what was topped up', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/wallet/index')
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).tap()
  await top(page).getByText('中国农业银行').waitFor()
  await tap('更换银行卡')
  await top(page).getByLabel('新银行卡号').fill('6217000010001234567')
  await top(page).getByLabel('户名').fill('林远')
  await top(page).getByPlaceholder('请输入验证码').fill(smsCode)
  await tap('提交')
  await top(page).getByText('中国建设银行').waitFor()
  expect((await sandbox.requests('setAccountBankInfo')).map(({ body }) => (body as { receiverBankCode: string }).receiverBankCode)).toEqual(['01050000'])

  await tap('余额充值')
  await tap('充值100元')
  await tap('立即充值')
  await page.getByRole('button', { name: '支付', exact: true }).tap()
  await page.getByRole('button', { name: '完成' }).tap()
  await top(page).getByText('1,386.50').waitFor()
})
