/*
 * Drives the lists of auctions and of listed cards while their content changes: other users bid,
 * rows load under a finger, a poster is shared and a card is deleted. `sandbox.act` plays the
 * other users, `sandbox.fault` delays a reply, and `sandbox.requests` tells what the app has sent.
 * The walks wait for visible texts after such a change, so a step that sets up a state has to come
 * before the one that alters it.
 */
import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk(
  'a bidder finds the auction among the running ones, and after its end among the ended ones with a payment button',
  async ({ page, sandbox }) => {
    await signIn(page, collector)
    await page.evaluate(() => void openPage('/pages/auction/bidding/index'))
    // Panels of other tabs can stay in the document while hidden, so the rows are limited to the
    // visible panel.
    const rows = top(page).locator('[role=tabpanel]:visible').getByRole('article')
    const leading = rows.filter({ hasText: '我的出价' }).first()
    await leading.waitFor()

    // Other users bid and auctions end while the list is open.
    const won = rows.filter({ hasText: '16/75' })
    const lost = rows.filter({ hasText: '塔德奥' })
    await lost.getByText('您领先').waitFor()
    // The bid of 300 has to turn `lost` from 您领先 to 已被超过, which is why the lead was awaited first.
    // The removed auction has to appear as 已下架 among the ended ones.
    await sandbox.act(seller, 'bid', { auctionItemId: 500028, price: 300 })
    await sandbox.act(seller, 'end', { auctionItemId: 500004 })
    await sandbox.act(seller, 'end', { auctionItemId: 500016, remove: true })
    await lost.getByText('已被超过').waitFor()
    await won.getByText('您已中标').waitFor()

    await top(page).getByRole('tab', { name: '已结束' }).tap()
    const ended = top(page).getByRole('tabpanel', { name: '已结束' })
    await ended.getByRole('article').filter({ hasText: '16/75' }).getByText('您已中标').waitFor()
    await ended.getByText('已下架').waitFor()
    // The count is part of the name, so other auctions in the sandbox's data can break this tap.
    await top(page).getByRole('button', { name: '去支付(27)单' }).tap()
    await top(page)
      .getByRole('tab', { name: /待付款/, selected: true })
      .waitFor()
  },
)

walk('a swipe that begins on loading rows ends properly after the rows have been replaced', async ({ page, sandbox }) => {
  // Playwright's `touchscreen` can only tap. A drag with separate start, moves and end needs the
  // browser's debugging protocol, which exists in Chromium.
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] })
  await signIn(page, collector)
  for (const [path, shown] of [
    [[200, 300, 200, 500], '进行中'],
    [[300, 400, 60, 400], '已结束'],
  ] as const) {
    // The delay keeps the loading rows on the screen until the finger is down. It counts for one
    // request, so each round sets it again.
    await sandbox.fault({ path: '/api/v2/auction/list', delay: 1500, times: 1 })
    await page.evaluate(() => openPage('/pages/auction/bidding/index'))
    await top(page).getByRole('status', { name: '正在加载...' }).first().waitFor()
    // Wait for the end of the transition: before, a touch near the edge would swipe the whole page back.
    await expect.poll(async () => (await top(page).boundingBox())?.x).toBe(0)
    const [x, y, toX, toY] = path
    await touch('touchStart', x, y)
    // Ten even steps: on the second path, step 5 is at x = 300 - 240 * 5 / 10 = 180 and y = 400.
    for (let step = 1; step <= 10; step++) await touch('touchMove', x + ((toX - x) * step) / 10, y + ((toY - y) * step) / 10)
    const rows = top(page).getByRole('tabpanel', { name: '进行中', includeHidden: true })
    // The finger lifts after the real rows have arrived. Touch events still go to the element
    // where the touch began, even if it has left the document, so its former parents don't hear of
    // the end.
    await rows.getByRole('article', { includeHidden: true }).first().waitFor({ state: 'attached' })
    await touch('touchEnd')
    await top(page).getByRole('tab', { name: shown, selected: true }).waitFor()
    const list = top(page).getByRole('tabpanel', { name: shown })
    await list.getByRole('article').first().waitFor()
    // After the downward pull of 200 pixels, the list must be back at the top and not stay where
    // the finger left it.
    await expect.poll(async () => (await list.getByRole('feed').boundingBox())?.y).toBeLessThan(110)
    await page.goBack()
  }
})

walk('a poster of chosen cards can be opened by anybody through its link', async ({ page, openPhone }) => {
  await signIn(page, collector)
  const shared = [1, 2].map((n) => ({
    auctionItemId: 500_000 + n,
    img: `/static/image/tips3.png?${n}`,
    title: `100% & <b>#${n}</b>`,
    price: 12.5,
    lastBidPrice: '99',
  }))
  // The cards reach the poster page through an event, so the result of `openPage` is awaited here.
  await page.evaluate(
    async (rows) => (await openPage('/pages/my/sendAuction/posterShare'))?.emit('shareItems', { data: JSON.stringify(rows) }),
    shared,
  )
  await top(page).getByText('100% & <b>#2</b>').waitFor()
  await top(page).getByRole('button', { name: '下一张' }).tap()
  await top(page).getByRole('radio', { name: '模板2', checked: true }).waitFor()
  await top(page).getByRole('button', { name: '分享' }).tap()
  const link = (await page.getByText(/^https?:.*auctionCardsShare/).innerText()).trim()

  const friend = await openPhone()
  await friend.goto(link)
  await friend.getByText('100% & <b>#1</b>').waitFor()
  expect(await friend.title()).toBe('林远')
  const stored = new URL(link).searchParams.get('data') ?? ''
  // The link's `data` parameter is the address of a stored file. Decoded as UTF-8, its text would
  // have a zero character between the letters, and this check would pass without proving anything.
  expect(new TextDecoder('utf-16le').decode(await (await fetch(stored)).arrayBuffer())).not.toContain('lastBidPrice')
})

walk('the user takes down a listed card and deletes it', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => void openPage('/pages/appHome/CardDetail', { item: { offerId: 800_007 } }))
  await top(page).getByRole('button', { name: '管理' }).tap()
  await page.getByRole('button', { name: '下架' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await top(page).getByRole('button', { name: '已下架' }).waitFor()
  await page.evaluate(() => void openPage('/pages/my/sendAuction/index'))
  // Matches nothing while `data-moving` is set, so the steps below wait until the change of tabs
  // has come to rest.
  const shown = top(page).locator('.pages:not([data-moving]) > .current')
  await shown
    .getByText(/^议价次数/)
    .first()
    .waitFor()
  await shown.getByRole('tab', { name: '未上架' }).tap()
  await shown.getByRole('button', { name: '删除卡片' }).tap()
  await shown.getByRole('checkbox').tap()
  await shown.getByRole('button', { name: '确认' }).tap()
  await page.getByText('删除成功').waitFor()
  expect((await sandbox.requests('/api/v2/cabinet/deleteItems')).map(({ body }) => body)).toEqual([{ cabinetIds: [600_007] }])
})
