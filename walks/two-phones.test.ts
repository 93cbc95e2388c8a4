/*
 * Opens the app on several pages that are signed in to the same account and checks that a save
 * from outdated data doesn't undo an earlier one. The table of forms yields one walk per entry,
 * and the walks after it cover saves made outside those forms, such as likes, tags, the order of
 * groups and a price in a list. The order of steps matters throughout: the second phone has to
 * load its data before the first one saves, or it would start from the new state and the walk
 * would prove nothing. Results are read from the pages and from the requests recorded by the
 * sandbox.
 */
import type { Page } from 'playwright-core'
import { broker, collector, memberIds } from '../sandbox/accounts'
import { cabinetApi } from '../src/serve/cabinet'
import { cardListingApi } from '../src/serve/cardListing'
import { orderApi } from '../src/serve/order'
import { userApi } from '../src/serve/user'
import type { Sandbox } from './sandbox'
import { expect, signIn, top, walk } from './support'

// One account on two phones: a change made on one of them stays when the other saves something else.

const tap = (phone: Page, name: string | RegExp) => top(phone).getByRole('button', { name }).tap()

/**
 * One edit paired with its check. `make` only changes the form, and the walk presses the save
 * button itself. `isShown` has to wait for the value, because it runs on a phone that has just
 * opened the form.
 */
interface Change {
  make: (phone: Page) => Promise<unknown>
  /** Checks that a phone which opens the form afterwards shows the change. */
  isShown: (phone: Page) => Promise<unknown>
}

/**
 * Builds the change for a text box. The field is looked up per phone, so the same change can be
 * made on one and checked on another. The check polls, as the box may still be empty while the
 * form loads.
 */
function type(name: string, text: string): Change {
  const field = (phone: Page) => top(phone).getByRole('textbox', { name })
  return { make: (phone) => field(phone).fill(text), isShown: (phone) => expect.poll(() => field(phone).inputValue()).toBe(text) }
}

/**
 * What the shared walk needs to know about a form. `trade` is the id of the group offer made for
 * the walk, and forms that don't need it ignore it. The two changes must touch different fields,
 * since otherwise the second would rightly replace the first.
 */
interface Form {
  open: (phone: Page, trade: number) => Promise<unknown>
  button: string
  saves: { method: string; path: string }
  /** The change of the first phone, and that of the second. */
  changes: [Change, Change]
}

const openAddresses = (phone: Page) => phone.evaluate(() => openPage('/pagesA/shippingAddressList/index', {}))

/**
 * Each key completes the title of its walk.
 */
const forms: Record<string, Form> = {
  'a card': {
    open: (phone) => phone.evaluate(() => openPage('/pages/cardCabinet/index', { cabinetId: 600_002 })),
    button: '保存信息',
    saves: cabinetApi.updateCardLibrary,
    changes: [type('一口价', '777'), type('卡片副标题', '换了新卡砖')],
  },
  'an address': {
    async open(phone) {
      await openAddresses(phone)
      // The button is named after the contact, which the second change turns from 林远 into 晚风. The
      // third phone therefore has to find the address under either name.
      await tap(phone, /^修改(林远|晚风)的地址/)
    },
    button: '保存',
    saves: userApi.updateAddress,
    changes: [type('详细地址', '衡山路 9 号'), type('联系人', '晚风')],
  },
  'a card that is offered in a group': {
    // The inner function runs in the browser and can't see `trade`, so the id is handed over as an
    // argument.
    open: (phone, trade) =>
      phone.evaluate((tradeID) => openPage('/pages/cardFriends/group-trade/create', { to: '5000001', tradeID }), trade),
    button: '编辑',
    saves: orderApi.setGroupCardTrade,
    changes: [type('价格', '88'), type('卡片名称', '新秀签字一张，带原盒')],
  },
  'the preferences of a user': {
    open: (phone) => phone.evaluate(() => openPage('/pages/my/myPreference/index', {})),
    button: '保存',
    saves: userApi.userLabel,
    changes: [
      type('额外描述', '也收球衣卡'),
      {
        async make(phone) {
          await tap(phone, /^签字/)
          await top(phone).getByRole('radio', { name: '签字', exact: true }).tap()
        },
        // The name of the button is its label followed by the choice, here the same word twice.
        isShown: (phone) => top(phone).getByRole('button', { name: '签字 签字' }).waitFor(),
      },
    ],
  },
  'a card-for-card offer': {
    open: (phone) => phone.evaluate(() => openPage('/pagesA/publishCard/index', { id: 900_002 })),
    button: '立即发布',
    saves: cardListingApi.updateCardListing,
    changes: [
      type('描述一下宝贝', '可以补差价'),
      {
        make: (phone) => top(phone).getByRole('radio', { name: '橄榄球' }).tap(),
        isShown: (phone) => top(phone).getByRole('radio', { name: '橄榄球', checked: true }).waitFor(),
      },
    ],
  },
}

/**
 * Compares the method as well as the path, so that other calls to the same path don't count as
 * saves.
 */
const countSaves = async (sandbox: Sandbox, { method, path }: Form['saves']) =>
  (await sandbox.requests(path)).filter((request) => request.method === method).length

for (const [name, { open, button, saves, changes }] of Object.entries(forms)) {
  walk(`two phones change ${name}`, async ({ page, openPhone, sandbox }) => {
    const other = await openPhone()
    await Promise.all([signIn(page, collector), signIn(other, collector)])
    // The offer is made for every form to keep the walk uniform, though only the group form uses
    // its id.
    const { id } = await sandbox.act<{ id: number }>(collector, 'offer card in group', {
      teamId: '5000001',
      title: '新秀签字一张',
      price: 100,
    })
    await Promise.all([page, other].map((phone) => open(phone, id)))
    // The other phone must hold the old values before the first save. The first phone needs no
    // such wait, because its own edit waits for the field.
    await top(other).getByRole('textbox').first().waitFor()
    for (const [i, phone] of [page, other].entries()) {
      await changes[i]?.make(phone)
      await tap(phone, button)
      // The first phone has to reach 1 save and the second 2. Waiting for this keeps the saves in
      // order, so the second one really comes from an outdated form.
      await expect.poll(() => countSaves(sandbox, saves)).toBe(i + 1)
    }
    // A fresh phone has no edits of its own, so what it shows was loaded after both saves.
    const third = await openPhone()
    await signIn(third, collector)
    await open(third, id)
    for (const { isShown } of changes) await isShown(third)
  })
}

walk('making an address the default keeps changes from the other phone', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  await Promise.all([signIn(page, collector), signIn(other, collector)])
  await openAddresses(page)
  await tap(page, '添加收货地址')
  for (const [name, text] of [
    ['联系人', '晚风'],
    ['手机号码', '13800000009'],
    ['详细地址', '灵隐路 1 号'],
  ] as const)
    await type(name, text).make(page)
  await tap(page, /所在地区/)
  for (const name of ['浙江省', '杭州市', '西湖区']) await page.getByRole('button', { name, exact: true }).tap()
  await tap(page, '保存')
  await openAddresses(other)
  // Finds the row by its contact, which stays the same throughout. The locator is evaluated on
  // each use, so it also sees the later street.
  const row = (phone: Page) => top(phone).locator('.van-swipe-cell').filter({ hasText: '晚风' })
  // From here on the other phone shows street number 1, which the edit below makes outdated.
  await row(other).waitFor()

  await tap(page, '修改晚风的地址')
  await type('详细地址', '灵隐路 2 号').make(page)
  await tap(page, '保存')
  await row(page).filter({ hasText: '灵隐路 2 号' }).waitFor()
  // Nothing is saved when the current address can't be loaded.
  await sandbox.fault({ path: userApi.getAddressDetail.path.replace(':addressId', '*'), status: 502, times: 1 })
  await row(other).getByRole('radio').tap()
  await other.getByText('网络异常，请重试').waitFor()
  // The radio still offers to set the default, so the failed attempt hasn't marked the row. This
  // tap gets through, as the fault was for one request.
  await row(other).getByRole('radio', { name: '设置为默认地址' }).tap()
  // Both have to be true of the same row: the street from the first phone and the default from
  // this one.
  await row(other).filter({ hasText: '灵隐路 2 号' }).getByRole('radio', { name: '当前默认地址' }).waitFor()
})

walk('"+关注" and likes have the wanted result when the other phone was first', async ({ page, openPhone }) => {
  const phones = [page, await openPhone()]
  await Promise.all(phones.map((phone) => signIn(phone, collector)))
  await Promise.all(
    phones.map((phone) => phone.evaluate((userId) => openPage('/pages/my/myHomePage/index', { userId }), memberIds[0] ?? 0)),
  )
  // Both phones must show "+关注" before the first tap. The second then taps an outdated button,
  // where a plain toggle would end the follow again.
  await Promise.all(phones.map((phone) => top(phone).getByRole('button', { name: '+关注' }).waitFor()))
  for (const phone of phones) {
    await tap(phone, '+关注')
    await top(phone).getByRole('button', { name: '已关注' }).waitFor()
  }

  await Promise.all(phones.map((phone) => phone.evaluate(() => openPage('/pages/appHome/information/index'))))
  const likes = phones.map((phone) =>
    top(phone).getByRole('article').filter({ hasText: '送评之前' }).getByRole('button', { name: /^点赞/ }),
  )
  await Promise.all(likes.map((like) => like.waitFor()))
  for (const like of likes) {
    await like.tap()
    // Both phones have to end at 65: the second like must neither count again, giving 66, nor take
    // the first one back, giving 64.
    await expect.poll(() => like.getAttribute('aria-label')).toBe('点赞 65')
    expect(await like.getAttribute('aria-pressed')).toBe('true')
  }
})

walk('tags from two phones are combined, and a broker hidden on one phone stays hidden', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  const phones = [page, other]
  await Promise.all(phones.map((phone) => signIn(phone, collector)))
  await Promise.all(phones.map((phone) => phone.evaluate(() => openPage('/pages/appHome/quote/index', {}))))
  // Returns once the new tag has its own button, so the next step doesn't start while the dialog
  // is still at work.
  const add = async (phone: Page, name: string) => {
    await top(phone).getByRole('tab', { name: '您的偏好' }).tap()
    await tap(phone, '添加偏好')
    await phone.getByRole('dialog', { name: '添加偏好标签' }).getByRole('textbox').fill(name)
    await phone.getByRole('dialog', { name: '添加偏好标签' }).getByRole('button', { name: '确定' }).tap()
    await top(phone).getByRole('button', { name, exact: true }).waitFor()
  }
  await top(other).getByRole('tab', { name: '您的偏好' }).tap()
  // Loads the preferences on the other phone while they have neither the new tag nor the hidden
  // broker.
  await top(other).getByRole('button', { name: '添加偏好' }).waitFor()
  await add(page, '新秀签字')
  await page.evaluate((userId) => openPage('/pages/my/myHomePage/index', { userId }), broker)
  await top(page).getByRole('button', { name: '更多', exact: true }).tap()
  await page.getByRole('button', { name: '屏蔽该经纪人卡片' }).tap()
  // The tag was the first save and the hidden broker is the second. Both must be recorded before
  // the other phone saves.
  await expect.poll(() => countSaves(sandbox, userApi.setUserPersonalConfig)).toBe(2)
  await add(other, '球衣卡')
  await expect.poll(() => countSaves(sandbox, userApi.setUserPersonalConfig)).toBe(3)
  const saved = (await sandbox.requests(userApi.setUserPersonalConfig.path)).at(-1)?.body as { jsonData: string }
  // `jsonData` is itself a JSON string. The last save came from the phone that had loaded neither
  // change, yet it has to contain both tags, newest first, and the broker.
  expect(JSON.parse(saved.jsonData)).toMatchObject({ tags: [{ name: '球衣卡' }, { name: '新秀签字' }], blackAgentIds: String(broker) })
})

walk('moving a group of cards also keeps a move made on the other phone', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  for (const phone of [page, other]) {
    await signIn(phone, collector)
    await phone.evaluate(() => openPage('/pages/my/groupManagement/index'))
  }
  const move = (phone: Page, name: string, key: string) =>
    top(phone)
      .getByRole('button', { name: `移动${name}` })
      .press(key)
  const names = (phone: Page) => top(phone).getByRole('heading', { level: 2 }).allInnerTexts()
  // The other phone has to load the old order before the first one changes it.
  await top(other).getByRole('button', { name: '移动送朋友' }).waitFor()
  await move(page, '送朋友', 'ArrowUp')
  await move(page, '送朋友', 'ArrowUp')
  // A higher number means a higher place. Two steps up bring 送朋友, group 3, from the bottom to the
  // top with 2, followed by group 1 with 1 and group 2 with 0.
  await expect.poll(async () => (await sandbox.requests('rankTags')).at(-1)?.body).toEqual({ groupInfo: { 3: 2, 1: 1, 2: 0 } })
  expect(await names(other)).toEqual(['A&B 50%', '篮球签字', '送朋友'])
  await move(other, 'A&B 50%', 'ArrowDown')
  // The move is applied to the new order: 送朋友, A&B 50%, 篮球签字 becomes 送朋友, 篮球签字, A&B 50%. Saving
  // the outdated list would have put 送朋友 last again.
  await expect.poll(() => names(other)).toEqual(['送朋友', '篮球签字', 'A&B 50%'])
})

walk(
  'a price changed on the other phone is shown before a list saves it, and can be changed back',
  async ({ page, openPhone, sandbox }) => {
    const other = await openPhone()
    for (const phone of [page, other]) await signIn(phone, collector)
    await page.evaluate(() => openPage('/pages/publishGoods/selectGoods/index', { tabActiveIndex: 0 }))
    // The list must have loaded the old price before the other phone changes it.
    await top(page).getByRole('button', { name: '修改价格' }).first().waitFor()
    await other.evaluate(() => openPage('/pages/cardCabinet/index', { cabinetId: 600_025 }))
    await type('一口价', '5000').make(other)
    await tap(other, '保存信息')
    await expect.poll(() => countSaves(sandbox, cabinetApi.updateCardLibrary)).toBe(1)

    await top(page).getByRole('button', { name: '修改价格' }).first().tap()
    const sheet = page.getByRole('dialog', { name: '修改价格' })
    const price = sheet.getByRole('textbox')
    const before = await price.inputValue()
    // Confirms the outdated price unchanged. Instead of closing, the sheet has to stay open and
    // show the 5000 set by the other phone.
    await sheet.getByRole('button', { name: '确定' }).tap()
    await expect.poll(() => price.inputValue()).toBe('5000')
    // Going back to the old price is now a deliberate change, so it has to be saved although it
    // equals what the list first showed.
    await price.fill(before)
    await sheet.getByRole('button', { name: '确定' }).tap()
    await page.getByText('修改成功').waitFor()
    const saved = (await sandbox.requests(cabinetApi.updateCardLibrary.path)).at(-1)?.body
    // Only the id and the price may be sent, so this save can't overwrite other fields of the
    // card.
    expect(saved).toEqual({ cardsUpdateDetail: [{ cabinetId: 600_025, rmbPrice: Number(before) }] })
  },
)
