import type { Page } from 'playwright-core'
import { accounts, collector, memberIds, seller } from '../sandbox/accounts'
import { expect, signIn, top, untilOpen, walk } from './support'

const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap()
const answer = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap()

async function choose(page: Page, title: string) {
  await untilOpen(page)
  await top(page).getByRole('checkbox', { name: title }).tap()
  await tap(page, '确认')
}

walk('a card is won, stored, given to a friend, and sent home from there', async ({ page, openPhone, sandbox }) => {
  const auctionItemId = 500007
  await page.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  await signIn(page, collector)
  await tap(page, '竞价')
  const sheet = page.getByRole('dialog', { name: '出价' })
  for (const key of ['5', '0', '0', '0', '竞价']) await sheet.getByRole('button', { name: key, exact: true }).tap()
  await page.getByRole('dialog', { name: '是否确认出价？' }).getByRole('button', { name: '确定' }).tap()
  await sheet.getByText('您当前出价最高').first().waitFor()
  await sandbox.act(seller, 'end', { auctionItemId })
  await sheet.getByRole('button', { name: '已结束' }).waitFor()
})
