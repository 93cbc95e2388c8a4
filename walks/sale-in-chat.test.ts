/*
 * Plays both sides of a trade on two phones. openChat signs one phone in, opens a chat and returns
 * helpers bound to that phone, and the walks alternate between the two sets of helpers. After most
 * steps both chats are read before the next step, so an action never starts before the other side
 * has seen the last one. The steps build on one another: each needs the state of the trade that
 * the one before it left.
 */
import type { Page } from 'playwright-core'
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

/** The player on one of the seller's cards, which is for sale and exchange. */
const soldCard = 'Emil Larsen'

/** Signs in and opens a chat the way people do: by its row on a tab. */
async function openChat(phone: Page, userId: number, tab: string, name: string) {
  await signIn(phone, userId)
  // The tab's name only has to begin with the given word, so further text in the button does no
  // harm.
  await phone
    .getByRole('navigation', { name: '主导航' })
    .getByRole('button', { name: new RegExp(`^${tab}`) })
    .tap()
  await top(phone).getByRole('button', { name }).first().tap()
  const log = top(phone).getByRole('log')
  await log.waitFor()
  return {
    phone,
    // Exact names keep "确认" apart from "确认方案", "确认订单" and "确认收货".
    tap: (button: string) => top(phone).getByRole('button', { name: button, exact: true }).first().tap(),
    /** In a sheet or dialog over the page. */
    choose: (button: string) => phone.getByRole('button', { name: button, exact: true }).tap(),
    /** Waits until the newest message in the opened chat says this, with line breaks read as spaces. */
    reads: (text: string) =>
      expect.poll(async () => (await log.locator('.message-row').first().innerText()).replace(/\s+/g, ' ')).toContain(text),
    /** The newest message about the card that says this. */
    card: (text: string) => log.locator('[data-card]').filter({ hasText: soldCard }).getByText(text, { exact: true }).first(),
    /** Sends a card of the own cabinet. */
    async sendCard() {
      await top(phone).getByRole('button', { name: '发送卡片' }).tap()
      await top(phone).getByRole('tab', { name: '可购买' }).tap()
      await top(phone).getByRole('article').filter({ hasText: soldCard }).getByRole('button', { name: '发送' }).tap()
    },
  }
}

/**
 * The text of the sent card as reads sees it, with all white space shrunk to single spaces. It is
 * the same for sender and receiver.
 */
const sentCard = `${soldCard} 银折 交换/购买 ￥405.00 晨光卡社`

walk('a complete sale in the chat: both sides see every step there, and open the next one from it', async ({ page, openPhone }) => {
  const shop = await openChat(await openPhone(), seller, '消息', '林远')
  const buyer = await openChat(page, collector, '消息', '晨光卡社')
  // The buyer's text comes first. Each text is only a part of the newest message, and both phones
  // are polled at the same time.
  const bothRead = (buyerReads: string, shopReads: string) => Promise.all([buyer.reads(buyerReads), shop.reads(shopReads)])

  await shop.sendCard()
  await bothRead(sentCard, sentCard)

  await buyer.card('交换/购买').tap()
  await buyer.tap('我想要')
  await buyer.tap('发送卡片')
  await bothRead('我想要 ￥405.00', '对方想要 ￥405.00')

  // Only an exchange that was proposed can be switched to a purchase.
  await buyer.tap('换卡')
  await top(page).getByRole('button', { name: '挑选卡片' }).last().tap()
  await top(page).getByRole('checkbox').first().tap()
  await buyer.tap('确认')
  await buyer.tap('确认方案')
  await buyer.tap('提出交易请求')
  await buyer.choose('我已阅读并同意')
  await bothRead('我提交了交易方案', '对方提交了交易方案')
  // With an exchange already proposed, the same button now asks to withdraw it. Confirming is what
  // sends the withdrawal that both sides read next.
  await buyer.tap('换卡')
  await buyer.choose('确定')
  await bothRead('我已撤回交易方案', '对方撤回了交易方案')
  await buyer.tap('挑选卡片')
  await top(page).getByRole('article').filter({ hasText: soldCard }).getByRole('checkbox').tap()
  await buyer.tap('确认')
  // The purchase starts at the card's own price, ￥405.00, which the seller then lowers to ￥400.00.
  await bothRead('￥405.00 我提交了交易方案', '￥405.00 对方提交了交易方案')

  await shop.card('对方提交了交易方案').tap()
  await shop.tap('修改价格')
  await shop.phone.getByLabel('价格', { exact: true }).fill('400')
  await shop.tap('确定')
  await shop.tap('确认')
  await bothRead('￥400.00 对方修改了交易方案', '￥400.00 我修改了交易方案')

  await buyer.tap('立即购买')
  await buyer.tap('确认订单')
  await buyer.choose('确定')
  // Leaves the bank's page without paying.
  await page.getByRole('button', { name: '支付', exact: true }).waitFor()
  // The wait before this makes sure that the payment page has opened. Otherwise going back would
  // leave a different page.
  await page.goBack()
  // The buyer answers that nothing was paid, so the order stays open and can be paid from the chat
  // later.
  await buyer.choose('未支付')
  await buyer.tap('取消')
  await top(page).getByRole('heading', { name: '等待买家付款' }).waitFor()
  await page.goBack()
  await bothRead('交易方案已确认 去付款', '交易方案已确认')
  // card() finds a message by its text within the messages about this card, and takes the newest
  // one, because the log lists the newest first.
  await shop.card('交易方案已确认').tap()
  await shop.tap('提醒对方付款')
  await shop.phone.goBack()
  await bothRead('对方提醒你付款', '已提醒对方付款')

  await buyer.card('去付款').tap()
  await buyer.tap('去付款')
  await top(page).getByRole('radio', { name: '快递邮寄' }).tap()
  // Paying from the balance needs no bank page, so the order moves on to waiting for shipment
  // right after the confirmation.
  await top(page).getByRole('radio', { name: '余额支付' }).tap()
  await buyer.tap('立即支付')
  await buyer.choose('确定')
  await top(page).getByRole('heading', { name: '等待卖家发货' }).waitFor()
  await page.goBack()
  await bothRead('我已付款，等待对方发货 提醒对方发货', '对方已付款，等待您发货 去发货')

  await buyer.card('提醒对方发货').tap()
  await buyer.tap('提醒对方发货')
  // Only the seller's chat is read here, because the buyer is still on the order page.
  await shop.reads('对方提醒你发货')
  await buyer.tap('更多')
  await buyer.choose('修改地址')
  await buyer.tap('添加收货地址')
  await top(page).getByLabel('联系人').fill('晚风')
  await top(page).getByLabel('手机号码').fill('13800000009')
  await buyer.tap('定位')
  await buyer.choose('允许')
  await buyer.choose('北京市东城区王府井大街1号')
  await buyer.tap('保存')
  // No goBack is needed: saving the address already leads the buyer back to the chat. The change
  // is only a request until the seller agrees.
  await bothRead('我申请修改收货地址 取消申请', '对方申请修改收货地址 去处理')
  await shop.card('去处理').tap()
  await shop.tap('同意')
  await bothRead('地址已修改', '已同意对方修改地址')

  await shop.card('去发货').tap()
  await shop.tap('去发货')
  // The agreed address must be the one on the seller's shipping form.
  await top(shop.phone).getByText('北京市东城区王府井大街1号').waitFor()
  await top(shop.phone).getByLabel('快递单号').fill('SF1400088213')
  await top(shop.phone)
    .getByRole('button', { name: /快递公司/ })
    .tap()
  await shop.choose('顺丰速运')
  await shop.tap('确认')
  await top(shop.phone).getByRole('heading', { name: '等待买家收货' }).waitFor()
  await shop.phone.goBack()
  await bothRead('对方已发货，等待您收货 已发货', '我已发货，等待对方收货 已发货')

  await buyer.card('确认收货').tap()
  await buyer.tap('确认收货')
  await buyer.choose('确定')
  await top(page).getByRole('heading', { name: '交易完成待评价' }).waitFor()
  await page.goBack()
  await bothRead('我已确认收货 已收货', '对方已确认收货 已收货')

  // The seller rates first and the buyer second. Each side's own card must change to "已评价" after
  // its rating.
  for (const side of [shop, buyer]) {
    await side.card('去评价').tap()
    await side.tap('待评价')
    await side.tap('提交')
    await top(side.phone).getByRole('heading', { name: '交易已完成' }).waitFor()
    await side.phone.goBack()
    await side.card('已评价').waitFor()
  }
  // The second rating adds no visible message.
  await bothRead('对方已经评价', '我已经评价')

  await page.reload()
  await buyer.reads('对方已经评价')
  // The cards of earlier steps must still show how they ended once the chat has been loaded again.
  for (const outcome of ['已收货', '已发货']) await buyer.card(outcome).waitFor()
})

walk('a card sent to a group appears in its chat on both phones, also after a reload', async ({ page, openPhone }) => {
  const member = await openChat(page, collector, '社群', '新秀签字研究所')
  const shop = await openChat(await openPhone(), seller, '社群', '新秀签字研究所')
  await shop.sendCard()
  for (const side of [shop, member]) await side.reads(sentCard)
  // Both phones load the chat anew, so the card must come from stored messages and not from what
  // the pages held in memory.
  await Promise.all([page.reload(), shop.phone.reload()])
  for (const side of [shop, member]) await side.reads(sentCard)
  await member.card('交换/购买').tap()
  await top(page).getByRole('button', { name: '我想要' }).waitFor()
})
