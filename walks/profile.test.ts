/*
 * Checks how a seller edits a nickname, a profile picture and a greeting, including what happens
 * when a load, an upload or a reply fails. Each walk compares the screen with the recorded
 * requests, to show that a rejected or unchanged value isn't sent and an accepted one isn't lost.
 * The nickname walk also uses a second phone, where another user must see the change.
 */
import { collector, seller } from '../sandbox/accounts'
import { userApi } from '../src/serve/user'
import { expect, signIn, top, walk } from './support'

walk('a new nickname is validated, saved once and shown to others', async ({ page, sandbox, openPhone }) => {
  const other = await openPhone()
  await signIn(other, collector)
  // Looks into the chat store of the second phone. The name is passed as an argument because the
  // function runs in the browser and can't see variables of the test.
  const isCalled = (name: string) =>
    other.waitForFunction((nick) => globalThis.kits?.$UIKitStore?.userStore.users.get('10002')?.nick === nick, name)
  // The old name must be in the store first, so that the later wait proves an update and not a
  // first load.
  await isCalled('晨光卡社')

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
  // Both clicks happen in one go inside the browser, before any reply can arrive. Two taps from
  // the test would leave the page time to react in between.
  await save.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await page.getByText('修改成功').waitFor()
  await page.waitForURL(/pages\/appHome\/index/)
  const saved = await sandbox.requests('userInfoUpdateProfile')
  // Two requests in all: the taken name and the accepted one. The blank name was stopped before
  // sending, and the double click counted once.
  expect(saved.map(({ body }) => body)).toEqual(['林远', '晨光卡社二店'].map((nick_name) => ({ userParam: { nick_name } })))

  await isCalled('晨光卡社二店')
  await page.getByRole('navigation', { name: '主导航' }).getByText('我的').tap()
  await top(page).getByRole('heading', { name: '晨光卡社二店' }).waitFor()

  const auctionItemId = 500015
  // The bid is placed after the change, so the list of bids must show the new name.
  await sandbox.act(seller, 'bid', { auctionItemId, price: 20 })
  await other.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  // Without `exact`, a count such as 11 would match as well.
  await other.getByRole('button', { name: '1次竞价', exact: true }).tap()
  await other.getByRole('dialog', { name: '竞价记录' }).getByText('晨光卡社二店').waitFor()
})

walk('a new profile picture is cropped, uploaded and shown, and a failed upload keeps the old one', async ({ page, sandbox }) => {
  await signIn(page, seller)
  await page.getByRole('navigation', { name: '主导航' }).getByText('我的').tap()
  await page.getByRole('button', { name: '编辑资料' }).tap()
  const row = top(page).getByRole('button', { name: '头像' })
  const shown = () => row.getByRole('presentation').first().getAttribute('src')
  const before = await shown()
  const choose = async () => {
    const chooser = page.waitForEvent('filechooser')
    await row.tap()
    await (await chooser).setFiles('public/icon-512.png')
    await page.getByRole('dialog', { name: '裁剪头像' }).getByRole('button', { name: '完成' }).tap()
  }

  const upload = /oss\.com/
  sandbox.expectedErrors.push('oss.com')
  // Aborts only the PUT that carries the picture and lets other requests to the same host through.
  await page.route(upload, (route) => (route.request().method() === 'PUT' ? route.abort() : route.continue()))
  await choose()
  await page.getByText('头像上传失败，请重试').waitFor()
  // The profile may be updated only after the upload has succeeded, so no such request is expected
  // yet.
  expect([await shown(), await sandbox.requests('userInfoUpdateProfile')]).toEqual([before, []])

  await page.unroute(upload)
  // The update arrives but its reply is lost, and the user must still be told that it succeeded.
  await sandbox.fault({ path: userApi.userInfoUpdateProfile.path, lost: true, times: 1 })
  await choose()
  await page.getByText('修改成功').waitFor()
  await expect.poll(shown).not.toBe(before)
})

walk('a greeting that loads late fills the empty form, and is not overwritten before it was loaded', async ({ page, sandbox }) => {
  await signIn(page, seller)
  const greeting = '你好，欢迎来到晨光卡社！'
  const field = top(page).getByPlaceholder('输入您的内容')
  const open = () => page.evaluate(() => openPage('/pages/my/editMyProfile/editImChatContent', { type: 0 }))
  const path = userApi.getWelcomeWord.path
  // With 700 ms of delay, the form is on the screen before its text, so the empty field can be
  // observed.
  await sandbox.fault({ path, delay: 700, times: 1 })
  await open()
  expect(await field.inputValue()).toBe('')
  await expect.poll(() => field.inputValue()).toBe(greeting)
  await top(page).getByRole('button', { name: '保存' }).tap()
  // The next call of `open` shows the same field again, so the old one must be gone first.
  await field.waitFor({ state: 'detached' })

  await open()
  await sandbox.fault({ path, status: 502, times: 1 })
  await field.fill('今晚八点上新')
  await top(page).getByRole('button', { name: '保存' }).tap()
  await page.getByText('网络异常，请重试').waitFor()
  // No save was sent, so what failed was reading the greeting. This also covers the first visit,
  // where saving the unchanged text closed the page without a POST.
  expect((await sandbox.requests(path)).filter(({ method }) => method === 'POST')).toEqual([])
  await top(page).getByRole('button', { name: '保存' }).tap()
  await page.getByText('修改成功').waitFor()
  expect((await sandbox.requests(path)).at(-1)?.body).toEqual({ wordType: 0, wordContent: '今晚八点上新' })

  // The first text is saved although its reply is lost, then the user changes it back.
  await open()
  await sandbox.fault({ path, method: 'POST', lost: true })
  // The second text equals the one loaded at the start. Since unchanged text isn't sent, the form
  // must not take it for unchanged here: the server already holds the first text, and skipping the
  // request would leave it there.
  for (const text of ['今晚九点上新', '今晚八点上新']) {
    await field.fill(text)
    await top(page).getByRole('button', { name: '保存' }).tap()
    await expect.poll(async () => (await sandbox.requests(path)).at(-1)?.body).toEqual({ wordType: 0, wordContent: text })
  }
})
