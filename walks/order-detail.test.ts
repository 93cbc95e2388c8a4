/*
 * Plays the buyer and the seller of one order on two phones and checks that a step on one side
 * changes the heading on the other. A common helper signs a user in, opens the order and returns
 * short actions bound to that phone, so a walk reads as a dialogue between two sides. Waiting for
 * a heading is also what keeps the phones in step: the next action starts after the previous one
 * has arrived. Requests are counted at the end where a repeated or missing one would not show on
 * the screen.
 */
import type { Page } from 'playwright-core'
import { captchaText, collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/** A sale that is paid but not shipped, to be sent by mail. */
const paidSale = '2026010002'
/**
 * An exchange in which neither side has shipped yet.
 */
const paidExchange = '2026010012'

type DetailPage = `/pages/order/orderDetail/${'index' | 'QuotationOrderDetail'}`

/**
 * Signs in and opens an order through the app's global openPage, which has to exist before it can
 * be called. The returned page is a locator for the top page, while answer searches the whole
 * phone for the dialog.
 */
async function openOrder(phone: Page, userId: number, orderNo = paidSale, path: DetailPage = '/pages/order/orderDetail/index') {
  await signIn(phone, userId)
  await phone.waitForFunction(() => 'openPage' in globalThis)
  // With void, the call does not wait for the result of openPage. The headings show when the page
  // is ready.
  await phone.evaluate(([target, number]) => void openPage(target, { orderNo: number }), [path, orderNo] as const)
  const page = top(phone)
  return {
    page,
    tap: (name: string) => page.getByRole('button', { name, exact: true }).tap(),
    says: (title: string) => page.getByRole('heading', { name: title, exact: true }).waitFor(),
    /** Taps a button in a dialog. */
    answer: (name: string) => phone.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap(),
  }
}

walk('both sides complete a paid sale: it is shipped, received and rated', async ({ page: phone, openPhone, sandbox }) => {
  const buyer = await openOrder(phone, collector)
  const shop = await openOrder(await openPhone(), seller)
  await buyer.says('等待卖家发货')

  await shop.tap('去发货')
  // The first confirmation is sent with an empty form on purpose and has to end in a message about
  // the tracking number.
  await shop.tap('确认')
  await shop.page.getByText('请填写快递单号').waitFor()
  await shop.page.getByLabel('快递单号').fill('SF1400088213')
  await shop.page.getByRole('button', { name: /快递公司/ }).tap()
  // The list of carriers is looked up on the whole phone, because page() leads from the locator
  // back to the browser page.
  await shop.page.page().getByRole('button', { name: '顺丰速运' }).tap()
  await shop.tap('确认')
  await shop.says('等待买家收货')

  await buyer.says('等待买家收货')
  await buyer.page.getByRole('button', { name: /已揽收/ }).tap()
  await buyer.page.getByRole('dialog', { name: '物流信息' }).getByText('SF1400088213').waitFor()
  await buyer.tap('关闭')
  // The reply to the confirmation is lost.
  await sandbox.fault({ path: '/api/v2/order/confirmReceipt', lost: true, times: 1 })
  // The backend has the confirmation although the app gets no reply, so the app has to find out
  // the new status itself. The count below proves that it does not confirm twice.
  await buyer.tap('确认收货')
  await buyer.answer('确定')
  for (const side of [buyer, shop]) {
    await side.says('交易完成待评价')
    await side.tap('待评价')
    await side.page.getByRole('checkbox', { name: '沟通顺畅' }).tap()
    await side.tap('提交')
    await side.says('交易已完成')
  }
  expect(await sandbox.requests('confirmReceipt')).toHaveLength(1)
  // Both sides send the same vote. Five stars are sent although the walk picks none.
  const vote = { orderNo: paidSale, voteStar: 5, comment: '', impressList: [4] }
  expect((await sandbox.requests('order/vote')).map(({ body }) => body)).toEqual([vote, vote])
})

walk(
  'the buyer can withdraw a cancellation, and the seller can accept it; a captcha does not cancel the order',
  async ({ page: phone, openPhone, sandbox }) => {
    const buyer = await openOrder(phone, collector)
    const shop = await openOrder(await openPhone(), seller)
    const cancel = async () => {
      await buyer.tap('更多')
      await phone.getByRole('button', { name: '取消订单' }).tap()
      await buyer.answer('确定')
    }
    // The first attempt to cancel is answered with code 429, which brings up the captcha. Solving
    // it must leave the order as it was, so the buyer has to ask again.
    await sandbox.fault({ path: '/api/v2/order/cancel', resultCode: 429, message: '操作太频繁', times: 1 })
    await cancel()
    const captcha = phone.getByRole('dialog', { name: '请输入验证码' })
    await captcha.getByRole('textbox').fill(captchaText)
    await captcha.getByRole('button', { name: '提交' }).tap()
    await captcha.waitFor({ state: 'detached' })
    await buyer.says('等待卖家发货')

    // The seller opens the shipping form before the buyer cancels, so that the cancellation meets
    // a form already in use.
    await shop.tap('去发货')
    await shop.page.getByLabel('快递单号').waitFor()
    await cancel()
    await buyer.says('我方申请取消订单，等待对方同意')
    // The buyer withdraws the request, and the order returns to its earlier status. The second
    // request below is the one that the seller accepts.
    await buyer.tap('取消申请')
    await buyer.says('等待卖家发货')
    await cancel()
    await buyer.says('我方申请取消订单，等待对方同意')
    // The open shipping form shows the cancellation at once.
    await shop.page.getByRole('alert').filter({ hasText: '对方申请取消订单，等待我方同意' }).getByRole('button', { name: '查看订单' }).tap()
    await shop.says('对方申请取消订单，等待我方同意')
    await shop.tap('同意退款')
    await shop.says('交易已取消')
    await buyer.says('交易已取消')
    // Both answers use the same request: first the buyer's withdrawal with 3, then the seller's
    // consent with 5.
    expect((await sandbox.requests('cancelReply')).map(({ body }) => body)).toEqual(
      [3, 5].map((replyType) => ({ orderNo: paidSale, replyType })),
    )
  },
)

walk('a jersey is handed over in person with a code that only the buyer sees', async ({ page: phone, openPhone }) => {
  const jersey = '2026010019'
  const buyer = await openOrder(phone, collector, jersey, '/pages/order/orderDetail/QuotationOrderDetail')
  const shop = await openOrder(await openPhone(), seller, jersey, '/pages/order/orderDetail/QuotationOrderDetail')
  await buyer.tap('获取自提码')
  // The code is read from the buyer's screen, the one place where this walk can get it.
  const code = await buyer.page.getByRole('dialog', { name: '您获得自提码' }).getByRole('paragraph').innerText()

  await shop.tap('录入对方自提码')
  const field = shop.page.getByLabel('自提码', { exact: true })
  // A wrong code comes first and must leave the form open for the right one. The message to expect
  // is chosen by comparing with the real code.
  for (const entered of ['000000', code]) {
    await field.fill(entered)
    await shop.tap('确定')
    await shop.page
      .page()
      .getByText(entered === code ? '自提成功' : '自提码不正确')
      .waitFor()
  }
  await shop.says('交易完成待评价')
})

walk('in an exchange, every step waits for both sides, and each ships to the other', async ({ page: phone, openPhone, sandbox }) => {
  const buyer = await openOrder(phone, collector, paidExchange)
  const shop = await openOrder(await openPhone(), seller, paidExchange)
  await buyer.says('等待双方发货')
  // One shipment is not enough to move on. The two sides now see opposite headings: the seller
  // waits for the buyer, and the buyer is asked to ship.
  await sandbox.act(seller, 'ship order', { orderNo: paidExchange })
  await shop.says('等待对方发货')
  await buyer.says('等待我方发货')
  await buyer.tap('去发货')
  // In an exchange the buyer ships as well, and the form names the seller as the recipient. The
  // walk leaves the form without sending it and ships through the sandbox instead.
  await buyer.page.getByText('晨光卡社 13800000002').waitFor()
  await phone.goBack()

  await sandbox.act(collector, 'ship order', { orderNo: paidExchange })
  await shop.says('等待双方收货')
  // Receipt works like shipping: after the buyer's confirmation, the order stays open until the
  // seller confirms too.
  await buyer.tap('确认收货')
  await buyer.answer('确定')
  await buyer.says('等待对方收货')
  await shop.says('等待我方收货')
  await shop.tap('确认收货')
  await shop.answer('确定')
  await Promise.all([buyer, shop].map((side) => side.says('交易完成待评价')))
})
