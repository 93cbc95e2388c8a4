/*
 * Fills one chat with 10,000 messages, loads its whole history into the app's store, then measures
 * opening the chat and scrolling through it. The chat is opened twice: the first pass is
 * discarded, and the second is timed after the processor has been slowed. The frame statistics
 * come from that second opening, so the steps depend on their order.
 */
import { collector, seller } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'
import { frameRows, measureFrames } from '../frames.mjs'

/** Measures a chat of 10,000 messages on a slowed phone: opening it, and scrolling back through its history. */
export default async function messages({ openPhone, sandbox, url }) {
  await sandbox.act(seller, 'write', { to: collector, text: '这张卡还在吗？四个角都很尖，背面有一点点压痕。', count: 10_000 })
  const page = await openPhone()
  await page.goto(url)
  await signIn(page, collector)
  await page.waitForFunction(() => globalThis.kits?.$UIKitStore?.connectStore.connectState === 'connected')
  await page.evaluate(async (sessionId) => {
    const { msgStore } = globalThis.kits.$UIKitStore
    // `last` lives across the rounds: the first request has no end, and each later one continues
    // from the last message of the batch before. At 100 messages per request, an empty store takes
    // about 100 rounds.
    for (let last; msgStore.getMsg(sessionId).length < 10_000;) {
      const older = await msgStore.getHistoryMsgActive({ sessionId, endTime: last?.time, lastMsgId: last?.idServer, limit: 100 })
      last = older.at(-1)
    }
  }, `p2p-${seller}`)

  const open = () =>
    page.evaluate(async (id) => {
      await globalThis.kits.$UIKitStore.uiStore.selectSession(id)
      // The clock starts after the session is selected, so the result covers only the page change
      // and the wait for a first row.
      const start = performance.now()
      void globalThis.openPage('/pages/message/chat/index')
      while (!document.querySelector('.message-list .message-row')) await new Promise((go) => requestAnimationFrame(go))
      return performance.now() - start
    }, `p2p-${seller}`)
  // The first opening loads the page's code.
  await open()
  await page.waitForTimeout(1000)
  await page.goBack()
  // Rows of the old page would satisfy the check in `open` at once, so they must be gone before
  // the timed opening.
  await page.waitForFunction(() => !document.querySelector('.message-list'))
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const opened = await open()
  await page.waitForTimeout(2000)

  const frames = await measureFrames(page, [6000, 6000, -4000, 8000])
  const { elements, top } = await page.evaluate(() => ({
    elements: document.querySelectorAll('.message-list *').length,
    top: document.querySelector('.message-list .scroller').scrollTop,
  }))
  // A list that hardly moves gives good frame times, so a final position below 5000 px fails the
  // run instead of being reported.
  if (top < 5000) throw new Error(`the chat was scrolled by ${top} px only`)
  await page.context().close()
  return [
    { what: 'chat of 10,000 messages: newest on the screen', value: opened, limit: 100, unit: 'ms' },
    ...frameRows('chat of 10,000 messages', frames),
    { what: 'chat of 10,000 messages, scrolled: elements', value: elements, limit: 1000, unit: '' },
  ]
}
