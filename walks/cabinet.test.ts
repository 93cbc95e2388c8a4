/*
 * Browser walks through a collector's card cabinet and the screens around it: preferences, groups,
 * sending to a chat and batch editing. Each one signs in, opens a screen by its hash address or by
 * calling openPage inside the browser, and acts through roles and visible Chinese text. The result
 * is then checked on the screen, in the request bodies that the sandbox recorded, or in both.
 * Faults are registered with the sandbox just before the action they should hit. Locators are
 * evaluated anew at each use, so one constant can follow a row through several screens.
 */
import { collector, seller } from '../sandbox/accounts'
import { cabinetApi } from '../src/serve/cabinet'
import { expect, signIn, top, walk } from './support'

walk('the list of exchangeable cards shows their current state and saves only the changed ones', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/publishGoods/index')
  await page.getByRole('button', { name: '修改交易卡片' }).tap()
  const cards = top(page).getByRole('article')
  // evaluateAll does not wait for rows. Without this line it could return an empty list, and the
  // loop below would check nothing.
  await cards.first().waitFor()
  // Each row becomes a pair: whether its text contains 交换, and whether its checkbox is ticked. The
  // two must agree.
  const before = await cards.evaluateAll((rows) =>
    rows.map((row) => [row.textContent?.includes('交换'), row.querySelector('[role=checkbox]')?.ariaChecked === 'true']),
  )
  for (const [isExchangeable, isTicked] of before) expect(isTicked).toBe(isExchangeable)

  // A row with 仅展示 starts unticked, so this tap makes exactly one change.
  await cards.filter({ hasText: '仅展示' }).first().getByRole('checkbox').tap()
  await top(page).getByRole('button', { name: '确认' }).tap()
  // The return of this button shows that saving is over, so the request is recorded before it is
  // read.
  await top(page).getByRole('button', { name: '修改偏好' }).waitFor()
  const sent = (await sandbox.requests('/v2/cabinet/card')).at(-1)
  // toEqual demands an array with this single entry. Sending the untouched cards along would fail
  // here.
  expect(sent?.body).toEqual({ cardsUpdateDetail: [{ cabinetId: expect.any(Number), switchSt: 6, status: 1 }] })
})

walk('the user replaces a card in a group and moves the group', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/groupManagement/index')
  const group = top(page).locator('section').filter({ hasText: 'A&B 50%' })
  // One card is removed and one is added, so the same text, such as 共3个宝贝, must appear again after
  // saving.
  const count = await group.getByText(/共\d+个宝贝/).innerText()
  await group.getByRole('button', { name: '编辑' }).tap()
  const name = top(page).getByPlaceholder('请输入分组名称')
  expect(await name.inputValue()).toBe('A&B 50%')
  await top(page).getByRole('button', { name: /^移除/ }).first().tap()
  await top(page).getByRole('button', { name: '添加卡片' }).tap()
  await top(page).getByRole('checkbox', { checked: false }).first().tap()
  await top(page).getByRole('button', { name: '确定' }).tap()
  // The card picker and the group editor both have a 确定 button. Waiting for the name field shows
  // that the editor is back, so the next tap saves the group and does not hit the picker.
  await name.waitFor()
  await top(page).getByRole('button', { name: '确定' }).tap()
  await group.getByText(count).waitFor()

  // One press moves the group down one place, here from first to second.
  await group.getByRole('button', { name: '移动A&B 50%' }).press('ArrowDown')
  await expect.poll(() => top(page).getByRole('heading', { level: 2 }).allInnerTexts()).toEqual(['篮球签字', 'A&B 50%', '送朋友'])
  // The three groups get the ranks 2, 1 and 0. The order of the keys does not matter to toEqual,
  // only the rank of each key.
  await expect.poll(async () => (await sandbox.requests('rankTags')).at(-1)?.body).toEqual({ groupInfo: { 2: 2, 1: 1, 3: 0 } })
})

walk('a card is sent from the cabinet to the chat once, despite a double tap and a lost reply', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // The callback runs in the browser and cannot see constants of the test, so the id is passed as
  // an argument. The void keeps evaluate from waiting for the result of openPage.
  await page.evaluate((showOtherId) => void openPage('/pages/my/myCardCabinet/index', { showOtherId, scene: 'p2p' }), seller)
  const send = top(page).getByRole('button', { name: '发送' }).first()
  await send.waitFor()
  await sandbox.fault({ path: '/api/v2/user/showCabientToUser', lost: true })
  // Both clicks happen in one synchronous script, before a reply can arrive. Two separate taps
  // would give the page time to disable or remove the button.
  await send.evaluate((button: HTMLElement) => [button.click(), button.click()])
  // The message in the chat shows that the request succeeded.
  await top(page).getByRole('log').waitFor()
  const sent = await sandbox.requests('showCabientToUser')
  // The array has one element, so a second click or a retry that sent the message again would
  // fail. The receiver's id is sent as a string.
  expect(sent.map(({ body }) => body)).toEqual([expect.objectContaining({ content: '发送了一张卡片', targetUserIDS: [String(seller)] })])
})

walk('the user creates an exchangeable card from a picture in a chat', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // With "as const" the argument stays a tuple, so url is typed as a string and userId as a
  // number.
  await page.evaluate(([url, userId]) => void openPage('/pages/cardCabinet/imgCardCabinet/index', { url, userId }), [
    `${sandbox.url}/oss/userUpImage/cards/125.jpg`,
    seller,
  ] as const)
  await top(page).getByPlaceholder('请填写价格').fill('12.5')
  await top(page)
    .getByRole('button', { name: /卡片类型/ })
    .tap()
  await top(page).getByText('足球').first().tap()
  await sandbox.fault({ path: '/api/v2/cabinet/card', lost: true })
  await top(page).getByRole('button', { name: '创建' }).tap()
  await page.getByText('上架成功').waitFor()
  const [sent, again] = await sandbox.requests('/v2/cabinet/card')
  // The second element is undefined only if a single request was sent, although its reply was
  // lost.
  expect(again).toBeUndefined()
  // The price is sent as the number 12.5, and 足球 becomes sportId 2. The picture must be a key that
  // starts with userUpImage/, not the full address that was passed in.
  const card = { rmbPrice: 12.5, sportId: 2, switchSt: 6, quality: 1, imgs: expect.stringMatching(/^userUpImage\/.+/) }
  expect(sent?.body).toEqual({ cards: [card], notifyToUser: seller })
})

walk('the cabinet includes cards listed for offers, and a truncated title can be expanded', async ({ page }) => {
  await signIn(page, collector)
  await page.setViewportSize({ width: 390, height: 2000 })
  await page.goto('/#/pages/my/myCardCabinet/index')
  await top(page).getByText('上架中').first().waitFor()
  // The row is found by its 完整标题 button. The button keeps that name when expanded, so the locator
  // still finds the row afterwards.
  const row = top(page)
    .getByRole('article')
    .filter({ has: page.getByRole('button', { name: '完整标题' }) })
    .first()
  // boundingBox returns null for an element that is not visible, hence the fallback.
  const before = (await row.boundingBox())?.height ?? 0
  await row.getByRole('button', { name: '完整标题' }).tap()
  await expect.poll(async () => (await row.boundingBox())?.height).toBeGreaterThan(before)
  await row.getByRole('button', { name: '完整标题', expanded: true }).waitFor()
})

walk('a card removed from a group can be added again before saving', async ({ page }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/my/groupManagement/index')
  const group = top(page).locator('section').filter({ hasText: 'A&B 50%' })
  const count = await group.getByText(/共\d+个宝贝/).innerText()
  await group.getByRole('button', { name: '编辑' }).tap()
  const cards = top(page).getByRole('button', { name: /^移除/ })
  // The labels are sorted because a card that is added again may take another place in the group.
  const names = () => cards.evaluateAll((buttons) => buttons.map((button) => button.ariaLabel).sort())
  await cards.first().waitFor()
  const before = await names()
  // The label is 移除 followed by the card's name, so cutting two characters leaves the name. It
  // must be read before the tap, since first() means another card once this one is gone.
  const taken = (await cards.first().getAttribute('aria-label'))?.slice(2) ?? ''
  await cards.first().tap()
  await top(page).getByRole('button', { name: '添加卡片' }).tap()
  const card = top(page).getByRole('checkbox', { name: taken })
  await card.tap()
  expect(await card.getAttribute('aria-checked')).toBe('true')
  await top(page).getByRole('button', { name: '确定' }).tap()
  // The whole set of labels must be as before, which also rules out a duplicate of the card.
  await expect.poll(names).toEqual(before)
  await top(page).getByRole('button', { name: '确定' }).tap()
  await group.getByText(count).waitFor()
})

walk('"全部卡片" includes cards listed for offers, also after switching tabs and in a search', async ({ page }) => {
  await signIn(page, collector)
  await page.setViewportSize({ width: 390, height: 2000 })
  await page.goto('/#/pages/my/myCardCabinet/index')
  const listed = top(page).getByRole('article').filter({ hasText: '上架中' }).first()
  await listed.waitFor()
  await top(page).getByRole('tab', { name: '可交换' }).tap()
  // The hidden state is also reached when no row matches any more, as on a tab without listed
  // cards.
  await listed.waitFor({ state: 'hidden' })
  await top(page).getByRole('tab', { name: '全部卡片' }).tap()
  await listed.waitFor()
  await top(page).getByRole('searchbox').fill('20')
  await page.keyboard.press('Enter')
  // The listed card was visible before the search too. Waiting for this radio button first keeps
  // the last check from passing on the old list.
  await top(page).getByRole('radio', { name: '全部', checked: false }).waitFor()
  await listed.waitFor()
})

walk('exchangeable cards are saved all or none, and a card that was changed elsewhere is named', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  for (const phone of [page, other]) await signIn(phone, collector)
  await page.evaluate(() => openPage('/pages/publishGoods/selectGoods/index', { tabActiveIndex: 0 }))
  const boxes = top(page).getByRole('article').getByRole('checkbox', { checked: false })
  // The locator matches unticked boxes only. A ticked box drops out, so first() is a different
  // card in the second round.
  for (let i = 0; i < 2; i++) await boxes.first().tap()
  const save = top(page).getByRole('button', { name: '确认' })
  // The request for the group's details fails once for this user, so the first attempt to save
  // stops before anything is written.
  await sandbox.fault({ path: cabinetApi.getGroupDetail.path, userId: collector, status: 502, times: 1 })
  await save.tap()
  await page.getByText('网络异常，请重试').waitFor()
  const saved = async () => (await sandbox.requests(cabinetApi.updateCardLibrary.path)).map(({ body }) => body)
  expect(await saved()).toEqual([])

  // The second phone lists one of the two ticked cards for offers while the first phone still
  // shows it as it was.
  await other.evaluate(() => openPage('/pages/cardCabinet/toQuoteCard', { cabinetId: 600_022, isQuote: 'true' }))
  await top(other).getByRole('button', { name: '发布上架' }).tap()
  await other.getByText('上架成功').waitFor()
  await save.tap()
  const told = page.getByRole('alertdialog', { name: '以下卡片未修改' })
  await told.getByRole('button', { name: '知道了' }).tap()
  await save.waitFor({ state: 'detached' })
  // Over both attempts there is one request, and it holds only the card that nobody else changed.
  expect(await saved()).toEqual([{ cardsUpdateDetail: [{ cabinetId: 600_012, switchSt: 6, status: 1 }] }])
})
