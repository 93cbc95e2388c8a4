/*
 * Runs trades between the seller and the collector: exchanges, purchases and mixtures of both. A
 * trade starts from a proposal, sent through the chat or planted with `sandbox.act`, and the
 * chat's trade bar leads from there to the plan, the payment and the order. A proposal with an
 * existing `negociationId` changes that trade, which several walks use to alter the terms while
 * the other side is looking. The recorded `postNegociation` and `order/submit` requests then show
 * whether anything was proposed or ordered too early.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { cardsOf } from '../sandbox/cabinets'
import { titleText } from '../src/look/titleText'
import { expect, signIn, top, walk } from './support'

/**
 * The chat connection must be up before the session is selected, and the session is selected
 * before the page opens. `query` becomes the page's parameters, for instance the card that the
 * chat was opened for.
 */
async function enterChat(page: Page, userId: number, partner: number, query = {}) {
  await signIn(page, userId)
  await page.waitForFunction(() => 'kits' in globalThis && kits.$UIKitStore?.connectStore.connectState === 'connected')
  await page.evaluate(
    async ([id, asked]) => {
      await kits.$UIKitStore?.uiStore.selectSession(id)
      await openPage('/pages/message/chat/index', asked)
    },
    [`p2p-${partner}`, query] as const,
  )
}

/**
 * Keeps cards whose `type` and `status` are zero or absent and whose `switchSt` is at least 6; an
 * absent `switchSt` counts as 0 and drops out. The order of `cardsOf` is kept, so walks take the
 * first matches.
 */
const forExchange = (userId: number) => cardsOf(userId).filter(({ type, status, switchSt = 0 }) => !type && !status && switchSt >= 6)
const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).first().tap()

walk(
  'two users exchange cards with a deposit and an additional payment, which creates an order',
  async ({ page: buyer, openPhone, sandbox }) => {
    const [wanted] = cardsOf(seller).filter(({ type, status, switchSt }) => !type && !status && switchSt === 6)
    await enterChat(buyer, collector, seller, { cardInfoTmp: wanted })
    await tap(buyer, '换卡')
    // A first trade starts with a hint that leaves only this button free.
    await top(buyer).getByRole('button', { name: '挑选卡片' }).last().tap()
    await top(buyer).getByRole('checkbox').first().tap()
    await tap(buyer, '确认')
    // The first tap only opens the terms.
    await tap(buyer, '确认方案')
    await top(buyer).getByText('请确认交易细则').waitFor()
    await tap(buyer, '提出交易请求')
    // Without a deposit the proposal stops at a warning, whose button leads back to the plan, so
    // nothing has been sent yet.
    await buyer.getByRole('dialog', { name: '无保证金交易重要风险确认' }).getByRole('button', { name: '设置保证金' }).tap()
    await top(buyer).getByLabel('保证金', { exact: true }).fill('50')
    await top(buyer).getByRole('switch', { name: '补差额' }).tap()
    // Further decimals are cut off, not rounded: 12.3456 becomes 12.34 and is sent as 1234. The
    // deposit of 50 likewise becomes 5000, for both sides.
    await top(buyer).getByLabel('补差额金额').fill('12.3456')
    expect(await top(buyer).getByLabel('补差额金额').inputValue()).toBe('12.34')
    await tap(buyer, '提出交易请求')
    await top(buyer).getByText('对方确认中...').waitFor()
    const sent = (await sandbox.requests('postNegociation')).map(({ body }) => body)
    // One entry shows that neither the tap for the terms nor the warning sent a proposal. A new
    // trade has the id 0.
    expect(sent).toEqual([
      expect.objectContaining({
        negociationId: 0,
        buyerMargin: 5000,
        sellerMargin: 5000,
        buyerPay: 1234,
        sellerPay: 0,
        diliveryType: 2,
        sellerCabinetIds: [wanted?.cabinetId],
      }),
    ])

    await tap(buyer, '查看方案')
    await top(buyer).getByText('等待对方确认').waitFor()

    const shop = await openPhone()
    await enterChat(shop, seller, collector, { sessionId: `p2p-${collector}` })
    await tap(shop, '查看方案')
    await top(shop).getByRole('button', { name: '确认交易', disabled: false }).waitFor()
    await shop.reload()
    await top(shop).getByRole('button', { name: '确认交易', disabled: false }).waitFor()
    await shop.goBack()
    await tap(shop, '去支付')
    await top(shop).getByText('待支付').first().waitFor()
    expect(await sandbox.requests('order/submit')).toHaveLength(1)
    // Once the order exists, the buyer is back in the chat: the plan's message shows the order, and the trade bar is cleared.
    await top(buyer).getByText('已生成订单').waitFor()
    await top(buyer).getByText('对方确认中...').waitFor({ state: 'detached' })

    // Cancelled from outside the app, so the seller's page has to follow without a tap.
    await sandbox.act(collector, 'cancel order')
    await top(shop).getByText('交易已取消').waitFor()
  },
)

walk('a chat opened to buy a card sends one proposal, also after a reload', async ({ page, sandbox }) => {
  // The remainder is 1 for odd values, so 1, 3 or 7 pass and 6 does not; an absent value counts as
  // 0.
  const [wanted] = cardsOf(seller).filter(({ type, status, switchSt = 0 }) => !type && !status && switchSt % 2)
  // Opening the chat with these parameters sends the proposal by itself, as the walk taps nothing.
  // The reload opens the same chat again, so a second proposal would show up in the count.
  await enterChat(page, collector, seller, { sessionId: `p2p-${seller}`, cardInfo: [wanted], tradeType: 1 })
  const bar = top(page).getByRole('region', { name: '交易方案' })
  const buy = bar.getByRole('button', { name: '立即购买', disabled: false })
  await buy.waitFor()
  await page.reload()
  await buy.waitFor()
  expect(await sandbox.requests('postNegociation')).toHaveLength(1)
  await bar.getByText('支付').first().waitFor()
})

walk('unavailable cards are marked, and the trade bar still updates after a failed request', async ({ page, sandbox }) => {
  const [first, second] = forExchange(seller)
  const [own] = forExchange(collector)
  const plan = { to: collector, isSeller: true, sellerCabinetIds: [first?.cabinetId, second?.cabinetId], buyerCabinetIds: [own?.cabinetId] }
  const { negociationId } = await sandbox.act<{ negociationId: number }>(seller, 'propose trade', plan)
  await enterChat(page, collector, seller)
  const bar = top(page).getByRole('region', { name: '交易方案' })
  // The refusal names the card by its id in `message`. Only that one of the three cards may be
  // marked.
  await sandbox.fault({ path: '/api/v2/order/submit', resultCode: 801, message: String(first?.cabinetId) })
  await bar.getByRole('button', { name: '确认方案' }).tap()
  await page.getByText('存在无法交易的卡片').waitFor()
  expect(await bar.locator('li.gone').count()).toBe(1)

  // Giving up the plan fails, but the bar must still react to the seller's new proposal for the
  // same trade: its added payment of 100 turns the button into 去支付.
  await sandbox.fault({ path: '/api/v2/negociation/delNegociation', resultCode: 500, message: '请稍后再试' })
  await bar.getByRole('button', { name: '换卡' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByText('请稍后再试').waitFor()
  await sandbox.act(seller, 'propose trade', { ...plan, negociationId, buyerPay: 100 })
  await bar.getByRole('button', { name: '去支付' }).waitFor()
})

walk('a purchase that also takes a card from the buyer names that card at every step', async ({ page, sandbox }) => {
  const [wanted] = forExchange(seller)
  const [own] = forExchange(collector)
  // The payment and order pages are searched for the title as `titleText` returns it, while the
  // bar's button is found by the stored title.
  const title = titleText(own?.title)
  const plan = { to: collector, isSeller: true, isFixedPrice: 1, buyerPay: 100 }
  const cards = { sellerCabinetIds: [wanted?.cabinetId], buyerCabinetIds: [own?.cabinetId] }
  await sandbox.act(seller, 'propose trade', { ...plan, ...cards })
  await enterChat(page, collector, seller)
  const bar = top(page).getByRole('region', { name: '交易方案' })
  await bar.getByRole('button', { name: own?.title }).waitFor()
  // 立即购买 would hide that the buyer also hands over a card, so the bar offers 去支付 instead.
  expect(await bar.getByRole('button', { name: '立即购买' }).count()).toBe(0)
  await tap(page, '去支付')

  await top(page).getByText('我换出的卡').waitFor()
  await top(page).getByText(title).waitFor()
  await top(page).getByRole('radio', { name: '余额支付' }).tap()
  await tap(page, '立即支付')
  // A locator is looked up again at each use, so this one also serves for the question at 确认收货.
  const question = page.getByRole('alertdialog')
  await question.getByText(`我换出的卡：${title}`).waitFor()
  await question.getByRole('button', { name: '确定' }).tap()
  await page.waitForURL(/orderDetail/)
  await top(page).getByText('对方收到的卡').waitFor()
  await top(page).getByText(title).waitFor()

  await sandbox.act(seller, 'ship order')
  await tap(page, '确认收货')
  await question.getByText(`我换出的卡：${title}`).waitFor()
})

walk('a seller who accepts a purchase with cards from both sides sends it back as an exchange', async ({ page, sandbox }) => {
  const [wanted] = forExchange(seller)
  const [own] = forExchange(collector)
  const cards = { sellerCabinetIds: [wanted?.cabinetId], buyerCabinetIds: [own?.cabinetId] }
  // Proposed as a purchase, but with cards on both sides. Accepting it must answer with a new
  // proposal that has `isFixedPrice: 0` and the same cards, and must not create an order.
  await sandbox.act(collector, 'propose trade', { to: seller, isFixedPrice: 1, ...cards })
  await enterChat(page, seller, collector)
  await tap(page, '确认方案')
  await top(page).getByText('对方确认中...').waitFor()
  expect((await sandbox.requests('postNegociation')).map(({ body }) => body)).toEqual([
    expect.objectContaining({ isFixedPrice: 0, ...cards }),
  ])
  expect(await sandbox.requests('order/submit')).toEqual([])
})

walk('a purchase changed by the seller during the payment is shown again before an order is created', async ({ page, sandbox }) => {
  const [sold] = forExchange(seller)
  const [own] = forExchange(collector)
  const plan = { to: collector, isSeller: true, isFixedPrice: 1 }
  const purchase = { ...plan, sellerCabinetIds: [sold?.cabinetId], buyerPay: 100 }
  const { negociationId } = await sandbox.act<{ negociationId: number }>(seller, 'propose trade', purchase)
  await enterChat(page, collector, seller)
  await tap(page, '立即购买')
  const pay = top(page).getByRole('button', { name: '确认订单', disabled: false })
  await pay.waitFor()
  // Sent while the payment page still shows the old terms. The buyer confirms those, so the app
  // must compare them with the current ones before it orders.
  await sandbox.act(seller, 'propose trade', { ...plan, negociationId, buyerCabinetIds: [own?.cabinetId] })
  await pay.tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await page.getByText('对方修改了交易内容').waitFor()
  await top(page).getByText('我换出的卡').waitFor()
  expect(await sandbox.requests('order/submit')).toEqual([])
})

walk('an exchange without payment asks both sides for their address before shipping', async ({ page: buyer, openPhone, sandbox }) => {
  const [theirs] = forExchange(seller)
  const [own] = forExchange(collector)
  const cards = { sellerCabinetIds: [theirs?.cabinetId], buyerCabinetIds: [own?.cabinetId] }
  await sandbox.act(seller, 'propose trade', { to: collector, isSeller: true, ...cards })
  await enterChat(buyer, collector, seller)
  await tap(buyer, '查看方案')
  // Switched on without an amount, the option blocks the trade with a message; switched off again,
  // the same button goes through.
  const pays = top(buyer).getByRole('switch', { name: '补差额' })
  await pays.tap()
  await tap(buyer, '确认交易')
  await buyer.getByText('请输入补差额金额').waitFor()
  expect(await sandbox.requests('order/submit')).toEqual([])
  await pays.tap()
  await tap(buyer, '确认交易')

  await tap(buyer, '查看订单')
  const warning = (phone: Page, text: string) => top(phone).getByRole('alert').filter({ hasText: text })
  await warning(buyer, '您还没有收货地址').getByRole('button', { name: '修改地址' }).tap()
  await top(buyer)
    .getByRole('button', { name: /漕溪北路/ })
    .tap()
  // The seller agrees to the buyer's address and still has to be asked for one of their own.
  const shop = await openPhone()
  await enterChat(shop, seller, collector)
  await top(shop)
    .getByRole('button', { name: /去处理/ })
    .tap()
  await tap(shop, '同意')
  await shop.waitForURL(/chat/)

  await top(shop)
    .getByRole('button', { name: /去发货/ })
    .tap()
  await tap(shop, '去发货')
  await warning(shop, '您还没有收货地址').waitFor()
  const [proposed] = await sandbox.requests('postChgAddressCard')
  // The order number is read from the recorded address request, because the buyer's shipping page
  // is opened directly and needs it.
  const { orderNo = '' } = (proposed?.body ?? {}) as { orderNo?: string }
  await buyer.evaluate((number) => void openPage('/pages/order/ship/index', { orderNo: number, diliveryType: 2 }), orderNo)
  await warning(buyer, '对方还没有收货地址').getByRole('button', { name: '联系对方' }).waitFor()
})

walk('a card that its owner swaps for another one is shown again before the trade is agreed to or paid', async ({ page, sandbox }) => {
  const [theirs, picture] = forExchange(seller)
  const [own] = forExchange(collector)
  // The card keeps its `cabinetId` while title and images change, so comparing ids would not
  // reveal the swap. `picture` lends only its images.
  const swap = (title: string) => sandbox.act(seller, 'change card', { cabinetId: theirs?.cabinetId, title, imgs: picture?.imgs })
  const plan = { to: collector, isSeller: true, sellerCabinetIds: [theirs?.cabinetId] }
  const exchange = { ...plan, buyerCabinetIds: [own?.cabinetId], diliveryType: 0 }
  const { negociationId } = await sandbox.act<{ negociationId: number }>(seller, 'propose trade', exchange)
  await enterChat(page, collector, seller)
  const notice = page.getByRole('alertdialog', { name: '对方修改了卡片，请核对' })
  await top(page).getByText('直邮').waitFor()
  await tap(page, '查看方案')
  await top(page).getByRole('button', { name: '确认交易', disabled: false }).waitFor()
  await swap('复刻卡')
  await tap(page, '确认交易')
  await notice.getByText('复刻卡').waitFor()
  await notice.getByRole('button', { name: '知道了' }).tap()
  expect(await sandbox.requests('order/submit')).toEqual([])

  // `buyerPay` is in hundredths of a yuan, so a price of 50 becomes 5000.
  const price = 100 * Number(theirs?.rmbPrice)
  // Keeps the trade's id but leaves out the collector's card, which turns the exchange into a
  // purchase.
  await sandbox.act(seller, 'propose trade', { ...plan, negociationId, isFixedPrice: 1, buyerPay: price })
  await tap(page, '立即购买')
  const pay = top(page).getByRole('button', { name: '确认订单', disabled: false })
  await pay.waitFor()
  // This time the payment page is already open; the new title must appear there before anything is
  // ordered.
  await swap('空卡砖')
  await pay.tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await page.getByText('对方修改了交易内容').waitFor()
  await top(page).getByText('空卡砖').waitFor()
  expect(await sandbox.requests('order/submit')).toEqual([])
})
