import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, walk } from './support'

walk('a new nickname is asked for, saved once, and seen by others', async ({ page, sandbox, openPhone }) => {
  await signIn(page, seller)
  await page.goto('/#/pages/my/editMyProfile/editNickName/index')
  const field = page.getByPlaceholder('输入您的昵称')
  const save = page.getByRole('button', { name: '保存' })
  expect(await field.inputValue()).toBe('晨光卡社')
  await field.fill('  ')
  await save.tap()
  await page.getByRole('alert').getByText('请填写您的昵称').waitFor()

  await field.fill('林远')
  await save.tap()
  await page.getByText('该昵称已被使用').waitFor()
  await field.fill('晨光卡社二店')
  await save.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await page.getByText('修改成功').waitFor()
  await page.waitForURL(/pages\/appHome\/index/)
  const saved = await sandbox.requests('userInfoUpdateProfile')
  expect(saved.map(({ body }) => body)).toEqual(['林远', '晨光卡社二店'].map((nick_name) => ({ userParam: { nick_name } })))

  const auctionItemId = 500015
  await sandbox.act(seller, 'bid', { auctionItemId, price: 20 })
  const other = await openPhone()
  await other.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  await signIn(other, collector)
  await other.getByRole('button', { name: '1次竞价', exact: true }).tap()
  await other.getByRole('dialog', { name: '竞价记录' }).getByText('晨光卡社二店').waitFor()
})
