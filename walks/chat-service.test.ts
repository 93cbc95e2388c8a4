/*
 * Runs the chat client in the browser through the globals `kits` and `startChat` and compares what
 * the message stores of two phones hold. `enterChat` signs a page in, connects it and returns
 * helpers tied to one partner, and the first two walks give one such set to the buyer and one to
 * the shop. Between the steps they break the socket, go offline or reload, then check that the
 * texts still arrive once and in order. The last walk signs nobody in and uses the customer
 * service dialog on the screen instead.
 */
import type { Page } from 'playwright-core'
import type { kits as Kits, startChat as StartChat } from '../src/platform/im'
import { collector, seller } from '../sandbox/accounts'
import { expect, walk } from './support'

// Tests the chat client without its pages, through the global objects that the pages use.

declare global {
  var kits: typeof Kits
  var startChat: typeof StartChat
}

/**
 * Expects a page that is already loading the app, because it opens no address itself. The client
 * it starts lives in the page, so it has to be called again after a reload.
 */
async function enterChat(page: Page, phone: string, partner: number) {
  await page.waitForFunction(() => 'startChat' in globalThis)
  await page.evaluate(
    async (signingIn) => {
      const ask = async (path: string, token: string, body: object) => {
        const reply = await fetch(path, {
          method: 'POST',
          headers: { 'content-type': 'application/json', token },
          body: JSON.stringify(body),
        })
        // A reply without `data` makes the destructuring below throw, so a failed login ends the
        // walk here and not in a later timeout.
        return (await reply.json()).data
      }
      const { token } = await ask('/api/v2/user/login', '', signingIn)
      // The login token only serves for this request. The chat client gets the separate account
      // and token from `info`.
      const { info } = await ask('/api/v2/user/getImToken', token, {})
      const started = await startChat({ account: info.accid, token: info.token })
      started?.client.connect()
    },
    { phone, smsCode: '123456' },
  )

  const id = `p2p-${partner}`
  const isConnected = () => page.waitForFunction(() => kits.$UIKitStore?.connectStore.connectState === 'connected')
  // `connect()` above isn't awaited, so the helpers must not be used before the store reports the
  // connection.
  await isConnected()
  return {
    isConnected,
    /** Sends a text without waiting for the response. */
    type: (body: string) =>
      page.evaluate(
        ([to, text]) => void kits.$UIKitStore?.msgStore.sendTextMsgActive({ scene: 'p2p', to, body: text }).catch(() => undefined),
        [String(partner), body] as const,
      ),
    load: () => page.evaluate((sessionId) => kits.$UIKitStore?.msgStore.getHistoryMsgActive({ sessionId, limit: 20 }), id),
    // Resolves only when the send does, and a failed send fails the walk. `type` drops both the
    // promise and its rejection, which a message written without a connection needs.
    write: (body: string) =>
      page.evaluate(([to, text]) => kits.$UIKitStore?.msgStore.sendTextMsgActive({ scene: 'p2p', to, body: text }), [
        String(partner),
        body,
      ] as const),
    select: (selected = id) => page.evaluate((chosen) => kits.$UIKitStore?.uiStore.selectSession(chosen), selected),
    /** Waits for the text `last`, then returns the newest `count` texts, oldest first. */
    async texts(last: string, count: number) {
      // The functions below run in the browser and can't see local variables, so the values travel
      // as arguments.
      const wanted = [id, last] as const
      await page.waitForFunction(([session, body]) => kits.$UIKitStore?.msgStore.getMsg(session).at(-1)?.body === body, wanted)
      return page.evaluate(
        ([session, shown]) =>
          kits.$UIKitStore?.msgStore
            .getMsg(session)
            .slice(-shown)
            .map(({ body }) => body),
        [id, count] as const,
      )
    },
    // Waits for exactly `n`, so a count that goes past it ends in a timeout.
    unread: (count: number) =>
      page.waitForFunction(([session, n]) => kits.$UIKitStore?.sessionStore.sessions.get(session)?.unread === n, [id, count] as const),
  }
}

walk('two people exchange messages and lose none when a connection breaks', async ({ page, openPhone, sandbox }) => {
  const buyer = await enterChat(page, '13800000001', seller)
  const shop = await enterChat(await openPhone(), '13800000002', collector)

  await buyer.write('这张卡还在吗？')
  await buyer.write('银折那张')
  expect(await shop.texts('银折那张', 2)).toEqual(['这张卡还在吗？', '银折那张'])
  await shop.unread(2)
  await shop.select()
  await shop.unread(0)
  await shop.select('')

  await sandbox.fault({ path: 'socket' })
  // The sandbox writes these, so they don't depend on the buyer's page having a connection.
  await sandbox.act(collector, 'write', { to: seller, text: '断线时', count: 3 })
  await sandbox.clearFaults()
  await shop.isConnected()
  // Four texts include the last one from before the break, which shows that nothing is missing or
  // doubled between it and "断线时 3".
  expect(await shop.texts('断线时 3', 4)).toEqual(['银折那张', '断线时 1', '断线时 2', '断线时 3'])
  await shop.unread(3)
})

walk(
  'messages written while one phone is offline arrive once and in order, also after a restart of that phone',
  async ({ page, openPhone, sandbox }) => {
    const shop = await enterChat(await openPhone(), '13800000002', collector)
    let buyer = await enterChat(page, '13800000001', seller)
    sandbox.expectedErrors.push('ERR_INTERNET_DISCONNECTED')
    await page.context().setOffline(true)
    // `write` would wait for a response that can't come while the page is offline.
    await buyer.type('断网时写的')
    await shop.write('在吗？')
    await page.context().setOffline(false)
    // The buyer wrote first, but the shop's message was sent while the buyer was still offline, so
    // it comes first on both phones.
    const both = ['在吗？', '断网时写的']
    expect(await shop.texts('断网时写的', 2)).toEqual(both)
    expect(await buyer.texts('断网时写的', 2)).toEqual(both)

    await sandbox.fault({ path: 'socket' })
    await buyer.type('还没发出去')
    // The reload has to find a message that is still unsent, so the break must have reached the
    // client before it.
    await page.waitForFunction(() => kits.$UIKitStore?.connectStore.connectState !== 'connected')
    await page.reload()
    await sandbox.clearFaults()
    buyer = await enterChat(page, '13800000001', seller)
    const all = [...both, '还没发出去']
    expect(await shop.texts('还没发出去', 3)).toEqual(all)
    await buyer.load()
    expect(await buyer.texts('还没发出去', 3)).toEqual(all)
  },
)

walk('customer service answers visitors without an account, also after a lost connection', async ({ page, sandbox }) => {
  await page.waitForFunction(() => 'kits' in globalThis)
  // `void` keeps `evaluate` from waiting for whatever the call returns.
  const open = () => page.evaluate(() => void kits.$UIKitQiYuKit.openServiceActivity())
  const screen = page.getByRole('dialog', { name: '客服' })
  await sandbox.fault({ path: 'socket' })
  await open()
  await screen.getByRole('textbox', { name: '消息' }).fill('有人吗？')
  await screen.getByRole('button', { name: '发送' }).tap()
  await screen.getByText('发送失败').waitFor()
  await page.goBack()
  await screen.waitFor({ state: 'detached' })
  await sandbox.clearFaults()
  await open()
  await screen.getByRole('button', { name: '发送失败，点击重发' }).tap()
  await screen.getByText('您的问题已收到').waitFor()
  await page.goBack()
  await screen.waitFor({ state: 'detached' })

  await open()
  await screen.getByRole('textbox', { name: '消息' }).fill('怎么注册？')
  await screen.getByRole('button', { name: '发送' }).tap()
  await screen
    .getByText(/^\d\d:\d\d$/)
    .first()
    .waitFor()
  await sandbox.fault({ path: 'socket', times: 1 })
  await screen.getByText('您的问题已收到').waitFor()
  // The question must not be sent or shown a second time because of the break.
  expect(await screen.getByText('怎么注册？').count()).toBe(1)
  // The link touches Chinese text on both sides. The exact name below proves that neither "是这里吗"
  // nor "，谢谢" became part of it.
  await screen.getByRole('textbox', { name: '消息' }).fill('是这里吗https://example.com/help，谢谢')
  await screen.getByRole('button', { name: '发送' }).tap()
  // Walks must not depend on real web sites.
  await page.context().route('https://example.com/**', (route) => route.fulfill({ body: '' }))
  // The popup can open during the tap, so the listener has to exist before it.
  const opened = page.waitForEvent('popup')
  await screen.getByRole('link', { name: 'https://example.com/help', exact: true }).tap()
  await (await opened).close()
})
