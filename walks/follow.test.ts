/*
 * Follows and unfollows between two accounts and checks that lists and profile agree. The first
 * walk changes the state on one phone, answers on a second one, and finally changes it through the
 * sandbox. The second drops the reply to a request and counts what was sent.
 */
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('both phones show who follows whom', async ({ page, sandbox, openPhone }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/myHomePage/attention/index')
  const shop = page.getByRole('article').filter({ hasText: '晨光卡社' })
  await shop.getByText('晨光卡社').tap()
  await top(page).getByRole('button', { name: '已关注' }).tap()
  await top(page).getByRole('button', { name: '+关注' }).waitFor()
  await page.goBack()
  await shop.getByRole('button', { name: '+关注' }).tap()
  await shop.getByRole('button', { name: '互相关注' }).waitFor()

  const other = await openPhone()
  await signIn(other, seller)
  await other.goto('/#/pages/my/myHomePage/fans/index')
  const fan = other.getByRole('article').filter({ hasText: '林远' })
  await fan.getByRole('button', { name: '回关' }).tap()
  await fan.getByRole('button', { name: '互相关注' }).waitFor()

  // The collector follows the seller at this point, and the same act is expected to end that, so
  // the fan's row must disappear.
  await sandbox.act(collector, 'follow', { whom: seller })
  await other.reload()
  // A list that is still loading would also have no such row, so some other row has to appear
  // before the count.
  await other.getByRole('article').first().waitFor()
  expect(await fan.count()).toBe(0)
})

walk('after a lost reply, the follow state is loaded and the request is not sent again', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/myHomePage/attention/index')
  await sandbox.fault({ path: '/api/v2/user/follow', lost: true })
  const shop = page.getByRole('article').filter({ hasText: '晨光卡社' })
  await shop.getByRole('button', { name: '已关注' }).tap()
  await shop.getByRole('button', { name: '+关注' }).waitFor()
  const sent = await sandbox.requests('user/follow')
  expect(sent.filter(({ path }) => path.endsWith('/follow'))).toHaveLength(1)
})
