/*
 * Fills the sandbox with chats, gets the collector's chat token over HTTP, and runs the client's
 * chat code in a phone page. Opening is timed by the page's clock, but receiving is measured as
 * processor time, so that waiting for messages doesn't count. The second measurement continues on
 * the page of the last opening, after the long history was loaded into its store.
 */
import { collector, seller } from '../../sandbox/accounts.ts'

const post = async (address, body, token = '') => {
  const reply = await fetch(address, { method: 'POST', headers: { 'content-type': 'application/json', token }, body: JSON.stringify(body) })
  return reply.json()
}

/** Measures how long the client takes to load 500 chats, and to receive one more message in a chat of 10,000. */
export default async function chat({ openPhone, sandbox, url }) {
  await sandbox.act(collector, 'add long chat history', { sessions: 500, messages: 5000 })
  await sandbox.act(seller, 'write', { to: collector, text: '消息', count: 10_000 })
  const { data: signedIn } = await post(`${url}/api/v2/user/login`, { phone: '13800000001', smsCode: '123456' })
  const { data: im } = await post(`${url}/api/v2/user/getImToken`, {}, signedIn.token)

  const page = await openPhone()
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable')
  const readProcessorMs = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    // `TaskDuration` is a running total in seconds, so only the difference between two readings is
    // useful.
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration').value
  }

  // Measures the time from the arrival of all chats as JSON text until the store contains them.
  const open = async () => {
    await page.goto(url)
    await page.waitForFunction(() => 'startChat' in globalThis)
    await page.evaluate(({ accid, token }) => globalThis.startChat({ account: accid, token }), im.info)
    return page.evaluate(
      () =>
        new Promise((resolve) => {
          const { parse } = JSON
          const client = globalThis.kits.$UIKitNIM
          let arrived = 0
          // Each parsed text overwrites `arrived`, so the time counts from the last text parsed
          // before the snapshot is reported.
          JSON.parse = (text) => {
            arrived = performance.now()
            return parse(text)
          }
          const finish = () => {
            // The original function must be restored, because the page goes on to receive
            // messages.
            JSON.parse = parse
            resolve(performance.now() - arrived)
          }
          client.listen({ onSnapshot: finish, onPush() {}, onReady() {} })
          client.connect()
        }),
    )
  }
  // Sorted so that the middle of three runs is reported, which ignores one unusually slow or fast
  // run.
  const opened = [await open(), await open(), await open()].sort((a, b) => a - b)

  await page.evaluate(async (sessionId) => {
    const { msgStore } = globalThis.kits.$UIKitStore
    // Loads older messages 100 at a time, each time continuing from the last one received, until
    // the store holds 10,000.
    for (let last; msgStore.getMsg(sessionId).length < 10_000;) {
      const messages = await msgStore.getHistoryMsgActive({ sessionId, endTime: last?.time, lastMsgId: last?.idServer, limit: 100 })
      last = messages.at(-1)
    }
  }, `p2p-${seller}`)
  const more = 100
  const before = await readProcessorMs()
  await sandbox.act(seller, 'write', { to: collector, text: '再来', count: more })
  // The wait below ends when the chat list shows this text, the message numbered 100.
  const last = `再来 ${more}`
  await page.waitForFunction(
    (body) => globalThis.kits.$UIKitStore.uiStore.sessionList.some(({ lastMsg }) => lastMsg?.body === body),
    last,
    { polling: 20 },
  )
  // Covers the whole batch and is divided by its size below: 150 ms for 100 messages would be 1.5
  // ms each, within the limit of 2.
  const received = (await readProcessorMs()) - before
  await page.context().close()
  return [
    { what: 'chats open, 500 of them', value: opened[1], limit: 10, unit: 'ms' },
    { what: 'one more message in a chat of 10,000', value: received / more, limit: 2, unit: 'ms' },
  ]
}
