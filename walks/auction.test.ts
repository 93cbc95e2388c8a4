/*
 * Places bids through the keypad and its confirmation dialog, and checks what the page shows and
 * how many requests it sends. `enterAuction` opens an auction and returns the tools for it:
 * `openKeypad` comes first, then `type` enters an amount and brings up the confirmation, and
 * `confirmButton` sends the bid. Meanwhile `sandbox.act` bids or ends the auction for other users,
 * and `sandbox.fault` spoils replies or the price socket. Counting `newBid` requests shows whether
 * a bid was sent twice.
 */
import type { Page } from 'playwright-core'
import { broker, collector, seller } from '../sandbox/accounts'
import { expect, signIn, walk } from './support'

/**
 * The returned locators are looked up at each use, so they can be handed out before the dialogs
 * exist.
 */
async function enterAuction(page: Page, auctionItemId: number) {
  await page.goto(`/#/pages/auction/index?auctionItemId=${auctionItemId}`)
  await signIn(page, collector)
  const sheet = page.getByRole('dialog', { name: '出价' })
  const confirmation = page.getByRole('dialog', { name: '是否确认出价？' })
  return {
    sheet,
    confirmButton: confirmation.getByRole('button', { name: '确定' }),
    openKeypad: () => page.getByRole('button', { name: '竞价', exact: true }).tap(),
    // Needs the open keypad and stops at the confirmation. The match is exact because the sheet
    // can also have buttons for suggested amounts: the key 3 would otherwise fit ￥3 too.
    async type(amount: string) {
      for (const key of amount) await sheet.getByRole('button', { name: key, exact: true }).tap()
      await sheet.getByRole('button', { name: '竞价', exact: true }).tap()
    },
    says: (text: string) => sheet.getByText(text).first().waitFor(),
  }
}

walk('a double tap places one bid, and the price follows the bids of others', async ({ page, sandbox }) => {
  const auctionItemId = 500015
  const { sheet, confirmButton, openKeypad, type, says } = await enterAuction(page, auctionItemId)
  await openKeypad()
  await sheet.getByRole('button', { name: '竞价', exact: true }).tap()
  await page.getByText('请输入您的出价').waitFor()

  await type('100.00')
  // Both clicks happen in one piece of script, so the page can't render in between. A button that
  // is disabled by the next rendering would come too late to stop the second click.
  await confirmButton.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await says('您当前出价最高')
  await page.getByText('竞价成功，是否设置日历提醒?').waitFor()
  await page.getByRole('dialog', { name: '竞价成功' }).getByRole('button', { name: '取消' }).tap()
  // The typed amount is back at zero, ready for another bid.
  expect(await sheet.getByText('￥0', { exact: true }).isVisible()).toBe(true)
  const bids = await sandbox.requests('newBid')
  expect(bids.map(({ body }) => body)).toEqual([{ auctionItemId, newBidPrice: 100, timestamp: expect.any(Number) }])

  // The collector's limit is 100. A rival's 60 raises the price just to 65.00, and an equal 100
  // raises it to 100.00 but leaves the earlier bid ahead. A bid of 150 takes the lead at 110.00
  // and not at 150.
  for (const [userId, price, shown, standing] of [
    [seller, 60, '65.00', '您领先'],
    [broker, 100, '100.00', '您领先'],
    [seller, 150, '110.00', '已被超过'],
  ] as const) {
    await sandbox.act(userId, 'bid', { auctionItemId, price })
    await says(shown)
    await says(standing)
  }
  expect(await sheet.getByText('您当前出价最高').count(), 'the outdated note is hidden').toBe(0)

  await sandbox.act(seller, 'end', { auctionItemId })
  await sheet.getByRole('button', { name: '已结束' }).waitFor()
})

walk(
  'the end of an auction closes the open bid dialog and shows who has won, also on a phone with a slow clock',
  async ({ page, sandbox }) => {
    // The sandbox's clock runs a minute ahead, so the phone's is a minute slow. This is set before
    // the page opens, so that the countdown starts with the difference.
    await sandbox.setClock(60_000)
    const auctionItemId = 500015
    const { sheet, confirmButton, openKeypad, type, says } = await enterAuction(page, auctionItemId)
    await openKeypad()
    await type('100')
    await confirmButton.tap()
    await page.getByRole('dialog', { name: '竞价成功' }).getByRole('button', { name: '取消' }).tap()
    await type('200')
    // The second bid is left unconfirmed. Its dialog must be open before the end is set, and the
    // count of one request below shows that the 200 was not sent.
    await confirmButton.waitFor()
    await sandbox.act(seller, 'end', { auctionItemId, seconds: 2 })
    await page.getByText('竞价已结束', { exact: true }).waitFor()
    await confirmButton.waitFor({ state: 'hidden' })
    await says('您已中标')
    expect(await sheet.getByRole('timer').count(), 'the countdown is hidden').toBe(0)
    await sheet.getByRole('button', { name: '请在竞价订单中付款' }).waitFor()
    await page.getByText('请前往设置界面校准时间').first().waitFor()
    expect((await sandbox.requests('newBid')).length).toBe(1)
  },
)

walk('a quick second tap places no bid, and "back" cannot leave a bid that is being sent', async ({ page, sandbox }) => {
  const { sheet, confirmButton, openKeypad, says } = await enterAuction(page, 500015)
  await openKeypad()
  // From the sheet itself, Shift+Tab must lead to its bid button and not out of the dialog.
  await sheet.focus()
  await page.keyboard.press('Shift+Tab')
  await sheet.getByRole('button', { name: '竞价', exact: true, disabled: false }).and(page.locator(':focus')).waitFor()

  const suggested = sheet.getByRole('button', { name: '￥3', exact: true })
  await suggested.tap({ position: { x: 30, y: 38 } })
  const { x, y } = (await suggested.boundingBox()) ?? { x: 0, y: 0 }
  const finger = [x + 30, y + 38] as const
  await page.touchscreen.tap(...finger)
  // Proves that the second tap landed on the confirm button. If the layout moved the button
  // elsewhere, the empty list of bids below would say nothing about quick taps.
  expect(
    await confirmButton.evaluate((button, at) => button.contains(document.elementFromPoint(...at)), finger),
    'the confirm button is under the finger',
  ).toBe(true)
  expect(await sandbox.requests('newBid')).toEqual([])

  // Once the dialog accepts taps, one beside it must not close it while the bid is being sent.
  await confirmButton.tap({ trial: true })
  await page.touchscreen.tap(8, 300)
  // The slow reply keeps the bid on its way while the walk goes back.
  await sandbox.fault({ path: '/api/v2/auction/newBid', delay: 1500, times: 1 })
  await confirmButton.tap()
  await page.goBack()
  await page.getByRole('button', { name: '出价中…' }).waitFor()
  await says('您当前出价最高')
  expect(await sandbox.requests('newBid')).toHaveLength(1)
})

walk('a failed or unanswered bid is neither shown as a success nor sent again', async ({ page, sandbox }) => {
  const { sheet, confirmButton, openKeypad, type, says } = await enterAuction(page, 500025)
  const path = '/api/v2/auction/newBid'
  await openKeypad()

  // After result code 501, the confirmation and its amount stay on the screen, and the walk has to
  // cancel it. After code 500 below, the dialog closes by itself.
  await sandbox.fault({ path, times: 1, resultCode: 501, message: '稍后再试' })
  await type('120.50')
  await confirmButton.tap()
  await page.getByText('稍后再试').waitFor()
  expect(await page.getByText('￥120.50').first().isVisible()).toBe(true)
  await page.getByRole('dialog', { name: '是否确认出价？' }).getByRole('button', { name: '取消' }).tap()

  await sandbox.fault({ path, times: 1, resultCode: 500, message: '出价过低' })
  await type('120.50')
  await confirmButton.tap()
  await page.getByText('出价过低').waitFor()
  await confirmButton.waitFor({ state: 'hidden' })

  // A bare 502 leaves open whether the bid counted, so the page must say that it can't find the
  // bid yet, and not that it succeeded.
  await sandbox.fault({ path, times: 1, status: 502 })
  await type('7')
  await confirmButton.tap()
  await says('暂未查到这次出价')
  expect(await sheet.getByText('￥0', { exact: true }).isVisible()).toBe(true)
  // Three confirmations so far, three requests: an automatic repeat after the 502 would make four.
  expect(await sandbox.requests('newBid')).toHaveLength(3)

  // A successful bid requests its red packet, whether its reply arrives or not.
  await sandbox.fault({ path, times: 1, lost: true })
  await type('500')
  await confirmButton.tap()
  // The bid counted although its reply was lost, and the page has to find that out.
  await says('您的出价￥500.00已经生效')
  // One in total, so the three failed bids must not have requested any.
  await expect.poll(() => sandbox.requests('redpack')).toHaveLength(1)
})

walk('a new favourite offers a reminder, and a removed auction shows a message', async ({ page, sandbox }) => {
  const { sheet, openKeypad } = await enterAuction(page, 500019)
  const heart = page.getByRole('button', { name: '收藏' }).first()
  await heart.tap()
  await page.getByText('收藏成功，是否设置日历提醒?').waitFor()
  // The wait starts before the tap that causes the download, because an event that fires earlier
  // would be missed.
  const file = page.waitForEvent('download')
  await page.getByRole('button', { name: '确定' }).tap()
  expect((await file).suggestedFilename()).toMatch(/\.ics$/)

  await openKeypad()
  await sheet.waitFor()
  await sandbox.act(seller, 'end', { auctionItemId: 500019, remove: true })
  await page.getByText('很抱歉,您查看的商品已经下架').waitFor()
})

walk('a won auction no longer asks for payment after the deadline', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const auctionItemId = 500025
  await sandbox.act(collector, 'bid', { auctionItemId, price: 5000 })
  await sandbox.act(seller, 'end', { auctionItemId })
  await page.evaluate((id) => void openPage('/pages/auction/index', { auctionItemId: id }), auctionItemId)
  await page.getByRole('button', { name: '请在竞价订单中付款' }).waitFor()
  // Moves the clock on by four days. Nothing reloads the page, so the open page itself has to
  // replace the payment button.
  await sandbox.setClock(4 * 86_400_000)
  await page.getByRole('button', { name: '查看竞价订单' }).waitFor()
})

walk('a price socket that stays open but delivers nothing is replaced', async ({ page, sandbox }) => {
  const auctionItemId = 500015
  await sandbox.act(collector, 'bid', { auctionItemId, price: 100 })
  const { openKeypad, says } = await enterAuction(page, auctionItemId)
  await openKeypad()
  await says('您领先')
  await sandbox.act(seller, 'end', { auctionItemId, seconds: 100 })
  await sandbox.fault({ path: 'socket', silent: true })
  await sandbox.act(seller, 'bid', { auctionItemId, price: 200 })
  // Both waits start together because their order isn't fixed: a socket that opened during the
  // wait for the text would go unnoticed.
  await Promise.all([says('已被超过'), page.waitForEvent('websocket', (socket) => socket.url().endsWith('/socket/price'))])
})
