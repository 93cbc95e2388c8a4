/*
 * Publishes, edits and takes down card-for-card offers, and enters cards into the cabinet, always
 * as the same collector. The walks fill in the forms on the screen, then compare the requests in
 * the sandbox with what was entered, since a double tap or a lost reply would show there first.
 * Cards, offers and photos depend on each other across pages, so the walks often go back to a page
 * that was opened earlier and check that it shows the newer state.
 */
import { collector } from '../sandbox/accounts'
import { cardPicture } from '../sandbox/pictures'
import { expect, signIn, top, walk } from './support'

walk('a card-for-card offer is published once despite a lost reply, then changed and taken down', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pagesA/publishCard/index')
  // The locator is resolved at each use, so it serves for the cabinet here and for the search
  // results later.
  const add = top(page).getByRole('button', { name: '添加', exact: true }).first()
  await top(page).getByRole('button', { name: '添加拿去交换的卡片' }).tap()
  await add.waitFor()
  // Two clicks within one call leave the page no time to react in between, like a very quick
  // double tap. The card must still be added once.
  await add.evaluate((button: HTMLElement) => [button.click(), button.click()])
  await page.goBack()
  await top(page).getByRole('button', { name: '添加想要的卡片', exact: true }).last().tap()
  await top(page).getByRole('searchbox').fill('Kestrel')
  await top(page).getByRole('searchbox').press('Enter')
  await add.tap()
  await page.goBack()

  await top(page).getByPlaceholder('描述一下宝贝').fill('只换签字')
  await top(page).getByRole('radio', { name: '足球' }).tap()
  await top(page)
    .getByRole('button', { name: /^保证金/ })
    .tap()
  await top(page).getByPlaceholder('0.00').fill('0')
  await top(page).getByRole('button', { name: '确定' }).tap()
  // This attempt must stop at the missing delivery method. The single request expected below shows
  // that it sent nothing.
  await top(page).getByRole('button', { name: '立即发布' }).tap()
  await page.getByText('请选择物流方式').waitFor()
  await top(page)
    .getByRole('button', { name: /^发货方式/ })
    .tap()
  await top(page).getByRole('checkbox', { name: /自提/ }).tap()
  await top(page).getByRole('button', { name: '确定' }).tap()
  // Set only now, so that it hits the first attempt that can succeed.
  await sandbox.fault({ path: '/pay/v1/cardListing', lost: true, times: 1 })
  await top(page).getByRole('button', { name: '立即发布' }).tap()
  await top(page).getByText('对方想要的卡片').waitFor()
  // The search also finds other calls under this path, such as those that read an offer.
  const sent = (await sandbox.requests('/pay/v1/cardListing')).filter(
    ({ method, path }) => method === 'POST' && path.endsWith('cardListing'),
  )
  // One entry means that the offer wasn't published again after the lost reply. The pattern for
  // `sellCardIds` allows a single id, so the double click added only one card.
  expect(sent.map(({ body }) => body)).toEqual([
    expect.objectContaining({ sellCardIds: expect.stringMatching(/^\d+$/), margin: 0, diliveryType: 1, sportId: 2 }),
  ])

  // The steps open from the button "管理", so each of them needs the menu opened anew.
  const manage = async (step: string) => {
    await top(page).getByRole('button', { name: '管理' }).tap()
    await page.getByRole('button', { name: step, exact: true }).tap()
  }
  await manage('编辑')
  await top(page).getByPlaceholder('描述一下宝贝').fill('也换球衣卡')
  await top(page).getByRole('button', { name: '立即发布' }).tap()
  // Returns to the page from which the editor was opened, instead of opening a second one.
  await top(page).getByText('也换球衣卡').waitFor()
  await manage('下架')
  await page.getByRole('button', { name: '确定' }).tap()
  await top(page).getByRole('button', { name: '重新上架' }).first().waitFor()
  await top(page).getByText('也换球衣卡').waitFor()

  // The offer already has the submitted content, but it is still down, so publishing must not count as successful.
  await sandbox.fault({ path: '/pay/v1/cardListing', status: 502, times: 1 })
  await top(page).getByRole('button', { name: '重新上架' }).first().tap()
  await top(page).getByRole('button', { name: '立即发布' }).tap()
  await page.getByText('没有查到这次发布').waitFor()
})

walk('a card missing in the catalogue is entered manually and added to the cabinet after its review', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pagesA/addCard/index')
  const photo = await page.request.get(`/oss/${cardPicture(9)}`)
  const chooser = page.waitForEvent('filechooser')
  await top(page).getByRole('button', { name: '上传图片' }).tap()
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  // "%" and "&" have a meaning in addresses, so this title shows whether the text survives being
  // passed on.
  await top(page).getByPlaceholder('添加该藏卡的主标题').fill('球衣 100% & 签字')
  for (const [name, choice] of [
    ['体育类型', '足球'],
    ['年代', '2020'],
    ['厂商', 'Upper'],
  ] as const) {
    await top(page)
      .getByRole('button', { name: new RegExp(`^${name}`) })
      .tap()
    await page.getByRole('button', { name: choice, exact: true }).tap()
  }
  for (const [field, text] of [
    ['系列', 'Prime'],
    ['子系列', '银折'],
    ['球队', '引航员'],
    ['卡片编号', '7'],
    ['限编', '99'],
  ] as const) {
    await top(page).getByPlaceholder(`请输入${field}`, { exact: true }).fill(text)
  }
  await top(page).getByPlaceholder('请输入球员').fill('Okoye')
  // Choosing the suggestion replaces the typed "Okoye" with the full name and supplies the
  // player's id.
  await top(page).getByRole('list', { name: '球员建议' }).getByRole('button').first().tap()
  await top(page).getByRole('button', { name: '上架卡柜' }).tap()
  await top(page).getByRole('tab', { name: '所有' }).waitFor()
  const [sent] = await sandbox.requests('/v2/cabinet/audit')
  // The player comes from a suggestion and has an id. The team was only typed, so its id is 0.
  expect(sent?.body).toMatchObject({
    title: '球衣 100% & 签字',
    sportId: 2,
    year: 2020,
    brand: 'Upper',
    player: 'Amara Okoye',
    playerId: expect.any(Number),
    team: '引航员',
    teamId: 0,
  })

  // The card must pass its review before the cabinet can show it.
  await sandbox.act(collector, 'review card')
  await page.goto('/#/pagesA/myAudit/index')
  // Returning to the cabinet has to be enough to show the card, without a reload.
  await page.goBack()
  await top(page).getByText('球衣 100% & 签字').waitFor()
})

walk('a card-for-card offer shows the new photo of a card that was changed meanwhile', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => openPage('/pagesA/publishCard/index', {}))
  await top(page).getByRole('button', { name: '添加拿去交换的卡片' }).tap()
  const card = top(page).getByRole('article').first()
  // The card joins the offer before its photo changes, so the offer first knows the old photo.
  await card.getByRole('button', { name: '添加', exact: true }).tap()
  await card.getByRole('button').nth(1).tap()
  const photo = await page.request.get(`/oss/${cardPicture(9)}`)
  const chooser = page.waitForEvent('filechooser')
  await top(page).getByRole('button', { name: '上传图片' }).tap()
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  await top(page).getByRole('button', { name: '上架卡柜' }).tap()
  await page.getByText('保存成功').waitFor()
  // The last request is the one that saved the new photo. Its `img` identifies the picture to look
  // for.
  const saved = (await sandbox.requests('/v2/cabinet/card')).at(-1)?.body as { img: string } | undefined
  // The cabinet has to be back on the screen first, or `goBack` would leave the wrong page.
  await top(page).getByRole('tab', { name: '所有' }).waitFor()
  await page.goBack()
  // The large picture must come from the saved file. If no request had been found, this would
  // search for "undefined" and time out.
  await top(page).getByRole('button', { name: '查看大图' }).locator(`img[src*="${saved?.img}"]`).waitFor()
})
