/*
 * Plays two users on two phones through the chat screens and checks that what one does appears on
 * the other. `enterChat` signs a phone in, opens the partner's chat from the message tab and
 * returns the locators and gestures that the walks share. Its locators are resolved again at each
 * use, so they still work after a reload. Where the screen isn't enough, the walks look deeper: at
 * the message store for the status of thirty messages, and at the socket's frames for the id of a
 * message to forward.
 */
import type { Page } from 'playwright-core'
import { broker, collector, seller } from '../sandbox/accounts'
import type { kits as Kits } from '../src/platform/im'
import { expect, signIn, top, walk } from './support'

declare global {
  var kits: typeof Kits
}

/**
 * The partner must already have an entry in the message list, and the first match is opened.
 */
async function enterChat(page: Page, userId: number, partner: string) {
  await signIn(page, userId)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '消息' }).tap()
  await top(page).getByRole('button', { name: partner }).first().tap()
  const chat = top(page)
  const field = chat.getByRole('textbox', { name: '消息' })
  return {
    chat,
    field,
    async write(text: string) {
      await field.fill(text)
      await chat.getByRole('button', { name: '发送', exact: true }).tap()
    },
    // Keeps the mouse button down until the menu is there, because an earlier release would end
    // the long press. The point lies 10 pixels inside the top left corner of the text.
    async hold(text: string) {
      const box = await chat.getByRole('log').getByText(text, { exact: true }).boundingBox()
      if (!box) throw new Error(`"${text}" is not on the screen`)
      await page.mouse.move(box.x + 10, box.y + 10)
      await page.mouse.down()
      await chat.getByRole('menu').waitFor()
      await page.mouse.up()
    },
    // Playwright refuses a locator with two matches here, so a text that is shown twice fails as
    // well.
    says: (text: string) => chat.getByRole('log').getByText(text, { exact: true }).waitFor(),
  }
}

walk('two people exchange messages and see which ones were read', async ({ page, openPhone }) => {
  const buyer = await enterChat(page, collector, '晨光卡社')
  await buyer.write('还有第二张吗？')
  await buyer.says('还有第二张吗？')
  // The shop hasn't opened the chat yet. The label has to be seen now, or its disappearance below
  // would prove nothing.
  await buyer.chat.getByText('未读').waitFor()
  const shop = await enterChat(await openPhone(), seller, '林远')
  await shop.says('还有第二张吗？')
  await buyer.chat.getByText('未读').waitFor({ state: 'detached' })
  await shop.write('有的')
  await buyer.says('有的')
  expect(await buyer.field.inputValue()).toBe('')

  // Most phone keyboards keep the last word in composition until the user types more.
  const keyboard = await page.context().newCDPSession(page)
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  // A composition goes to the element that has the focus.
  await buyer.field.tap()
  await compose('hello')
  // The send button must appear although the text is still only a composition.
  await buyer.chat.getByRole('button', { name: '发送', exact: true }).waitFor()
  await keyboard.send('Input.insertText', { text: 'hello ' })
  await compose('world')
  // "world" was never committed, yet the shop must receive "hello world" as a whole.
  await buyer.chat.getByRole('button', { name: '发送', exact: true }).tap()
  await shop.says('hello world')
  await compose('next')
  // Had the sent text stayed in the field, this would be longer than "next".
  expect(await buyer.field.inputValue()).toBe('next')
})

walk(
  'thirty messages arrive once and in order on both phones, although the connection breaks repeatedly',
  async ({ page, openPhone, sandbox }) => {
    const shopPhone = await openPhone()
    const shop = await enterChat(shopPhone, seller, '林远')
    const buyer = await enterChat(page, collector, '晨光卡社')
    const written = Array.from({ length: 30 }, (_, n) => `第 ${n + 1} 句`)
    for (const [n, text] of written.entries()) {
      // In each group of three, the first message is written right after a break, the second
      // before the fault is cleared and the third after it. The last index is 29, and 29 % 3 is 2,
      // so the loop ends without a fault.
      if (n % 3 === 0) await sandbox.fault({ path: 'socket' })
      await buyer.write(text)
      if (n % 3 === 1) await sandbox.clearFaults()
    }
    // Gives entries such as "第 1 句 sent". The prefix leaves out other messages of the chat, while
    // duplicates and a wrong order stay visible.
    const statusesOn = (phone: Page, partner: number) =>
      phone.evaluate(
        (id) => kits.$UIKitStore?.msgStore.getMsg(id).flatMap(({ body, status }) => (body.startsWith('第 ') ? [`${body} ${status}`] : [])),
        `p2p-${partner}`,
      )
    const arrived = written.map((text) => `${text} sent`)
    const expectAllOnBoth = async () => {
      // The longer timeout leaves room for reconnecting and for sending what is still waiting.
      await expect.poll(() => statusesOn(shopPhone, collector), { timeout: 20_000 }).toEqual(arrived)
      await expect.poll(() => statusesOn(page, seller)).toEqual(arrived)
    }
    await expectAllOnBoth()

    await Promise.all([page.reload(), shopPhone.reload()])
    // The chats haven't started yet after the reload.
    await buyer.write('第 31 句')
    // `expectAllOnBoth` reads this same array, so its next call expects 31 messages.
    arrived.push('第 31 句 sent')
    await shop.says('第 31 句')
    // Scroll up, because a chat loads only its latest messages at first.
    for (const phone of [page, shopPhone]) {
      // The wheel scrolls whatever is under the mouse, so the mouse has to be over the log first.
      await phone.getByRole('log').getByText('第 31 句', { exact: true }).hover()
      await phone.mouse.wheel(0, -2000)
    }
    await expectAllOnBoth()
  },
)

walk('a message can be quoted, recalled on both phones and edited again', async ({ page, openPhone, sandbox }) => {
  const buyer = await enterChat(page, collector, '晨光卡社')
  const shop = await enterChat(await openPhone(), seller, '林远')
  await shop.write('两张一起 900？')
  await buyer.says('两张一起 900？')
  await buyer.hold('两张一起 900？')
  await buyer.chat.getByRole('menuitem', { name: '回复' }).tap()
  await buyer.write('好，成交')
  await shop.says('好，成交')
  // The quoted message is a button on the other phone. What it opens is closed again before the
  // walk goes on.
  await shop.chat.getByRole('button', { name: /两张一起/ }).tap()
  await shop.chat.getByRole('button', { name: '关闭' }).tap()

  await buyer.hold('好，成交')
  await buyer.chat.getByRole('menuitem', { name: '撤回' }).tap()
  await page.getByRole('button', { name: '撤回', exact: true }).tap()
  // The recall was made on the buyer's phone, so this shows that it reached the shop's.
  await shop.chat.getByText('好，成交').waitFor({ state: 'detached' })
  await buyer.chat.getByRole('button', { name: '重新编辑' }).tap()
  expect(await buyer.field.inputValue()).toBe('好，成交')

  await sandbox.act(seller, 'write', { to: collector, text: '第', count: 3 })
  await buyer.says('第 3')
  // The chooser opens during the taps below, so the wait has to start before them.
  const chosen = page.waitForEvent('filechooser')
  // The field still holds the text that was put back for editing.
  await buyer.field.fill('')
  await buyer.chat.getByRole('button', { name: '更多功能' }).tap()
  await buyer.chat.getByRole('button', { name: '相册' }).tap()
  const picture = {
    name: 'card.png',
    mimeType: 'image/png',
    buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
  }
  await (await chosen).setFiles(picture)
  await shop.chat.getByRole('log').getByRole('button', { name: '查看图片' }).first().waitFor()
})

walk('a message can be forwarded with a comment', async ({ page }) => {
  const sent: string[] = []
  page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload))))
  // Playwright reports a socket only when it opens, so the page loads again with the listener in
  // place.
  await page.reload()
  const buyer = await enterChat(page, collector, '晨光卡社')
  await buyer.write('周五有新卡')
  await buyer.chat.getByText('未读').waitFor()
  // Takes the client's id of the message from the frame that carried its text. If no frame
  // matches, the id is empty and the dialog can't refer to this message.
  const msgIdClient = /"idClient":"([^"]+)"/.exec(sent.find((frame) => frame.includes('周五有新卡')) ?? '')?.[1] ?? ''
  await page.goBack()
  await page.evaluate(
    async ([query, id]) => {
      // The page gets the message and the receiver from the query, and the chat it comes from
      // through the event `setSession`.
      const opened = await openPage('/pages/message/chat/index', query)
      opened?.emit('setSession', { session: { id } })
    },
    [{ forwardId: String(broker), msgIdClient, forwardScene: 'p2p' }, `p2p-${seller}`] as const,
  )
  const dialog = page.getByRole('dialog', { name: '发送给' })
  await dialog.getByText('周经纪').waitFor()
  await dialog.getByRole('textbox', { name: '留言' }).fill('你也看看')
  await dialog.getByRole('button', { name: '发送' }).tap()
  await dialog.waitFor({ state: 'detached' })
  await page.goBack()
  // The flag `s` lets the pattern match across line breaks between the name and the comment.
  await top(page)
    .getByRole('button', { name: /周经纪.*你也看看/s })
    .waitFor()
})
