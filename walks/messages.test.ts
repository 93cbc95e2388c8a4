/*
 * Drives the chat list of a signed-in collector in a real page while other accounts act through
 * the sandbox, so the changes they cause have to reach the open list without a reload. One walk
 * follows the order and unread count of a chat, the other swipes a chat away on one phone and
 * watches a second phone of the same account. Both first wait for a known chat, because actions
 * and absence checks mean little on a list that is still loading.
 */
import { broker, collector, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a new message moves its chat to the top with an unread count, until everything is marked as read', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
  const chats = top(page).getByRole('article')
  await chats.filter({ hasText: '周经纪' }).waitFor()
  await sandbox.act(broker, 'write', { to: collector, text: '今晚上新' })
  // The unread count precedes the name in the row's text, and [^]* also spans line breaks. After
  // clearing, the pattern below is anchored at the name, so a remaining count would fail it.
  await expect.poll(() => chats.first().innerText()).toMatch(/1\s+周经纪[^]*今晚上新/)

  await page.getByRole('button', { name: '清除未读' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect.poll(() => chats.first().innerText()).toMatch(/^周经纪/)
})

walk('a deleted chat disappears on both phones of the account, with its trade plan', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  const chatsOn = async (phone: typeof page) => {
    await phone.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: /^消息/ }).tap()
    await top(phone).getByRole('article').filter({ hasText: '周经纪' }).waitFor()
    return top(phone).getByRole('article').filter({ hasText: '晨光卡社' })
  }
  for (const phone of [page, other]) await signIn(phone, collector)
  const [here, there] = [await chatsOn(page), await chatsOn(other)]
  await sandbox.act(seller, 'propose trade', { to: collector, isSeller: true, sellerCabinetIds: [], buyerCabinetIds: [] })
  await there.getByText('对方提交了交易方案').waitFor()
  await here.getByText('对方提交了交易方案').waitFor()

  const box = await here.boundingBox()
  if (!box) throw new Error('The chat is not on the screen')
  const finger = await page.context().newCDPSession(page)
  // Positions are relative to the row, 30 pixels below its top edge. Going from 300 to 120 drags
  // it 180 pixels to the left, which uncovers the delete button.
  const at = (x: number) => [{ x: box.x + x, y: box.y + 30 }]
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(300) })
  for (const x of [280, 200, 120]) await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(x) })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await here.getByRole('button', { name: '删除消息' }).tap()
  await here.waitFor({ state: 'detached' })
  await there.waitFor({ state: 'detached' })
  expect(await sandbox.requests('delNegociation')).toHaveLength(1)
  await other.reload()
  expect(await (await chatsOn(other)).count()).toBe(0)
})
