import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap()

walk('a card is taken out of the warehouse by air: ordered once though the reply got lost and the app started anew, then paid, and on its way', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
  await top(page).getByRole('button', { name: '取卡', exact: true }).waitFor()
  await tap(page, '取卡')
  // The cheapest: its parcel is not free.
  await top(page).getByRole('checkbox', { name: /\w/ }).last().tap()
  await tap(page, '确认')
  await top(page).getByRole('radio', { name: '空运' }).tap()
  await top(page).getByText('￥23.00', { exact: true }).waitFor()
  await sandbox.fault({ path: '/api/v2/userWare/withDrawOutMyWareCard', lost: true, times: 1 })
  await sandbox.fault({ path: '/api/v2/order/pay', resultCode: 500, message: '系统繁忙', times: 1 })
  await tap(page, '确认订单')
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await page.getByText('系统繁忙').waitFor()
  await page.reload()
  await top(page).getByText('￥23.00', { exact: true }).waitFor()
  await tap(page, '确认订单')
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await page.getByText('请求成功，等待中转仓发货').waitFor()
  await top(page).getByRole('button', { name: '取卡', exact: true }).waitFor()

  const bodies = (await sandbox.requests('withDrawOutMyWareCard')).map(({ body }) => body as { transSportType: number })
  expect(bodies.map(({ transSportType }) => transSportType)).toEqual([3])
  expect(await sandbox.requests('order/pay')).toHaveLength(2)
})
