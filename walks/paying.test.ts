/*
 * Pays for won auctions and agreed trades in many ways and checks both what the user is told and
 * what the backend receives. Direct requests to the backend prepare or look up orders, the sandbox
 * plays the other party or disturbs replies, and the page does the paying. Amounts are in
 * hundredths of a yuan in the data and in yuan on the screen. Most walks end by counting or
 * comparing payment requests, because a double payment or a silently changed price would not be
 * visible otherwise. Requests recorded earlier in a walk count as well.
 */
import type { Page } from 'playwright-core'
import { accounts, broker, collector, createToken, seller } from '../sandbox/accounts'
import { cardsOf } from '../sandbox/cabinets'
import type { OrderInfo, OrderPreview } from '../src/serve/order'
import type { Sandbox } from './sandbox'
import { expect, signIn, top, walk } from './support'

/** Sends a request to the backend as this user and returns the data of the response. */
async function ask<Result>({ url }: Sandbox, path: string, body: object, userId = collector): Promise<Result> {
  const account = accounts.get(userId)
  const headers = { 'content-type': 'application/json', token: account ? createToken(account) : '' }
  const reply = await fetch(`${url}/api/v2/order/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return ((await reply.json()) as { data: Result }).data
}

/** The collector's unpaid orders for won cards with these prices in yuan. */
async function findWins(sandbox: Sandbox, ...yuan: number[]): Promise<OrderInfo[]> {
  const { orders } = await ask<{ orders: OrderInfo[] }>(sandbox, 'auction/list', { status: [1], pageNumber: 1, pageSize: 50 })
  // A price of 60 matches a buyerPay of 6000.
  return orders.filter(({ buyerPay, warehouse }) => yuan.includes(buyerPay / 100) && warehouse?.defaultFlag === 1)
}

/**
 * Options and buttons are searched on the top page, dialogs on the whole screen. Options match by
 * part of their name, because the wallet's label can also contain the balance.
 */
const actionsOn = (page: Page) => ({
  choose: (name: string) => top(page).getByRole('radio', { name }).tap(),
  tap: (name: string) => top(page).getByRole('button', { name, exact: true }).tap(),
  answer: (name: string) => page.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap(),
})

const bodies = async (sandbox: Sandbox, path: string) => (await sandbox.requests(path)).map(({ body }) => body)

walk('a won card is paid with the chosen options, and the result of the payment is checked', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  const [order] = await findWins(sandbox, 35)
  const orderNo = order?.orderNo ?? ''
  await page.evaluate((number) => void openPage('/pages/order/creatOrder/index', { orderNo: number }), orderNo)

  await page.getByText('￥12.00').waitFor()
  // The delay keeps the loading message on the screen long enough to be seen.
  await sandbox.fault({ path: '/api/v2/order/pay', delay: 800, times: 1 })
  await tap('立即支付')
  await answer('确定')
  await page.getByText('加载中...').waitFor()
  await answer('取消')
  // The user claims to have paid after closing the payment. The app must check with the backend
  // and contradict.
  await answer('支付完成')
  await page.getByText('支付失败，请确认您已付款？').waitFor()

  await choose('到付')
  await choose('顺丰空运')
  // With payment on delivery, the postage is no longer part of this order's price, so its row has
  // to go.
  await page.getByText('邮费').waitFor({ state: 'detached' })
  // A refusal without a message means that the address is invalid.
  await sandbox.fault({ path: '/api/v2/order/pay', resultCode: 500, message: '', times: 1 })
  await tap('立即支付')
  await page.getByText('该地址格式不对').waitFor()
  await answer('取消')
  await tap('立即支付')
  await answer('取消')
  await answer('未支付')

  await choose('寄存(中转仓)')
  // Storing the card in the warehouse needs no delivery address. The last request below has no
  // addressId for the same reason.
  await page.getByText('收货地址').waitFor({ state: 'detached' })
  await choose('余额支付')
  await tap('立即支付')
  await page.waitForURL(/transferCardCabinet/)

  const paid = { orderNo, payChannel: 'ALIPAY', isSeller: false, redirectUrl: '' }
  // Four attempts were made: the one that was closed, the refused one, its repetition, and the one
  // from the wallet. The wallet entry replaces the payChannel taken over from the common fields.
  expect(await bodies(sandbox, '/order/pay')).toEqual([
    { ...paid, diliveryType: 3, addressId: 1 },
    { ...paid, diliveryType: 7, addressId: 1 },
    { ...paid, diliveryType: 7, addressId: 1 },
    { ...paid, diliveryType: 4, payChannel: 'wallet' },
  ])
  // The fee was first asked for with the same delivery type as in the first payment, so the price
  // shown belonged to the preselected option.
  expect((await bodies(sandbox, 'feeDetail'))[0]).toEqual({ orderNo, diliveryType: 3 })
})

walk('the bank receives its complete address, and returning from it starts the payment check', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  const [order] = await findWins(sandbox, 60)
  const orderNo = order?.orderNo ?? ''
  await page.evaluate((number) => void openPage('/pages/order/creatOrder/index', { orderNo: number }), orderNo)
  await choose('到付')
  await choose('银行卡')
  await tap('立即支付')
  await answer('确定')
  // The bank replaces the app, because banks refuse to be embedded.
  await page.waitForURL(/sandbox\/pay/)
  const back = encodeURIComponent(`${sandbox.url}/static/pay-result.html`)
  // The subject ends in a percent sign and the return address contains slashes and a colon.
  // Comparing the whole address proves that each value was encoded exactly once.
  expect(page.url()).toBe(`${sandbox.url}/sandbox/pay?order=${orderNo}&back=${back}&subject=${encodeURIComponent('球星卡 100%')}`)
  await page.goBack()
  await page.getByText('请问您支付了吗？').waitFor()
  await answer('未支付')
  // The app was replaced by the bank's page and has started again, so the options must have been
  // stored outside its memory.
  for (const name of ['到付', '银行卡']) await top(page).getByRole('radio', { name, checked: true }).waitFor()

  // The reply is lost: the app checks the order and sends nothing again.
  await choose('余额支付')
  await sandbox.fault({ path: '/api/v2/order/pay', lost: true })
  await tap('立即支付')
  await answer('确定')
  await page.waitForURL(/orderDetail/)
  // One request went to the bank and one to the wallet. A third would mean that the lost reply
  // made the app pay again.
  expect(await bodies(sandbox, '/order/pay')).toHaveLength(2)
})

walk('the auction contract is signed once, and the payment page keeps the chosen options', async ({ page, sandbox }) => {
  // Switches on the contract for this buyer before signing in.
  await sandbox.act(collector, 'configure', { openFascUserBuyer: '1' })
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  const [order] = await findWins(sandbox, 35)
  await page.evaluate((orderNo) => void openPage('/pages/order/creatOrder/index', { orderNo }), order?.orderNo ?? '')
  await choose('到付')
  await tap('立即支付')
  await page.getByText('请您签署《Morrowfen委托合同》以达成竞价事项').waitFor()
  await answer('确定')
  const contract = page.frameLocator('iframe')
  // The length is taken while the contract is open. If it is 4, the wait below needs at least 6,
  // which means that the contract has added two entries of its own.
  const steps = await page.evaluate(() => history.length)
  await contract.getByRole('button', { name: '签署' }).dispatchEvent('click')
  await contract.getByText('签署成功').waitFor()
  // The phone's back key leaves the contract at once, even if the user has navigated inside it.
  await page.waitForFunction((before) => history.length > before + 1, steps)
  await page.goBack()
  await top(page).getByRole('radio', { name: '到付', checked: true }).waitFor()
  // The second attempt goes straight to the user agreement, so the signature is remembered.
  await tap('立即支付')
  await page.getByText('我已阅读并同意《用户交易协议》').waitFor()
})

walk('several won cards are paid together, each with its own vouchers', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  const wins = await findWins(sandbox, 60, 860)
  // Pick the orders by price, because findWins does not promise an order.
  const cheap = wins.find(({ buyerPay }) => buyerPay === 6000)
  const dear = wins.find(({ buyerPay }) => buyerPay === 86_000)
  // The app loads the address again automatically.
  await sandbox.fault({ path: '/api/v2/address/default', status: 502 })
  await page.evaluate(() => void openPage('/pages/my/myOrder/index', { type: 2, current: 1 }))
  for (const order of [cheap, dear]) await top(page).getByRole('checkbox', { name: order?.cabinetBrief?.[0]?.title }).first().tap()
  await top(page).getByRole('button', { name: '竞价合并支付(2/20)' }).tap()

  const vouchers = top(page).getByRole('button', { name: '抵用券' })
  const offered = top(page).getByRole('checkbox')
  const take = async (...names: string[]) => {
    for (const name of names) await top(page).getByRole('checkbox', { name }).tap()
    await tap('确认')
  }
  await vouchers.first().tap()
  // 50 and 30 alone exceed the price of 60 yuan, so the app warns that part of the vouchers would
  // be wasted.
  await take('50元', '30元', '减20')
  await page.getByText('确定使用多余的红包吗？').waitFor()
  await answer('重新选择')
  await vouchers.first().tap()
  // 10 and 50 make exactly 60. The earlier ticks must be gone by now, or this tap would remove the
  // 50 again.
  await take('10元', '50元')
  await page.getByText('-￥60.00').first().waitFor()
  await vouchers.last().tap()
  await top(page).getByRole('checkbox', { name: '30元' }).waitFor()
  // The two vouchers used for the first order are not offered for the second, which leaves two of
  // the four.
  expect(await offered.count()).toBe(2)
  await tap('取消')

  await choose('银行卡')
  await tap('立即支付')
  await answer('确定')
  await page.waitForURL(/sandbox\/pay/)
  await page.goBack()
  await answer('未支付')
  // The vouchers must survive the visit to the bank, like the other options.
  await page.getByText('-￥60.00').first().waitFor()
  await choose('余额支付')
  await tap('立即支付')
  await answer('确定')
  await page.waitForURL(/myOrder\/index\?type=2&current=2/)
  const orderNos = [cheap?.orderNo, dear?.orderNo]
  // The page also sends this request just to calculate, so only bodies with isOnlyCalc 0 count as
  // payments. Both name the same vouchers for the cheap order, before and after the bank.
  expect((await bodies(sandbox, 'batchPayOrder')).filter((body) => (body as { isOnlyCalc: number }).isOnlyCalc === 0)).toMatchObject([
    { orderNos, diliveryType: 6, addressId: 1, payChannel: 'AGGPAY', couponUseInfo: { [cheap?.orderNo ?? '']: [1, 4] } },
    { orderNos, diliveryType: 6, addressId: 1, payChannel: 'wallet', couponUseInfo: { [cheap?.orderNo ?? '']: [1, 4] } },
  ])
})

/** Opens the payment of a trade plan as a chat does for the buyer. */
async function openPlan(page: Page, sandbox: Sandbox, negociationId: number, buyer = collector) {
  const { OrderInfo: orderInfo, FeeDetail: feeDetail } = await ask<OrderPreview>(sandbox, 'preSubmit', { negociationId }, buyer)
  // The payment page expects both parts as JSON strings, not as objects.
  const data = { negociationId, toUserId: orderInfo.sellerId, orderInfo: JSON.stringify(orderInfo), feeDetail: JSON.stringify(feeDetail) }
  // The plan is sent as an event to the opened page, so openPage has to finish first. If it
  // returns nothing, nothing is sent.
  await page.evaluate(async (plan) => (await openPage('/pages/order/creatOrder/index', { isPrePay: true }))?.emit('preData', plan), data)
}

walk('a price raised by the seller meanwhile is shown before the wallet pays', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  const [card] = cardsOf(seller).filter(({ type, status }) => type === 0 && !status)
  // Without an id this creates a plan. With the id of an existing plan it changes that one, which
  // is how the seller raises the price later.
  const propose = (buyerPay: number, negociationId = 0) =>
    sandbox.act<{ negociationId: number }>(seller, 'propose trade', {
      to: collector,
      isSeller: true,
      isFixedPrice: 1,
      sellerCabinetIds: [card?.cabinetId],
      buyerPay,
      negociationId,
    })
  const { negociationId } = await propose(15_800)
  await openPlan(page, sandbox, negociationId)
  await choose('余额支付')
  // The plan came by an event that is not repeated, so the page has to keep it across the reload.
  await page.reload()
  await choose('余额支付')
  // The page still shows 158 yuan while the backend already has 1,200.
  await propose(120_000, negociationId)
  await tap('确认订单')
  // The dialog names the old price, 15,800 hundredths. Confirming it must lead to the new amount,
  // and the empty list below shows that no payment was sent.
  await page.getByRole('alertdialog', { name: '余额支付 ￥158.00' }).waitFor()
  await answer('确定')
  await page.getByText('应付金额已变为 ￥1,200.00').waitFor()
  expect(await bodies(sandbox, '/order/pay')).toEqual([])

  // After the reload, the page finds the order by its number.
  await page.reload()
  await choose('余额支付')
  await tap('立即支付')
  // Now the dialog asks for the new amount, and this confirmation does pay.
  await page.getByRole('alertdialog', { name: '余额支付 ￥1,200.00' }).waitFor()
  await answer('确定')
  await page.getByText('支付成功').waitFor()
  await page.waitForURL(/orderDetail/)
})

walk(
  'a changed wallet payment needs another confirmation: for the full amount, a part of it, and several orders',
  async ({ page, sandbox }) => {
    await signIn(page, broker)
    const { choose, tap, answer } = actionsOn(page)
    const cards = cardsOf(seller).filter(({ type, status }) => type === 0 && !status)
    // The first argument is the position in the seller's free cards, so that the two plans below
    // use different cards.
    const propose = (card: number, buyerPay: number, negociationId = 0) =>
      sandbox.act<{ negociationId: number }>(seller, 'propose trade', {
        to: broker,
        isSeller: true,
        isFixedPrice: 1,
        sellerCabinetIds: [cards[card]?.cabinetId],
        buyerPay,
        negociationId,
      })
    const channels = top(page).getByRole('radiogroup', { name: '支付方式' })

    const covered = await propose(0, 15_800)
    await openPlan(page, sandbox, covered.negociationId, broker)
    await choose('自提')
    // The balance covers the whole price, so there is no payment method to choose.
    expect(await channels.count()).toBe(0)
    await propose(0, 120_000, covered.negociationId)
    await tap('确认订单')
    await page.getByRole('alertdialog', { name: '余额支付 ￥158.00' }).waitFor()
    await answer('确定')
    await page.getByText('余额抵扣已变为 ￥1,200.00').waitFor()
    expect(await bodies(sandbox, '/order/pay')).toEqual([])
    // The new amount has been shown, and this tap pays it without a further dialog.
    await tap('立即支付')
    await page.waitForURL(/orderDetail/)

    // The wallet still has 1,400 yuan.
    const dear = await propose(1, 200_000)
    await openPlan(page, sandbox, dear.negociationId, broker)
    await choose('自提')
    await channels.getByText('余额支付(余额不足)').waitFor()
    // The price rises from 2,000 to 2,100 yuan. The wallet still gives 1,400, so the part to be
    // paid otherwise grows from 600 to 700.
    await propose(1, 210_000, dear.negociationId)
    await tap('确认订单')
    // The wallet's part has not changed and the dialog looks right. The app must nevertheless
    // notice that the remainder has.
    await page.getByRole('alertdialog', { name: '余额支付 ￥1,400.00' }).waitFor()
    await answer('确定')
    await page.getByText('应付金额已变为 ￥700.00').waitFor()
    // The single request is from the first plan, so the second one has sent none.
    expect(await bodies(sandbox, '/order/pay')).toHaveLength(1)

    for (const auctionItemId of [500007, 500008]) {
      // The broker has to bid before the seller ends the auction, otherwise there would be no win
      // to pay.
      await sandbox.act(broker, 'bid', { auctionItemId, price: 300 })
      await sandbox.act(seller, 'end', { auctionItemId })
    }
    await page.evaluate(() => void openPage('/pages/my/myOrder/index', { type: 2, current: 1 }))
    await top(page).getByRole('checkbox', { name: '全选' }).tap()
    await top(page)
      .getByRole('button', { name: /^竞价合并支付/ })
      .tap()
    await top(page).getByText('-￥216.00').waitFor()
    // This time the shipping fee changes instead of a price. The deduction goes from 216 to 222
    // yuan, after the first amount was already on the screen.
    await sandbox.act(broker, 'configure', { ship_fee: 1800 })
    await tap('立即支付')
    await answer('确定')
    await page.getByText('余额抵扣已变为 ￥222.00').waitFor()
  },
)

walk('an agreed trade becomes a single order although the reply is lost, and is paid', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  await openPlan(page, sandbox, 1)
  await choose('自提')
  // The order is created but the app does not learn its number. It has to find the order instead
  // of submitting the plan again.
  await sandbox.fault({ path: '/api/v2/order/submit', lost: true })
  await tap('确认订单')
  await answer('确定')
  await answer('支付')
  await page.waitForURL(/orderDetail/)
  expect(await bodies(sandbox, 'order/submit')).toHaveLength(1)

  // The second plan starts with storage in the warehouse, and its payment ends in a dialog that
  // leads to the cards instead of the order.
  await openPlan(page, sandbox, 2)
  await top(page).getByText('寄存(中转仓)').waitFor()
  await tap('确认订单')
  await answer('确定')
  await answer('支付')
  await page.getByRole('dialog', { name: '支付成功' }).getByRole('button', { name: '查看商品' }).tap()
  await page.waitForURL(/transferCardCabinet/)
})

walk('an agreed trade without an order can be paid with a balance topped up on the other phone', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { choose, tap, answer } = actionsOn(page)
  for (const negociationId of [1, 2]) {
    await openPlan(page, sandbox, negociationId)
    // Matches the wallet option with either a balance or the note that it is too low. The dot
    // stands for the bracket between them.
    const balance = top(page).getByRole('radio', { name: /余额支付.(余额不足|\d)/ })
    const before = await balance.innerText()
    // Another page covers the payment meanwhile, so the balance changes while the user is away.
    await page.evaluate(() => void openPage('/pages/protocol/index', { type: 'trade' }))
    await page.waitForURL(/protocol/)
    const topUp = { amount: 10_000_000, payChannel: 'ALIPAY' }
    const { buyerPayUrl } = await ask<{ buyerPayUrl: string }>(sandbox, 'rechargeSubmit', topUp)
    // Completes the top-up outside the app, as if it were done on another phone.
    await fetch(buyerPayUrl, { method: 'POST' })
    await page.goBack()
    // The old text must disappear after the return, without a reload. Choosing the wallet earlier
    // could still meet the old balance.
    await balance.filter({ hasNotText: before }).waitFor()
    await choose('余额支付')
    await tap('确认订单')
    await answer('确定')
    // The two plans end differently: the first on its order page, the second in a dialog.
    if (negociationId === 1) await page.waitForURL(/orderDetail/)
    else await page.getByRole('dialog', { name: '支付成功' }).waitFor()
  }
})

walk('a user who leaves while an order is being created is told about the payment, and can open it', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { tap, answer } = actionsOn(page)
  await openPlan(page, sandbox, 1)
  // The delay leaves time to go back while the order is being created.
  await sandbox.fault({ path: '/api/v2/order/submit', delay: 1000 })
  await tap('确认订单')
  await answer('确定')
  // Wait for the request: leaving earlier would create no order.
  await expect.poll(() => sandbox.requests('order/submit')).toHaveLength(1)
  await page.goBack()
  await page.getByRole('alertdialog', { name: '交易已达成' }).waitFor()
  await answer('去支付')
  await top(page).getByRole('button', { name: '立即支付' }).waitFor()
  // The order exists once, and no payment was sent: the user has merely opened the payment page.
  expect([(await bodies(sandbox, 'order/submit')).length, (await bodies(sandbox, '/order/pay')).length]).toEqual([1, 0])
})

walk('orders that are closed during their payment are named, with a link to customer service', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { tap, answer } = actionsOn(page)
  const [alone, paid, closed] = (await findWins(sandbox, 35, 60, 860)).map(({ orderNo }) => orderNo)
  const question = page.getByRole('alertdialog', { name: '订单已关闭' })
  // The default stands in for an undefined order number, which destructuring a list may give.
  const pay = async (closing = '') => {
    await tap('立即支付')
    await answer('确定')
    const cashier = page.getByRole('alertdialog').getByRole('button', { name: '支付', exact: true })
    // The payment must have begun before the order is cancelled. An earlier cancellation would
    // test a payment that is refused from the start.
    await cashier.waitFor()
    await sandbox.act(collector, 'cancel order', { orderNo: closing })
    await cashier.tap()
  }
  await page.evaluate((orderNo) => void openPage('/pages/order/creatOrder/index', { orderNo }), alone)
  await pay(alone)
  await question.getByRole('button', { name: '联系客服' }).tap()
  await page.getByPlaceholder('请输入您的问题').waitFor()
  await page.goBack()

  // The order numbers travel in the address as one text, separated by commas.
  await page.evaluate((orderNos) => void openPage('/pages/order/payOrderList/index', { orderNos }), [paid, closed].join())
  await pay(closed)
  await answer('支付完成')
  // One order was paid and the other closed during the same payment, so the message has to name
  // both with their own result.
  await question.getByText(`订单${paid}已支付，订单${closed}在支付期间已关闭`).waitFor()
  await answer('知道了')
  await page.waitForURL(/myOrder\/index\?type=2&current=2/)
})

walk('an order that was paid elsewhere is removed from a combined payment, and the others are paid', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const { tap, answer } = actionsOn(page)
  // The first order, because the payment page takes the data for all orders from it.
  const [{ orderNo: settled = '' } = {}] = await ask<{ orders: OrderInfo[] }>(sandbox, 'auction/list', {
    status: [1],
    pageNumber: 1,
    pageSize: 1,
  }).then(({ orders }) => orders)
  await page.evaluate(() => void openPage('/pages/my/myOrder/index', { type: 2, current: 1 }))
  await top(page).getByRole('checkbox', { name: '全选' }).tap()
  await top(page)
    .getByRole('button', { name: /^竞价合并支付/ })
    .tap()
  // Wait until the payment page has loaded its orders. If the order were paid sooner, it might not
  // be on the page at all.
  await top(page).getByText('订单编号').first().waitFor()
  await sandbox.act(collector, 'pay order', { orderNo: settled })
  await tap('立即支付')
  await answer('确定')
  // The first attempt removes the settled order and pays nothing. The user has to start the
  // payment again for the rest.
  await top(page).getByText(`订单编号 ${settled}`).waitFor({ state: 'detached' })
  await tap('立即支付')
  await answer('支付')
  await answer('支付完成')
  await page.waitForURL(/myOrder\/index\?type=2&current=2/)
  // Takes the first request with isOnlyCalc 0. Twenty orders were ticked and one was settled, so
  // it must contain 19, which also shows that no payment went out before the removal.
  const [last] = (await bodies(sandbox, 'batchPayOrder')).filter((body) => (body as { isOnlyCalc: number }).isOnlyCalc === 0) as {
    orderNos: string[]
  }[]
  expect([last?.orderNos.length, last?.orderNos.includes(settled)]).toEqual([19, false])
})
