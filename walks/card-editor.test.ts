/*
 * Walks through the card editor and the listing page: photos, recognition, saving, listing for
 * offers, and recovery from failures. enterEditor signs in and opens the editor, and editorOn
 * bundles the locators and helpers that both pages share. A typical walk uploads two photos, picks
 * a sport, fills in a price, makes a chosen request fail or lose its reply, and then counts what
 * was sent. Because toEqual and toMatchObject compare the length of arrays, these checks also
 * prove that nothing was sent twice.
 */
import type { Page } from 'playwright-core'
import { collector, newcomer } from '../sandbox/accounts'
import { cardOf } from '../sandbox/cards'
import { backPicture, cardPicture } from '../sandbox/pictures'
import { expect, signIn, top, walk } from './support'

/**
 * Delaying the reply to this request keeps an upload pending long enough to cancel it.
 */
const signUrl = '/api/v2/config/getSignUrl'

async function enterEditor(page: Page, userId: number) {
  await signIn(page, userId)
  // openPage becomes a global only once the app has started. Calling it earlier would throw a
  // ReferenceError.
  await page.waitForFunction(() => 'openPage' in globalThis)
  await page.evaluate(() => void openPage('/pages/cardCabinet/index'))
  return editorOn(page)
}

/**
 * Opens nothing: it only builds locators and helpers for the page on top. It therefore works for
 * the listing page and for a second phone too.
 */
function editorOn(page: Page) {
  const side = (name: string) => top(page).getByRole('button', { name: `上传卡片${name}` })
  // Fetches a picture from the sandbox's storage and hands its bytes to the file chooser as a
  // photo. It returns before the upload, because the app first asks about the card's edges.
  const takePicture = async (name: string, key: string) => {
    const photo = await page.request.get(`/oss/${key}`)
    // Waiting starts before the tap, otherwise the event could fire unnoticed. The promise is
    // awaited only after the tap that triggers it.
    const chooser = page.waitForEvent('filechooser')
    await side(name).tap()
    await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  }
  /** Waits until a new photo is uploaded. */
  const isStored = (name: string, before = '') =>
    side(name)
      .and(top(page).locator(`[data-stored]:not([data-stored="${before}"])`))
      .waitFor()
  return {
    save: top(page).getByRole('button', { name: '保存信息' }),
    price: top(page).getByPlaceholder('输入价值'),
    // Gives the storage key of the photo on that side, or an empty string while nothing is stored.
    keyOf: async (name: string) => (await side(name).getAttribute('data-stored')) ?? '',
    takePicture,
    isStored,
    /** Uploads a photo in which the phone recognises the card's edges. */
    async photograph(name: string, key: string) {
      // When a photo is replaced, the old key is still on the button. Remembering it lets isStored
      // wait for a different key and not return at once.
      const before = (await side(name).getAttribute('data-stored')) ?? ''
      await takePicture(name, key)
      await page.getByRole('button', { name: '找到卡片' }).tap()
      await isStored(name, before)
    },
    // The last wait needs 篮球 in the button's name, which shows that the choice has reached the
    // editor.
    async chooseSport() {
      await top(page)
        .getByRole('button', { name: /^卡片类型/ })
        .tap()
      await top(page).getByRole('radio', { name: '篮球' }).tap()
      await top(page)
        .getByRole('button', { name: /^卡片类型.*篮球/ })
        .waitFor()
    },
  }
}

walk('a photographed card is recognised and saved once, despite a double tap', async ({ page, sandbox }) => {
  const { save, price, takePicture, isStored, photograph } = await enterEditor(page, collector)
  const { setName, player, printNo } = cardOf(21)

  await takePicture('正面', cardPicture(21))
  // The front takes the path without recognised edges, through the crop dialog. The back takes the
  // other path, so both are covered.
  await page.getByRole('button', { name: '没有找到' }).tap()
  await page.getByRole('dialog', { name: '裁剪卡片' }).getByRole('button', { name: '完成' }).tap()
  await isStored('正面')
  await photograph('背面', backPicture(21))

  // The series, player and print number are never typed in. Their values in the saved card can
  // only come from this recognition.
  await top(page).getByRole('button', { name: '图片智能识别' }).tap()
  await top(page)
    .getByRole('button', { name: new RegExp(`球员.*${player?.cname}`) })
    .waitFor()
  // A second editor uses the same store, and must not change this one.
  await page.evaluate(() => void openPage('/pages/cardCabinet/toQuoteCard', { cabinetId: 600_009, isQuote: 'true' }))
  await top(page).getByRole('button', { name: '发布上架' }).waitFor()
  await page.goBack()
  // The price is still missing, so this attempt must end with a message. The single request
  // expected below shows that it sent nothing.
  await save.tap()
  await page.getByText('请填写卡片价值').waitFor()
  await price.fill('12800')
  // The delay keeps the first request pending while the second click is handled.
  await sandbox.fault({ path: '/api/v2/cabinet/card', delay: 800, times: 1 })
  await save.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await page.waitForURL(/pages\/poster\/index/)
  const saved = await sandbox.requests('/cabinet/card')
  expect(saved.map(({ body }) => body)).toMatchObject([
    {
      cards: [
        { rmbPrice: 12800, setName, sportId: 1, switchSt: 6, onLineDay: 15, printNoS: printNo, playerIds: String(player?.id), quality: 1 },
      ],
    },
  ])
  // Going back from the poster must skip the editor, where the same card could be saved again.
  await page.goBack()
  await page.waitForURL((url) => !url.hash.includes('cardCabinet'))
})

walk('the saved card matches the screen, also after a cancelled upload', async ({ page, sandbox }) => {
  const { save, price, keyOf, takePicture, photograph, chooseSport } = await enterEditor(page, collector)
  await photograph('正面', cardPicture(3))
  // The key of the first front photo is kept, to prove later that the cancelled upload did not
  // replace it.
  const front = await keyOf('正面')
  await photograph('背面', backPicture(3))
  await chooseSport()
  await price.fill('5')

  await sandbox.fault({ path: signUrl, delay: 2500, times: 1 })
  // takePicture is used here because photograph would wait for the new key, and this upload is
  // never meant to finish.
  await takePicture('正面', cardPicture(9))
  await page.getByRole('button', { name: '找到卡片' }).tap()
  await page.getByRole('status', { name: '正在上传图片' }).waitFor()
  await save.tap()
  await page.getByText('正在上传图片，请稍后').waitFor()
  // While an upload runs, going back cancels it and leaves the editor open with its contents.
  await page.goBack()
  await page.getByRole('status', { name: '正在上传图片' }).waitFor({ state: 'hidden' })
  // Another upload after the cancelled one shows that the editor still works and that only the
  // back changes.
  await photograph('背面', backPicture(9))

  // The keys are joined as front, then back, the form in which the request carries them.
  const imgs = (await Promise.all(['正面', '背面'].map(keyOf))).join(',')
  await save.tap()
  await page.waitForURL(/pages\/poster\/index/)
  expect((await sandbox.requests('/cabinet/card')).map(({ body }) => body)).toMatchObject([{ cards: [{ imgs }] }])
  expect(imgs).toContain(front)
})

walk('a card whose listing failed is not created again at the next attempt', async ({ page, sandbox }) => {
  const { save, price, photograph, chooseSport } = await enterEditor(page, collector)
  await photograph('正面', cardPicture(3))
  await photograph('背面', backPicture(3))
  await chooseSport()
  await price.fill('150.5')
  await top(page).getByRole('radio', { name: '接报价' }).tap()
  await page.getByRole('button', { name: '我已同意' }).tap()
  await top(page).getByPlaceholder('请输入内容').fill('一张好卡')

  const listing = '/api/v3/bidorder/chgOnListing'
  // The card itself is created, and only the step that lists it fails, once.
  await sandbox.fault({ path: listing, resultCode: 501, message: '上架失败，请稍后再试', times: 1 })
  await save.tap()
  await page.getByText('上架失败，请稍后再试').waitFor()
  await save.tap()
  await page.getByText('上架成功').waitFor()
  await page.waitForURL(/pages\/my\/sendAuction\/index/)
  // The common prefix matches both the card and the listing requests. Paths with "check" only ask
  // for permission or state and are left out.
  const sent = (await sandbox.requests('/api/v3/bidorder/c')).filter(({ path }) => !path.includes('check'))
  // The second attempt must update the existing card with PUT. A second POST would create a
  // duplicate.
  expect(sent.map(({ method, path }) => `${method} ${path}`)).toEqual([
    'POST /api/v3/bidorder/card',
    `POST ${listing}`,
    'PUT /api/v3/bidorder/card',
    `POST ${listing}`,
  ])
  // The listing carries the price in hundredths: 150.5 becomes 15050.
  expect(sent.at(-1)?.body).toMatchObject({ rmbPriceFen: 15050, onLineDay: 30, offerType: 2 })
})

walk(
  'a card is entered and listed for offers in one step, but not at price 0, and its owner can open the listing',
  async ({ page, sandbox }) => {
    await page.goto('/')
    await signIn(page, collector)
    await page.getByRole('navigation', { name: '频道' }).getByRole('button', { name: '接报价' }).tap()
    await top(page).getByRole('button', { name: '上架卡片' }).tap()
    await page.getByRole('menuitem', { name: '手动录入上架' }).tap()
    await page.getByRole('button', { name: '我已同意' }).tap()

    const publish = top(page).getByRole('button', { name: '发布上架' })
    await publish.waitFor()
    const { price, photograph, chooseSport } = editorOn(page)
    await photograph('正面', cardPicture(3))
    await photograph('背面', backPicture(3))
    // The characters %, & and # have a meaning in addresses. The listing is found by this text
    // later, so they must survive the way there.
    await top(page).getByPlaceholder('请输入内容').fill('100% & #1')
    await price.fill('0')
    await top(page).getByRole('switch', { name: '开启议价' }).tap()
    await top(page).getByLabel('自动接受高于').fill('8.2')
    await chooseSport()
    await publish.tap()
    await page.getByText('一口价金额必须大于0').waitFor()
    // A price of 0 is refused before the card is created, so no unlisted card stays behind.
    expect(await sandbox.requests('/api/v3/bidorder/card')).toEqual([])

    await price.fill('19.99')
    await sandbox.fault({ path: '/api/v3/bidorder/chgOnListing', lost: true, times: 1 })
    await publish.tap()
    await page.getByText('上架成功').waitFor()
    const listed = await sandbox.requests('chgOnListing')
    // 19.99 must become 1999 and 8.2 must become 820. In floating point, multiplying by 100 gives
    // slightly less than both, so cutting off the decimals without rounding would send 1998 and
    // 819.
    expect(listed.map(({ body }) => body)).toEqual([
      { cabinetId: expect.any(Number), offerType: 0, onLineDay: 30, onLineToEbayShop: 1, rmbPriceFen: 1999, instantRmbPriceFen: 820 },
    ])

    await top(page)
      .getByRole('button', { name: /100% & #1/ })
      .tap()
    await top(page).getByRole('button', { name: '管理' }).tap()
    // From here the owner's view is opened. It shows the saved limit of 8.2 but offers no button
    // to publish.
    await page.getByRole('button', { name: '查看', exact: true }).tap()
    await top(page).getByText('查看接报价商品').waitFor()
    await top(page).getByText('8.2', { exact: true }).waitFor()
    // count does not wait, so it is read only after the texts of the page have appeared.
    expect(await publish.count()).toBe(0)
  },
)

walk('users without a verified identity can show cards, but not offer them', async ({ page, sandbox }) => {
  const { save, price, photograph, chooseSport } = await enterEditor(page, newcomer)
  await photograph('正面', cardPicture(3))
  await photograph('背面', backPicture(3))
  await chooseSport()
  // The user has no verified identity, and 可交换 is still on, so saving leads to a question and
  // sends nothing.
  await price.fill('0')
  await save.tap()
  const question = page.getByRole('alertdialog', { name: '提示' })
  await question.getByRole('button', { name: '取消' }).tap()
  expect(await sandbox.requests('/cabinet/card')).toEqual([])
  // This tap switches the offer off. The card is then accepted with switchSt 4, where exchangeable
  // cards have 6.
  await top(page).getByRole('checkbox', { name: '可交换' }).tap()
  await save.tap()
  await page.waitForURL(/pages\/poster\/index/)
  expect((await sandbox.requests('/cabinet/card')).map(({ body }) => body)).toMatchObject([{ cards: [{ switchSt: 4 }] }])
})

walk('a graded card is found by its number, completed, and created once although the reply is lost', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/ratingNumber/index')
  // Trying without a number first shows that an empty field is refused.
  await page.getByRole('button', { name: '下一步' }).tap()
  await page.getByText('请输入编号').waitFor()
  const number = page.getByRole('textbox', { name: '评级编号' })
  await number.fill('8160 0029')
  // Typing the number is enough to select PSA; the test never taps that choice.
  expect(await page.getByRole('radio', { name: 'PSA' }).getAttribute('aria-checked')).toBe('true')
  // The delay lets the search for the first number finish after the second one has started.
  await sandbox.fault({ path: '/search/getPsaItem', delay: 600, times: 1 })
  await page.getByRole('button', { name: '下一步' }).tap()
  // The late reply for the mistyped number must be ignored.
  await number.fill('8160 0023')
  await page.getByRole('button', { name: '下一步' }).tap()

  const editor = top(page)
  // Both sides must already have a stored picture, although no photo was taken: they come from the
  // card that was found.
  for (const name of ['正面', '背面'])
    await editor
      .getByRole('button', { name: `上传卡片${name}` })
      .and(editor.locator('[data-stored]'))
      .waitFor()
  // A series that is typed in is accepted with 完成, without a choice from a list.
  await editor.getByRole('button', { name: /^系列/ }).tap()
  await top(page).getByRole('searchbox').fill('My own series')
  await top(page).getByRole('button', { name: '完成' }).tap()
  await editor.getByRole('button', { name: /^系列.*My own series/ }).waitFor()
  await editor.getByRole('button', { name: /^球员/ }).tap()
  await top(page).getByRole('searchbox').fill('Amara')
  await page.keyboard.press('Enter')
  await top(page).getByRole('checkbox', { name: 'Amara Okoye' }).tap()
  await top(page).getByRole('button', { name: '完成' }).tap()
  await editor.getByPlaceholder('输入价值').fill('88')

  await sandbox.fault({ path: '/api/v2/cabinet/card', lost: true, times: 1 })
  await editor.getByRole('button', { name: '保存信息' }).tap()
  await page.waitForURL(/pages\/poster\/index/)
  const saved = await sandbox.requests('/cabinet/card')
  // One request is expected despite the lost reply. The number loses its space, and the player
  // text must have a comma before Amara Okoye, so she is added to the player found and does not
  // replace him or her.
  expect(saved.map(({ body }) => body)).toMatchObject([
    {
      cards: [
        {
          barcodeId: '81600023',
          grade: expect.stringMatching(/^PSA /),
          setName: 'My own series',
          player: expect.stringMatching(/,.*Amara Okoye$/),
          rmbPrice: 88,
        },
      ],
    },
  ])
})

walk('changes made while the result of saving is unknown are saved too', async ({ page, sandbox }) => {
  const { save, price, photograph, chooseSport } = await enterEditor(page, collector)
  await photograph('正面', cardPicture(3))
  await photograph('背面', backPicture(3))
  await chooseSport()
  await price.fill('5')
  await sandbox.fault({ path: '/api/v2/cabinet/card', lost: true, times: 1 })
  // After the lost reply the app looks for the card with this search. Three failures keep it
  // unknown whether the card was created.
  await sandbox.fault({ path: '/search/cabinetItem', status: 500, times: 3 })
  await save.tap()
  await page.getByRole('button', { name: '稍后再看' }).tap()
  await price.fill('50')
  await save.tap()
  await page.waitForURL(/pages\/poster\/index/)
  const sent = await sandbox.requests('/cabinet/card')
  // The second attempt finds the card that the first one created and changes only its price. A
  // second POST with 50 would leave two cards.
  expect(sent.map(({ method, body }) => [method, body])).toMatchObject([
    ['POST', { cards: [{ rmbPrice: 5 }] }],
    ['PUT', { cardsUpdateDetail: [{ cabinetId: expect.any(Number), rmbPrice: 50 }] }],
  ])
})

walk('the editor loads the card from the backend, not from the row of a list', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // The row differs from the backend on purpose: its words, pictures and price are markers that
  // must not be saved.
  const row = { cabinetId: 600_005, type: 0, switchSt: 4, desc: 'old words', imgs: 'old,old', sportId: 1, rmbPrice: 88 }
  // The first load fails, so the editor has to offer a retry and may not fall back on the row.
  await sandbox.fault({ path: '/api/v2/cabinet/detail', status: 500, times: 1 })
  await page.evaluate((cardInfoData) => void openPage('/pages/cardCabinet/index', { cardInfoData }), row)
  await top(page).getByRole('button', { name: '重试' }).tap()
  const { save, price } = editorOn(page)
  // The slash appears in the card type once the loaded card is shown. Reading the price earlier
  // could give an empty field.
  await top(page)
    .getByRole('button', { name: /^卡片类型.*\// })
    .waitFor()
  const amount = Number(await price.inputValue())
  expect(amount).not.toBe(88)
  await save.tap()
  await page.waitForURL(/pages\/poster\/index/)
  const [change] = (await sandbox.requests('/cabinet/card')).map(({ body }) => body as { cardsUpdateDetail: object[] })
  // Searching the whole text of the request for "old" covers the description and the pictures at
  // once.
  expect(JSON.stringify(change)).not.toContain('old')
  expect(change?.cardsUpdateDetail).toMatchObject([
    { cabinetId: 600_005, rmbPrice: amount, switchSt: 6, imgs: expect.stringContaining('card') },
  ])
})

walk('after a lost reply a card is listed once, and the user is told that later changes are not included', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/cardCabinet/toQuoteCard', { cabinetId: 600_009, isQuote: 'true' }))
  const publish = top(page).getByRole('button', { name: '发布上架' })
  await top(page)
    .getByRole('button', { name: /^卡片类型.*\// })
    .waitFor()
  await top(page).getByPlaceholder('输入价值').fill('100')
  // The listing succeeds in the sandbox, but the phone does not learn of it.
  await sandbox.fault({ path: '/api/v3/bidorder/chgOnListing', lost: true, times: 1 })
  // The first request loads the card before saving. The next three check the listing and fail, so its result stays unknown.
  await sandbox.fault({ path: '/api/v2/cabinet/detail', delay: 1, times: 1 })
  await sandbox.fault({ path: '/api/v2/cabinet/detail', status: 500, times: 3 })
  await publish.tap()
  await page.getByRole('button', { name: '稍后再看' }).tap()
  // This change comes after the request was sent, so it cannot be part of the listing.
  await top(page).getByPlaceholder('输入价值').fill('200')
  await publish.tap()
  await page.getByRole('alertdialog', { name: '上架成功' }).getByText('之后的修改没有生效').waitFor()
  // The only listing has the first price, 100, sent as 10000. The second tap on publish finds the
  // card listed and sends nothing more.
  expect((await sandbox.requests('chgOnListing')).map(({ body }) => body)).toMatchObject([{ rmbPriceFen: 10_000 }])
})

walk('a price changed on the other phone can be changed back', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  // Both phones open the same card before either changes it, so each starts from the same price.
  for (const phone of [page, other]) {
    await signIn(phone, collector)
    await phone.evaluate(() => void openPage('/pages/cardCabinet/toQuoteCard', { cabinetId: 600_004, isQuote: 'true' }))
  }
  const publish = (phone: Page) => top(phone).getByRole('button', { name: '发布上架' }).tap()
  const { price } = editorOn(page)
  const before = await price.inputValue()
  // The other phone saves its price, but the listing is refused. The card stays unlisted, and the
  // first phone can still try to publish it.
  await sandbox.fault({ path: '/api/v3/bidorder/chgOnListing', resultCode: 501, message: '上架失败，请稍后再试', times: 1 })
  await editorOn(other).price.fill('5000')
  await publish(other)
  await other.getByText('上架失败，请稍后再试').waitFor()

  // The first phone still has the old price and did not change it itself. It must show the new
  // price and stop, not overwrite it silently.
  await publish(page)
  await page.getByText('价格已在其他设备上修改').waitFor()
  expect(await price.inputValue()).toBe('5000')
  // Typing the old price again is now a deliberate change and has to be sent, although it equals
  // the value first loaded.
  await price.fill(before)
  await publish(page)
  await page.getByText('上架成功').waitFor()
  expect((await sandbox.requests('chgOnListing')).at(-1)?.body).toMatchObject({ rmbPriceFen: Math.round(Number(before) * 100) })
})

walk('a card whose listing failed can be saved for exchange instead, also without the list of sports', async ({ page, sandbox }) => {
  // The list of sports fails throughout, so the sport's id has to come from the card itself.
  await sandbox.fault({ path: '/api/list/sports', status: 500 })
  await signIn(page, collector)
  // The two rounds break different steps: first the listing is refused, then the reply to turning
  // the card into an offer is lost.
  const faults = [
    { path: '/api/v3/bidorder/chgOnListing', resultCode: 501, message: '上架失败，请稍后再试' },
    { path: '/api/v3/bidorder/card/fromNormal', lost: true, message: '网络异常，请重试' },
  ]
  for (const [i, fault] of faults.entries()) {
    // The rounds use the cards 600005 and 600015, so the second does not inherit the state of the
    // first.
    await page.evaluate((cabinetId) => void openPage('/pages/cardCabinet/index', { cabinetId }), 600_005 + 10 * i)
    await top(page).getByRole('radio', { name: '30天' }).tap()
    await top(page).getByRole('radio', { name: '接报价' }).tap()
    // The agreement is asked for only once, so the second round must not wait for it.
    if (i === 0) await page.getByRole('button', { name: '我已同意' }).tap()
    await top(page).getByRole('radio', { name: '接报价', checked: true }).waitFor()
    await sandbox.fault({ ...fault, times: 1 })
    const { save } = editorOn(page)
    await save.tap()
    await page.getByText(fault.message).waitFor()
    await top(page).getByRole('radio', { name: '交换' }).tap()
    await save.tap()
    await page.waitForURL(/pages\/poster\/index/)
    // Each round adds one request, so at(i) is the one of this round. The expected sport is 13 for
    // the first card and 6 for the second.
    expect((await sandbox.requests('card/toNormal')).at(i)?.body).toMatchObject({ sportId: [13, 6][i], switchSt: 6, onLineDay: 30 })
    await top(page).getByRole('button', { name: '完成' }).tap()
    // The poster must be gone before the next round, whose wait for the poster would otherwise
    // succeed at once.
    await page.waitForURL((url) => !url.hash.includes('poster'))
  }
})
