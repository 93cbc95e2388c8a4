/*
 * Walks a seller from a rejected shop application to a new submission: an empty company name is
 * refused first, then the corrected form goes out and its request body is checked.
 */
import { seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a rejected shop can correct its application and submit it again', async ({ page, sandbox }) => {
  await sandbox.act(seller, 'review shop', { status: 2 })
  await signIn(page, seller)
  await page.goto('/#/pages/cardShop/applyShop/index')
  const form = top(page)
  await form.getByText('审核未通过').waitFor()
  await form.getByRole('checkbox', { name: '宝可梦' }).tap()
  await form.getByRole('textbox', { name: '所属公司' }).fill('')
  const send = form.getByRole('button', { name: '提交审核' })
  await send.tap()
  await form.getByText('所属公司不能为空').waitFor()
  // The trailing space must be trimmed, since `companyName` is expected without it.
  await form.getByRole('textbox', { name: '所属公司' }).fill('晨光卡牌有限公司 ')
  await send.tap()
  await form.getByRole('button', { name: '审核中' }).waitFor()
  expect(await form.getByRole('textbox').count()).toBe(0)
  const sent = await sandbox.requests('addShop')
  // Matching an array also compares its length, so the refused tap must not have sent anything.
  expect(sent.map(({ body }) => body)).toMatchObject([
    {
      companyName: '晨光卡牌有限公司',
      shopProject: '篮球,足球',
      shopService: 'PSA评级,卡片修复',
      shopLicenceOss: expect.stringMatching(/^http.*cards\/1\.jpg$/),
    },
  ])
})
