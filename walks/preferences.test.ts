/*
 * Checks the page of preferences and saved searches, and the form for a new group, which offers
 * the same kinds of choices. The walks open one page over the other with `openPage`, because both
 * use one store and a choice made in one could leak into the other. What is saved is checked
 * through the recorded request, and the state of saved searches through the totals on the screen.
 */
import { collector, newcomer, seller } from '../sandbox/accounts'
import { userApi } from '../src/serve/user'
import { expect, signIn, top, walk } from './support'

walk('the saved preferences match the screen', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // Fails only the first load. The retry must then bring back the stored choices, of which the
  // rookie button is the visible sign.
  await sandbox.fault({ path: userApi.getUserLabel.path, status: 500, times: 1 })
  await page.evaluate(() => openPage('/pages/my/myPreference/index', {}))
  await top(page).getByRole('button', { name: '重试' }).tap()
  await top(page).getByRole('button', { name: '新秀 仅新秀' }).waitFor()

  await top(page).getByRole('button', { name: '签字' }).tap()
  await top(page).getByRole('radio', { name: '签字', exact: true }).tap()
  // A second page uses the same store, and must not change the choices here.
  await page.evaluate(() => openPage('/pages/cardFriends/group-create/index', {}))
  // Makes sure that the second page has been shown, and has had its chance to change the store,
  // before the walk goes back.
  await top(page).getByRole('button', { name: '创建' }).waitFor()
  await page.goBack()
  await top(page).getByPlaceholder('请输入内容').fill('也收签字')
  await top(page).getByRole('button', { name: '保存' }).tap()
  await page.getByText('保存成功').waitFor()
  const [saved] = (await sandbox.requests(userApi.userLabel.path)).filter(({ method }) => method === 'POST')
  // `toEqual` compares the whole body, so the choices that this walk never touched must be sent
  // along with the changed one and the comment.
  expect(saved?.body).toEqual({
    sportLabels: ['1'],
    playerLabels: ['1001', '1003'],
    rookie: 10001,
    auto: 20001,
    garded: 30003,
    memorabilia: 50003,
    comment: '也收签字',
  })
})

walk('a saved search can notify the user at a chosen time, and can be deleted', async ({ page, sandbox }) => {
  // This request fails for users who aren't signed in.
  sandbox.expectedErrors.push(userApi.getUserSubSearchTag.path)
  await page.goto('/#/pages/my/myPreference/index?tabIndex=1')
  await top(page).getByRole('button', { name: '微信登录' }).waitFor()
  await signIn(page, seller)
  // The page is opened again after the sign-in, this time with the tab as a number instead of text
  // from the address.
  await page.evaluate(() => openPage('/pages/my/myPreference/index', { tabIndex: 1 }))
  await top(page).getByText('共3条/已订阅2条').waitFor()
  await top(page).getByRole('button', { name: 'Lumora Prime' }).tap()
  await top(page).getByRole('switch', { name: '订阅通知' }).tap()
  // Confirming without a time must be refused, so the totals can't change yet.
  await top(page).getByRole('button', { name: '确定' }).tap()
  await page.getByText('请先选择推送时间').waitFor()
  await top(page).getByRole('button', { name: '次日推送时间' }).tap()
  // The time picker lies over the dialog of the search and both have a confirm button, so each is
  // found through the name of its dialog.
  await page.getByRole('dialog', { name: '次日推送时间' }).getByRole('button', { name: '确定' }).tap()
  await page.getByRole('dialog', { name: 'Lumora Prime' }).getByRole('button', { name: '确定' }).tap()
  await top(page).getByText('共3条/已订阅3条').waitFor()

  await top(page).getByRole('button', { name: 'Lumora Prime' }).tap()
  await top(page).getByRole('button', { name: '删除' }).tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  // The deleted search was subscribed by now, so both totals drop: from 3 and 3 to 2 and 2.
  await top(page).getByText('共2条/已订阅2条').waitFor()
})

walk('the preferences of a new group and of its owner are independent', async ({ page }) => {
  await signIn(page, newcomer)
  // Works only while `kind` is still at its default, as the button is found by that label. The
  // last wait confirms that the choice has reached the button.
  const choose = async (kind: string, choice: string) => {
    await top(page)
      .getByRole('button', { name: `${kind} 全部` })
      .tap()
    // Without `exact`, a name also matches as part of a longer one, and several radios could fit.
    await top(page).getByRole('radio', { name: choice, exact: true }).tap()
    await top(page)
      .getByRole('button', { name: `${kind} ${choice}` })
      .waitFor()
  }
  await page.evaluate(() => openPage('/pages/cardFriends/group-create/index', {}))
  await choose('签字', '签字')
  // Nothing is saved in this walk, so a choice that turns up on the other page can only have come
  // through shared state.
  await page.evaluate(() => openPage('/pages/my/myPreference/index', {}))
  await choose('评级', '评级卡')
  await top(page).getByRole('button', { name: '签字 全部' }).waitFor()
  await page.evaluate(() => openPage('/pages/cardFriends/group-create/index', {}))
  // The form is opened anew after the grade was chosen in the preferences, and must still start
  // from its own default.
  await top(page).getByRole('button', { name: '评级 全部' }).waitFor()
})
