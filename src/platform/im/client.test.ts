// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { accountOfPhone, broker, collector, createToken, endToken, newcomer, seller, type Account } from '../../../sandbox/accounts'
import { actions, now, reset } from '../../../sandbox/answer'
import { createTeam, postCustomMessage, setBlacklist } from '../../../sandbox/chat'
import { handleConnection } from '../../../sandbox/chat/calls'
import { removeStorage, setStorage, storedKeys } from '../storage'
import { kits, parseSessionId, renewChat, prepareChats, startChat, stopChat, type ChatClient } from './index'
import { createClient, createStore } from './kit'

// Runs clients and server in one process, connected by fake sockets that can be cut.

const net = vi.hoisted(() => ({
  up: true,
  /** Uploads end when this resolves. */
  uploads: Promise.resolve(),
  /** Local URL of the last uploaded file. */
  uploaded: '',
  /** Time that each frame takes, in ms. */
  delay: 1,
  /** Name of a call to drop once. */
  lost: '',
  cuts: new Set<() => void>(),
  dead: new Set<object>(),
  sockets: [] as object[],
  watchers: 0,
  inFront: true,
  shown: new Set<() => void>(),
}))

interface SocketEvents {
  onOpen?: () => void
  onMessage?: (text: string) => void
  onClose?: () => void
}

// Vitest moves `vi.mock` above the imports, so the factories can use `net` only because it was
// made with `vi.hoisted`. A client and the sandbox's server talk through this object directly:
// text from `send` goes to `connection.receive`, and what the server sends goes to `onMessage`.
vi.mock('@/platform/socket', () => ({
  openSocket(_url: string, { onOpen, onMessage, onClose }: SocketEvents) {
    // Taken from `net.up` once. A socket opened while the net is down closes itself again, even if
    // the net returns in the meantime.
    let open = net.up
    const me = {}
    net.sockets.push(me)
    // `open` and `net.dead` are checked on delivery, not on sending, so a cut also loses the
    // frames on their way. Frames with the same delay arrive in the order in which they were sent.
    const soon = (run?: () => void) => setTimeout(() => open && !net.dead.has(me) && run?.(), net.delay)
    const connection = handleConnection({ send: (text) => soon(() => onMessage?.(text)) }, 'http://localhost')
    // Closing by the client doesn't call `onClose`; only `lose`, the break from outside, does.
    // Both tell the server that the connection is over.
    const close = () => {
      open = false
      net.cuts.delete(lose)
      connection.close()
    }
    const lose = () => {
      close()
      onClose?.()
    }
    const send = (text: string) => {
      // Matches any part of the frame and then clears itself, so exactly one frame is dropped and
      // a repetition of the call gets through.
      if (net.lost && text.includes(net.lost)) net.lost = ''
      else soon(() => connection.receive(text))
    }
    net.cuts.add(lose)
    // The failing branch uses a plain timer, because `soon` runs nothing on a socket that isn't
    // open.
    if (open) soon(onOpen)
    else setTimeout(lose, 1)
    return { open, close, send }
  },
}))
/**
 * Counts listeners that haven't been removed yet. The last test expects the count to be back at 0
 * after a client has been stopped.
 */
const watchNothing = () => {
  net.watchers += 1
  return () => (net.watchers -= 1)
}
// The phone claims to be online all the time and announces no network changes, so clients learn of
// a break only from their sockets.
vi.mock('@/platform/system', () => ({
  isOnline: () => true,
  isAppInFront: () => net.inFront,
  onNetworkChange: () => watchNothing(),
  onAppShow(shown: () => void) {
    const stop = watchNothing()
    net.shown.add(shown)
    // `delete` returns true only the first time, so calling the returned function twice lowers the
    // count of listeners once.
    return () => void (net.shown.delete(shown) && stop())
  },
}))
// The word `kept` in the path shows that a file was rebuilt from a stored blob, while paths such
// as `blob:0` stand for files just picked. The name `preview` appears when the blob is stored
// without a name.
vi.mock('@/platform/localFiles', () => ({
  toLocalFile: (blob: Blob, name = 'preview') => ({ path: `blob:kept ${name}`, name, blob }),
  loadLocalFile: async (path: string) => ({ path, name: 'a.jpg', size: 3, blob: new Blob(['abc']) }),
}))
// The path is recorded at once, but `net.up` is read when the upload ends. Setting `net.up =
// false` without `cut()` therefore makes uploads fail with status 500 while open sockets go on
// working.
vi.mock('@/platform/upload', () => ({
  uploadForm(_address: string, { file }: { file: { path: string } }) {
    net.uploaded = file.path
    return net.uploads.then(() => ({ status: net.up ? 200 : 500 }))
  },
}))

// The name of the file database depends on the address.
Object.assign(globalThis, { location: new URL('http://localhost') })

/**
 * Timers are faked in all tests, so nothing that waits for a frame or a timeout goes on until the
 * clock is moved here. The default of 50 ms covers many round trips at 1 ms per frame.
 */
const run = (ms = 50) => vi.advanceTimersByTimeAsync(ms)
/** Resolves with the result of a call after all sockets have delivered their messages. */
const done = async <Result>(call: Promise<Result>) => {
  // The call and the clock have to go on together: awaiting the call first would hang, as its
  // response needs the clock. Calls that take longer than 50 ms need their own `run`.
  const [result] = await Promise.all([call, run()])
  return result
}
/**
 * `expect` attaches its handler before the clock moves, so the rejection doesn't count as
 * unhandled.
 */
const refused = (call: Promise<unknown>, code = 802) => done(expect(call).rejects.toMatchObject({ code }))

const phones: Record<number, string> = {
  [collector]: '13800000001',
  [seller]: '13800000002',
  [broker]: '13800000003',
  [newcomer]: '13800000004',
}
/**
 * Filled by `signIn` and emptied after each test. Some tests call their `stop` earlier, so it has
 * to bear a second call.
 */
const stops: (() => void)[] = []

/**
 * Each call makes a new client with an empty store, so signing in the same user again acts as a
 * second device, or as a restart if the first client was stopped. `prepare` runs before
 * connecting, for listeners that have to hear the events of the first load.
 */
async function signIn(userId: number, prepare: (client: ChatClient) => void = () => {}) {
  const account = accountOfPhone(phones[userId] ?? '')
  const client = createClient({ account: String(userId), token: account ? createToken(account) : '' })
  // Gives messages a notification text, so that the recall test can check that it is removed from
  // the message.
  const store = createStore(client, { sendMsgBefore: async (message) => ({ ...message, pushInfo: { pushContent: message.body } }) })
  prepare(client)
  client.connect()
  const stop = () => {
    client.disconnect()
    store.destroy()
  }
  stops.push(stop)
  // Tests read chats, groups and requests right after `signIn`, so connecting and the first load
  // have to fit into this time.
  await run(700)
  // The id names the other side: the same conversation is `p2p-` plus the seller in the buyer's
  // store, and `p2p-` plus the collector in the seller's.
  const chat = (other: number | string, scene = 'p2p') => {
    const id = `${scene}-${other}`
    return {
      id,
      texts: () => store.msgStore.getMsg(id).map(({ body }) => body),
      last: () => store.msgStore.getMsg(id).at(-1),
      // Undefined when there is no such chat, which is not the same as 0.
      unread: () => store.sessionStore.sessions.get(id)?.unread,
      // The promise rejects when sending fails. Tests that expect a failure must handle it before
      // they move the clock, or the run fails with an unhandled rejection.
      write: (body: string, ext?: Record<string, unknown>) =>
        store.msgStore.sendTextMsgActive({ scene: scene as 'p2p', to: String(other), body, ext }),
    }
  }
  return { client, store, chat, stop }
}

/**
 * Runs an action on the server without any client, so it also works while the net is down. A
 * misspelled action name does nothing and raises no error.
 */
const act = (userId: number, name: string, data: object) => actions.get(name)?.({ userId, data: data as never, now: now() })

/** Sends the app to the background on all phones. */
function leaveApp() {
  net.inFront = false
}
function returnToApp() {
  // Set before the callbacks run, so that those asking `isAppInFront` get the new answer.
  net.inFront = true
  for (const shown of net.shown) shown()
}

function cut() {
  // Has to come first, so that a reconnection started by `onClose` fails too. The net stays down
  // until the test sets `net.up` again.
  net.up = false
  // Loops over a copy, because closing removes entries from the set, and a socket opened in
  // response would join the loop.
  for (const one of [...net.cuts]) one()
}

// `net.uploads` and `net.lost` are not reset here: a test that changes them must let the upload
// finish and the frame be dropped, or later tests are affected.
beforeEach(() => {
  vi.useFakeTimers()
  net.up = true
  net.delay = 1
  net.inFront = true
  // Unsent messages are kept in storage, and the next sign-in of the same account would restore
  // them into another test.
  for (const key of storedKeys('unsent ')) removeStorage(key)
  reset()
})
afterEach(() => {
  // Has to run before the real timers return, because the clients' pending timers belong to the
  // fake clock. `splice(0)` empties the list while handing over its content.
  for (const stop of stops.splice(0)) stop()
  vi.useRealTimers()
})

test('texts appear on both sides, once and in order; reading them clears the unread count and sends a receipt', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const heard: unknown[] = []
  shop.client.on('msg', ({ body }) => heard.push(body))
  const receipts = vi.fn()
  buyer.client.on('msgReceipts', receipts)
  const [mine, theirs] = [buyer.chat(seller), shop.chat(collector)]

  // Not awaited, so the second text is written before the first has its response, and both must
  // show up at once as `sending`.
  void mine.write('一')
  void mine.write('二')
  expect(mine.last()).toMatchObject({ body: '二', status: 'sending' })
  await run()
  expect(theirs.texts()).toEqual(['一', '二'])
  expect(mine.texts()).toEqual(['一', '二'])
  expect(mine.last()).toMatchObject({ status: 'sent', attach: { canRecall: true } })
  expect(heard).toEqual(['一', '二'])
  expect(theirs.unread()).toBe(2)
  expect(shop.store.uiStore.sessionList[0]).toMatchObject({ id: theirs.id, lastMsg: { body: '二' } })

  // From here the chat is open: it loses its count of 2, and 三 must not raise it again.
  await shop.store.uiStore.selectSession(theirs.id)
  expect(theirs.unread()).toBe(0)
  void mine.write('三')
  await run()
  expect(theirs.unread()).toBe(0)
  const last = theirs.last()
  if (last) void shop.store.msgStore.sendMsgReceiptActive(last)
  await run()
  // The receipt was made from the seller's copy of the message and is compared with the buyer's,
  // so both must hold the same time for it.
  expect(receipts).toHaveBeenLastCalledWith([expect.objectContaining({ sessionId: mine.id, msgReceiptTime: mine.last()?.time })])

  // An empty id closes the chat, so 四 counts as unread again. The second sign-in shows that the
  // server has the same count of 1 and not just the open store.
  await shop.store.uiStore.selectSession('')
  void mine.write('四')
  await run()
  expect(theirs.unread()).toBe(1)
  expect((await signIn(seller)).chat(collector).unread()).toBe(1)
})

test('texts written faster than the server responds keep their order', async () => {
  const { write, texts } = (await signIn(collector)).chat(seller)
  void write('一')
  // One frame takes 1 ms, so 一 is at the server now and its response is still on the way. 二 is
  // written in between, and the loop checks after every ms that replacing the provisional entries
  // with the confirmed ones doesn't swap them.
  await run(1)
  void write('二')
  for (let ms = 0; ms < 5; ms += 1) {
    expect(texts()).toEqual(['一', '二'])
    await run(1)
  }
})

test('an error in a listener loses neither messages nor the connection', async () => {
  const { client, chat } = await signIn(collector)
  // The listener's error is expected to be passed on through `queueMicrotask`. The mock swallows
  // it, because an uncaught error would fail the test run.
  const report = vi.spyOn(globalThis, 'queueMicrotask').mockReturnValue()
  client.on('msg', () => {
    throw new Error('a fault of the page')
  })
  cut()
  act(seller, 'write', { to: collector, text: '在吗', count: 2 })
  net.up = true
  await run(2000)
  act(seller, 'write', { to: collector, text: '在' })
  await run()
  expect(chat(seller).texts()).toEqual(['在吗 1', '在吗 2', '在'])
  // Only the live text raises `msg`. The two written during the break come with the catch-up,
  // which has its own event, so the throwing listener ran once and not three times.
  expect(report).toHaveBeenCalledOnce()
  report.mockRestore()
})

test('messages sent while offline arrive once, in both directions', async () => {
  const buyer = await signIn(collector)
  const chat = buyer.chat(seller)
  // The sandbox's own data may already contain unread messages, so only the increase is checked.
  const before = chat.unread() ?? 0
  const offline = vi.fn()
  buyer.client.on('syncOfflineMsgs', offline)
  void chat.write('马上断线')
  // After 1 ms the text has reached the server, but the cut takes its response. The client has to
  // send it again without creating a second copy.
  await run(1)
  cut()
  expect(buyer.store.connectStore.connectState).toBe('connecting')
  const sent = chat.write('断线时写的')
  act(seller, 'write', { to: collector, text: '在吗', count: 3 })
  // The net stays down for a while, so that the first attempts to reconnect fail as well.
  await run(400)
  net.up = true
  await run(3000)
  await sent
  expect(buyer.store.connectStore.connectState).toBe('connected')
  // Sorted, because the order between the two writers isn't the subject here. Five entries, three
  // received and two own, prove that nothing was doubled; only the three received ones count as
  // unread.
  expect([...chat.texts()].sort()).toEqual(['在吗 1', '在吗 2', '在吗 3', '断线时写的', '马上断线'])
  expect(chat.unread()).toBe(before + 3)
  expect(offline.mock.calls[0]?.[0].msgs).toHaveLength(3)

  // Loading the history adds no duplicates.
  await done(buyer.store.msgStore.getHistoryMsgActive({ sessionId: chat.id, endTime: Date.now(), limit: 5 }))
  expect(chat.texts()).toHaveLength(5)
})

test('a call whose response got lost is not executed twice', async () => {
  const { client, store } = await signIn(collector)
  const question = { id: '1', text: '在吗' }
  const calls = Promise.all([client.ask('askService', question), store.teamStore.leaveTeamActive('5000003')])
  // Both calls have reached the server by now, and the cut loses their responses. The client
  // repeats them on the new connection, and both promises must still resolve.
  await run(1)
  cut()
  net.up = true
  await run(2000)
  await calls
  // The same id again has no further effect.
  await done(client.ask('askService', question))
  // One question and one answer: a question executed twice would have left more entries.
  expect((await done(client.ask('getServiceHistory', undefined))).map(({ byVisitor }) => byVisitor)).toEqual([true, false])
})

test('after a restart of the server, the chats are loaded again', async () => {
  const buyer = await signIn(collector)
  void buyer.chat(broker).write('从前')
  await run()
  // The server forgets what was written before the client reconnects. The client must then drop
  // its own copies and load the chats anew, or 从前 would still be there.
  reset()
  cut()
  net.up = true
  await run(2000)
  expect(buyer.chat(broker).texts()).not.toContain('从前')
  expect(buyer.chat(broker).texts().length).toBeGreaterThan(0)
  expect(buyer.chat(seller).unread()).toBe(2)
})

test('history loads newest first, page by page, and joins the chat in order', async () => {
  const buyer = await signIn(collector)
  const { id } = buyer.chat(seller)
  const load = (query: object) => done(buyer.store.msgStore.getHistoryMsgActive({ sessionId: id, limit: 15, ...query }))
  let page = await load({ endTime: Date.now() })
  let count = page.length
  // A page with fewer than 15 messages is the last. The next page starts from the oldest message
  // so far, by its time and also by its server id, as several messages can have the same time.
  while (page.length === 15) {
    const oldest = page.at(-1)
    page = await load({ endTime: oldest?.time, lastMsgId: oldest?.idServer })
    count += page.length
  }
  const all = buyer.store.msgStore.getMsg(id)
  // More than 60 messages at 15 per page mean at least five requests, so the joins between pages
  // are really tested.
  expect(count).toBeGreaterThan(60)
  // An equal length means that no message was lost or doubled where two pages meet. The pages come
  // newest first, but the store must hold them in ascending order of time.
  expect(all).toHaveLength(count)
  expect(all.map(({ time }) => time)).toEqual(all.map(({ time }) => time).toSorted((a, b) => a - b))
})

test('a deleted chat stays deleted, and a new message does not restore its cleared history', async () => {
  const { client, chat } = await signIn(collector)
  const { id } = chat(seller)
  await done(client.session.deleteSession({ id }))
  await done(client.msgLog.clearHistoryMsgsFromServer({ scene: 'p2p', to: String(seller) }))
  // A new client gets its chats from the server, so this proves that the deletion isn't just
  // local.
  expect((await signIn(collector)).store.sessionStore.sessions.has(id)).toBe(false)
  act(seller, 'write', { to: collector, text: '在吗' })
  // `toMatchObject` also compares the length of an array, so the cleared messages must not return
  // along with the new one.
  expect(await done(client.ask('getHistory', { sessionId: id }))).toMatchObject([{ body: '在吗' }])
})

test('a recall notice takes the place of the message on both sides, and keeps the text for two minutes', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const [mine, theirs] = [buyer.chat(seller), shop.chat(collector)]
  const first = await done(mine.write('写错了'))
  expect(first.pushInfo).toBeDefined()
  void mine.write('对的')
  await run()
  await done(buyer.store.msgStore.reCallMsgActive(first))
  // The notice has to take the first place, before 对的, and not move to the end as a new message
  // would. Only the writer's notice keeps the old text; the other side gets an empty body.
  const [notice, next] = buyer.store.msgStore.getMsg(mine.id)
  expect(notice).toMatchObject({ idClient: `reCall-${first.idClient}`, attach: { type: 'reCallMsg', oldBody: '写错了', canEdit: true } })
  expect(next?.body).toBe('对的')
  expect(shop.store.msgStore.getMsg(theirs.id)[0]).toMatchObject({ type: 'custom', body: '', attach: { type: 'beReCallMsg' } })
  // Two texts had arrived unread, and the recalled one no longer counts.
  expect(theirs.unread()).toBe(1)
  expect(shop.store.msgStore.getMsg(theirs.id)[0]?.pushInfo, 'the notification text is removed too').toBeUndefined()

  await run(120_000)
  // For the notice this reads `canEdit`, for the text `canRecall`. Both must be gone after 120
  // seconds without any message from outside, and the server refuses a late recall too.
  expect(buyer.store.msgStore.getMsg(mine.id).map(({ attach }) => attach?.canEdit ?? attach?.canRecall)).toEqual([undefined, undefined])
  const late = buyer.store.msgStore.reCallMsgActive(next ?? first)
  await refused(late, 508)
})

test('a failed message stays and can be sent again; a blacklisted one is refused', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const [mine, theirs] = [buyer.chat(seller), shop.chat(collector)]
  cut()
  const failing = expect(mine.write('没有网络')).rejects.toMatchObject({ code: 415 })
  // Longer than the two minutes during which a text is retried; only then does the promise reject
  // with 415.
  await run(125_000)
  await failing
  expect(mine.last()?.status).toBe('sendFailed')
  net.up = true
  // Connects at once instead of waiting for the clients' next attempt of their own.
  buyer.client.connect()
  shop.client.connect()
  await run(100)
  const failed = mine.last()
  if (failed) void buyer.store.msgStore.resendMsgActive(failed)
  await run()
  expect(mine.last()?.status).toBe('sent')
  expect(theirs.texts()).toEqual(['没有网络'])

  // Set on the server without the seller's client, whose store still has to learn of it. The
  // refused text gets the status `refused`, not `sendFailed`, and isn't delivered.
  setBlacklist(seller, collector, true)
  await refused(mine.write('你好'), 7101)
  expect(mine.last()?.status).toBe('refused')
  expect(theirs.texts()).toEqual(['没有网络'])
  expect(shop.store.relationStore.isInBlacklist(collector)).toBe(true)
})

test('a pending reply is attached only to the next text', async () => {
  const buyer = await signIn(collector)
  const chat = buyer.chat(seller)
  const quoted = await done(chat.write('问题'))
  // Only prepares the reply. The two texts follow without waiting, so the first one has to use it
  // up when it is written, not when its response arrives. Its own `ext` must be merged with the
  // quote, not replaced.
  await buyer.store.msgStore.replyMsgActive(quoted)
  void chat.write('回答', { yxAitMsg: {} })
  void chat.write('别的')
  await run()
  const [, answer, other] = buyer.store.msgStore.getMsg(chat.id)
  expect(JSON.parse(answer?.ext ?? '')).toEqual({ yxAitMsg: {}, yxReplyMsg: expect.objectContaining({ idServer: quoted.idServer }) })
  expect(other?.ext).toBeUndefined()
})

test('a picture is shown from the device until it is uploaded, also when it is sent again', async () => {
  const buyer = await signIn(collector)
  // No `cut()` here: the connection stays open and just the upload fails.
  net.up = false
  const failing = buyer.store.msgStore.sendImageMsgActive({ scene: 'p2p', to: String(seller), filePath: 'blob:0' })
  await done(expect(failing).rejects.toMatchObject({ code: 500 }))
  const failed = buyer.chat(seller).last()
  expect(failed?.attach).toEqual({ previewImg: 'blob:0' })
  net.up = true
  const again = failed && buyer.store.msgStore.resendMsgActive(failed)
  // Checked before the clock moves: the local path must be back at once, not after the upload.
  expect(buyer.chat(seller).last()?.attach?.url).toBe('blob:0')
  await done(Promise.resolve(again))
  const send = buyer.store.msgStore.sendImageMsgActive({ scene: 'p2p', to: String(seller), filePath: 'blob:1' })
  expect(buyer.chat(seller).last()?.attach?.url).toBe('blob:1')
  await done(send)
  expect(buyer.chat(seller).last()?.attach).toMatchObject({ url: expect.stringMatching(/^http:.*\.jpg$/), name: 'a.jpg', ext: 'jpg' })
})

test('a failed picture and video survive a restart and can still be sent', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const to = { scene: 'p2p' as const, to: String(seller) }
  net.up = false
  void buyer.store.msgStore.sendImageMsgActive({ ...to, filePath: 'blob:0' }).catch(() => undefined)
  void buyer.store.msgStore.sendVideoMsgActive({ ...to, filePath: 'blob:1', previewImg: 'blob:2' }).catch(() => undefined)
  await run()
  net.up = true
  // Stopping and signing in again acts as a restart: the new store can take the messages only from
  // storage. The `kept` paths below show that the files were rebuilt from their stored copies.
  buyer.stop()
  const { store, chat } = await signIn(collector)
  const left = store.msgStore.getMsg(chat(seller).id)
  expect(left.map(({ type, status, attach }) => [type, status, attach?.previewImg])).toEqual([
    ['image', 'sendFailed', 'blob:kept a.jpg'],
    ['video', 'sendFailed', 'blob:kept preview'],
  ])
  await done(Promise.all(left.map((message) => store.msgStore.resendMsgActive(message))))
  expect(shop.store.msgStore.getMsg(`p2p-${collector}`).map(({ attach }) => attach?.url)).toEqual([
    expect.stringMatching(/^http/),
    expect.stringMatching(/^http/),
  ])
  expect((await signIn(collector)).chat(seller).last(), 'the stored copies are deleted').toBeUndefined()
})

test('a picture that the browser has dropped is sent from the stored copy', async () => {
  const { store, chat } = await signIn(collector)
  net.up = false
  void store.msgStore.sendImageMsgActive({ scene: 'p2p', to: String(seller), filePath: 'blob:0' }).catch(() => undefined)
  await run()
  net.up = true
  const [left] = store.msgStore.getMsg(chat(seller).id)
  // Makes one read fail as it does when the browser no longer has the data of a picked file. The
  // path of the upload then shows that the stored copy was used.
  vi.spyOn(Blob.prototype, 'arrayBuffer').mockRejectedValueOnce(new DOMException('The object can not be found here.', 'NotFoundError'))
  if (left) await done(store.msgStore.resendMsgActive(left))
  expect([net.uploaded, chat(seller).last()?.status]).toEqual(['blob:kept a.jpg', 'sent'])
})

test('texts written after a picture follow it, also after a restart, unless its upload takes long', async () => {
  const shop = await signIn(seller)
  const buyer = await signIn(collector)
  const standing = () => shop.store.msgStore.getMsg(`p2p-${collector}`).map(({ type, body }) => body || type)
  const sendPicture = ({ store }: typeof buyer) =>
    void store.msgStore.sendImageMsgActive({ scene: 'p2p', to: String(seller), filePath: 'blob:0' }).catch(() => undefined)
  // Offline, neither message leaves the phone, so both the picture and the text have to be
  // restored, in their order.
  cut()
  sendPicture(buyer)
  void buyer
    .chat(seller)
    .write('这张')
    .catch(() => undefined)
  await run()
  buyer.stop()
  net.up = true
  const again = await signIn(collector)
  await run(20_000)
  expect(standing()).toEqual(['image', '这张'])

  let finish = () => {}
  // The upload now hangs until `finish` is called. After 4 seconds the text still waits for the
  // picture, so the seller has just the two old messages; after 6 seconds it must have gone ahead,
  // and the picture follows it.
  net.uploads = new Promise((resolve) => (finish = resolve))
  sendPicture(again)
  void again.chat(seller).write('在吗')
  await run(4000)
  expect(standing()).toHaveLength(2)
  await run(2000)
  finish()
  await run()
  expect(standing().slice(2)).toEqual(['在吗', 'image'])
})

test('group members can do only what their role allows', async () => {
  const [owner, agent, fresh] = [await signIn(collector), await signIn(broker), await signIn(newcomer)]
  await refused(owner.chat('5000004', 'team').write('我被禁言了'))
  await refused(fresh.store.teamStore.updateTeamActive({ teamId: '5000001', announcement: '改' }))
  await refused(owner.store.teamStore.dismissTeamActive('5000002'))
  // In group 5000002 the collector can mute a member, as shown below, but can't dismiss the group,
  // remove this member or appoint managers.
  await refused(owner.store.teamMemberStore.removeTeamMemberActive({ teamId: '5000002', accounts: ['10012'] }))
  await refused(owner.client.team.addTeamManagers({ teamId: '5000002', accounts: ['10016'] }))
  await done(owner.client.team.muteTeamMember({ teamId: '5000002', account: '10016', mute: true }))

  await done(owner.store.teamStore.muteTeamActive({ teamId: '5000001', mute: true }))
  expect(owner.store.teamStore.teams.get('5000001')?.mute).toBe(true)
  // The mute applies to ordinary members: the owner can still write, while the newcomer added next
  // is refused.
  await done(owner.chat('5000001', 'team').write('群主还能说话'))

  await done(owner.store.teamMemberStore.addTeamMemberActive({ teamId: '5000001', accounts: [String(newcomer)] }))
  expect(fresh.store.uiStore.teamList.map(({ teamId }) => teamId)).toEqual(['5000001'])
  await refused(fresh.chat('5000001', 'team').write('全体禁言'))
  const removed = vi.fn()
  fresh.client.on('removeTeamMembers', removed)
  await done(owner.store.teamMemberStore.removeTeamMemberActive({ teamId: '5000001', accounts: [String(newcomer)] }))
  expect(removed).toHaveBeenCalledWith({ team: { teamId: '5000001' }, accounts: [String(newcomer)] })
  expect(fresh.store.uiStore.teamList).toEqual([])

  // Accounts 30000 to 30199, which together with the present members exceed the limit of the
  // group.
  const crowd = Array.from({ length: 200 }, (_, n) => String(30_000 + n))
  const tooMany = owner.store.teamMemberStore.addTeamMemberActive({ teamId: '5000001', accounts: crowd })
  // Pages compare this text to detect a full group.
  await done(expect(tooMany).rejects.toThrow('The number of people in the team has reached the upper limit'))

  const dismissed = vi.fn()
  owner.client.on('dismissTeam', dismissed)
  await done(agent.store.teamStore.dismissTeamActive('5000004'))
  expect(dismissed).toHaveBeenCalledWith({ teamId: '5000004' })
})

test('join requests and invitations are answered once, and both sides are told', async () => {
  const [owner, fresh] = [await signIn(collector), await signIn(newcomer)]
  const states = () => owner.store.uiStore.applyMsgList.map(({ type, from, state }) => `${type} ${from} ${state}`)
  expect(states().sort()).toEqual(['applyTeam 10013 none', 'teamInvite 10003 none'])

  void fresh.store.teamStore.applyTeamActive('5000001')
  await run()
  await done(owner.store.teamStore.passTeamApplyActive({ teamId: '5000001', from: String(newcomer) }))
  // The new request stands before those from the sandbox's data.
  expect(states()[0]).toBe(`applyTeam ${newcomer} pass`)
  expect(fresh.store.uiStore.teamList).toHaveLength(1)
  await done(owner.store.teamStore.acceptTeamInviteActive({ teamId: '5000005', from: String(broker) }))
  expect(owner.store.uiStore.teamList.map(({ teamId }) => teamId)).toContain('5000005')
  // The request has been granted already, so a second answer fails with 404 instead of changing
  // its state.
  const again = owner.store.teamStore.rejectTeamApplyActive({ teamId: '5000001', from: String(newcomer) })
  await refused(again, 404)

  await done(owner.store.teamStore.dismissTeamActive('5000001'))
  // The request of 10013 was still open when its group was dismissed, so it can't be answered any
  // more and is marked as deleted.
  expect(states()).toContain('applyTeam 10013 deleted')
})

test('refusing an invitation does not join the group', async () => {
  const { store } = await signIn(collector)
  await done(store.teamStore.rejectTeamInviteActive({ teamId: '5000005', from: String(broker) }))
  expect(store.uiStore.applyMsgList.find(({ to }) => to === '5000005')?.state).toBe('decline')
  expect(store.uiStore.teamList.map(({ teamId }) => teamId)).not.toContain('5000005')
})

test('the backend posts cards into the same chats', async () => {
  const buyer = await signIn(collector)
  // Posted on the server without a client, so the seller needn't be signed in. The returned id
  // must be the one that the buyer sees.
  const { idServer } = postCustomMessage({
    from: seller,
    to: collector,
    msgType: 1,
    data: { negociationId: 5 },
    pushContent: '我提交了交易方案',
  })
  await run()
  expect(buyer.chat(seller).last()).toMatchObject({
    idServer,
    fromClientType: 'Server',
    attach: { msgType: 1, data: { negociationId: 5 } },
  })
})

test('a broadcast reaches all connected clients', async () => {
  const heard: string[] = []
  for (const { client } of [await signIn(collector), await signIn(seller)])
    client.on('broadcastMsgs', (messages) => heard.push(...messages.map(({ body }) => body)))
  act(0, 'broadcast', { title: '今晚八点上新' })
  await run()
  expect(heard).toEqual(['{"title":"今晚八点上新"}', '{"title":"今晚八点上新"}'])
})

test('search finds texts newest first, in all chats or in the given ones', async () => {
  const { client } = await signIn(collector)
  // With `toTime: 0` the search has no upper limit of time.
  const found = await done(client.msgLog.ftsCloudMsgLogsAggWithSession({ keyword: '专场', sessionLimit: 10, toTime: 0 }))
  const inTeams = await done(client.msgLog.ftsCloudMsgLogs({ keyword: '专场', limit: 10, toTime: 0, teamSessionList: ['5000003'] }))
  expect(found.map(({ sessionId }) => sessionId)).toEqual([`p2p-${seller}`, 'team-5000003'])
  expect(inTeams.map(({ sessionId }) => sessionId)).toEqual(['team-5000003'])
  // Asks for the page after the last result. It must not return the two chats again.
  const next = client.msgLog.ftsCloudMsgLogsAggWithSession({ keyword: '专场', sessionLimit: 10, toTime: (found.at(-1)?.time ?? 0) + 1 })
  expect(await done(next)).toEqual([])
  // `limit: 1` gives one result even if several messages match, so this checks only that each
  // keyword is found at all.
  for (const keyword of ['评级报告.jpg', '我想要']) {
    expect(
      await done(client.msgLog.ftsCloudMsgLogs({ keyword, limit: 1, toTime: 0, p2pSessionList: [String(seller)] })),
      keyword,
    ).toHaveLength(1)
  }
})

test('a call made while reconnecting succeeds, however long the connection was lost', async () => {
  const { chat, store } = await signIn(collector)
  cut()
  await run(20_000)
  net.up = true
  // Waits just until the client starts to reconnect, not until it is connected, so both calls
  // below are made halfway. A new sign-in then shows whether the reading reached the server.
  while (store.connectStore.connectState === 'disconnected') await run(1)
  const read = store.uiStore.selectSession(chat(seller).id)
  await done(chat(seller).write('回来了'))
  await done(read)
  expect((await signIn(collector)).chat(seller).unread()).toBe(0)
})

test('the first text detects a dead socket and still arrives', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  // A dead socket still looks open: it delivers nothing in either direction and reports no close.
  // The client can notice this only by the lack of a response.
  for (const socket of net.sockets) net.dead.add(socket)
  const sent = buyer.chat(seller).write('听得到吗')
  await run(12_000)
  expect(await sent).toMatchObject({ status: 'sent' })
  await run(30_000)
  // The seller wrote nothing, so its client had to find out by itself that its socket was dead.
  // One entry also shows that sending again made no second copy.
  expect(shop.chat(collector).texts()).toEqual(['听得到吗'])
})

test('a slow line is kept, and so is one that delivers messages but no response to a ping', async () => {
  const { chat } = await signIn(collector)
  const count = net.sockets.length
  // A call now takes 5 seconds there and back, which must not be mistaken for a dead line. An
  // unchanged number of sockets proves that none was opened anew.
  net.delay = 2500
  const sent = chat(seller).write('慢')
  await run(60_000)
  expect([(await sent).status, net.sockets.length]).toEqual(['sent', count])

  net.delay = 1
  net.lost = 'ping'
  // Waits until the client's next ping has been dropped. The message that arrives soon after is
  // sign enough that the line works, so no new socket may be opened.
  while (net.lost) await run(1000)
  await run(1000)
  act(seller, 'write', { to: collector, text: '在' })
  await run(20_000)
  expect([chat(seller).texts().at(-1), net.sockets.length]).toEqual(['在', count])
})

test('a text is retried for two minutes, also after a restart, and arrives once', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  cut()
  await run(30_000)
  const failing = expect(buyer.chat(seller).write('早')).rejects.toMatchObject({ code: 415 })
  await run(125_000)
  await failing
  // The first text has used up its two minutes and stays failed. This one is only 60 seconds old
  // at the restart, so it must be sent by itself afterwards, while 早 waits for the user.
  void buyer
    .chat(seller)
    .write('断线时')
    .catch(() => undefined)
  await run(60_000)
  expect(buyer.chat(seller).last()).toMatchObject({ body: '断线时', status: 'sending' })
  buyer.stop()
  net.up = true
  const again = await signIn(collector)
  await run(20_000)
  expect(shop.chat(collector).texts()).toEqual(['断线时'])
  expect(store(again)).toEqual(['早 sendFailed', '断线时 sent'])
  expect(store(await signIn(collector)), 'only unsent texts are stored').toEqual(['早 sendFailed'])

  function store({ chat, store: { msgStore } }: typeof again) {
    return msgStore.getMsg(chat(seller).id).map(({ body, status }) => `${body} ${status}`)
  }
})

test('texts arrive once and in the order of writing, wherever the connection breaks', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const written = Array.from({ length: 30 }, (_, n) => `第 ${n} 句`)
  const { write, texts } = buyer.chat(seller)
  for (const [n, body] of written.entries()) {
    void write(body)
    // Cuts the connection before the text is sent, on its way, or during the response.
    await run(n % 4)
    // Cuts after every third text, ten times in all. The waiting time `n % 4` differs between
    // them: 0 ms for n = 0, 3 ms for 3, 2 ms for 6 and 1 ms for 9, so the breaks hit different
    // moments of a call.
    if (n % 3 !== 0) continue
    cut()
    // The next text is written while offline, the one after it while reconnecting.
    if (n % 2) await run(15_000)
    net.up = true
    // For odd n the net was down for 15 seconds, and the next text is written once the client
    // tries again. For even n the net returns at once, so the next text meets a client that has
    // only just lost its socket.
    if (n % 2) while (buyer.store.connectStore.connectState === 'disconnected') await run(1)
  }
  net.up = true
  await run(20_000)
  const theirs = shop.chat(collector)
  expect(theirs.texts()).toEqual(written)
  expect(texts()).toEqual(written)
  // A new client has just the server's view, so the last text written must also be the last one
  // there.
  expect((await signIn(seller)).store.sessionStore.sessions.get(theirs.id)?.lastMsg?.body).toBe(written.at(-1))
})

test('messages written before the start of the chats are shown at once and sent after it', async () => {
  const account = accountOfPhone('13800000001') as Account
  const shop = await signIn(seller)
  stops.push(stopChat)
  // There is no token yet, and nothing connects. The messages are shown as `sending` for 5 seconds
  // without failing.
  const { store } = prepareChats({ createClient, createStore }, { account: String(collector), token: '' })
  void store.msgStore.sendTextMsgActive({ scene: 'p2p', to: String(seller), body: '在吗' })
  void store.msgStore.sendImageMsgActive({ scene: 'p2p', to: String(seller), filePath: 'blob:0' })
  await run(5000)
  expect(store.msgStore.getMsg(`p2p-${seller}`).map(({ status }) => status)).toEqual(['sending', 'sending'])
  const options = { account: String(collector), token: createToken(account) }
  const started = await startChat(options)
  // `startChat` must take over the prepared store, or the two waiting messages would be lost with
  // it.
  expect(started?.store).toBe(store)
  started?.client.connect()
  await run()
  expect(shop.chat(collector).texts()).toEqual(['在吗', ''])

  // `prepareChats` runs while `startChat` is loading.
  stopChat()
  const starting = startChat(options)
  const prepared = prepareChats({ createClient, createStore }, options)
  expect(await starting).toEqual(prepared)
})

test('a text lost on a working connection is sent again', async () => {
  const { chat } = await signIn(collector)
  // Drops the request itself, not its response. The socket stays open, so no reconnection triggers
  // the repetition.
  net.lost = 'sendMessage'
  const sent = chat(seller).write('在吗')
  await run(20_000)
  expect(await sent).toMatchObject({ status: 'sent' })
})

test('a text that arrived although its response got lost does not count as failed after a restart', async () => {
  const buyer = await signIn(collector)
  const shop = await signIn(seller)
  const failing = expect(buyer.chat(seller).write('到了')).rejects.toMatchObject({ code: 415 })
  // The server has the text, but the writer never hears of it and gives up after two minutes. The
  // copy stored as failed must later give way to the server's, without a second entry.
  await run(1)
  cut()
  await run(125_000)
  await failing
  buyer.stop()
  net.up = true
  const { chat, store } = await signIn(collector)
  await run(20_000)
  expect(shop.chat(collector).texts()).toEqual(['到了'])
  expect(store.sessionStore.sessions.get(chat(seller).id)?.lastMsg).toMatchObject({ body: '到了', status: 'sent' })
  await done(store.msgStore.getHistoryMsgActive({ sessionId: chat(seller).id, limit: 1 }))
  expect(store.msgStore.getMsg(chat(seller).id).map(({ status }) => status)).toEqual(['sent'])
})

test('unsent texts stored by an earlier release are restored for each account', async () => {
  const unsent = (userId: number) => ({
    idClient: `${userId}`,
    sessionId: `p2p-${broker}`,
    scene: 'p2p',
    to: `${broker}`,
    type: 'text',
    body: `来自${userId}`,
  })
  // Here one key holds the texts of all accounts, listed by user id. Taking over those of one
  // account must not drop the others', and the third sign-in checks that the text is still there
  // after being taken over.
  setStorage('unsentTexts', { [collector]: [unsent(collector)], [seller]: [unsent(seller)] })
  for (const userId of [collector, seller]) expect((await signIn(userId)).chat(broker).texts()).toEqual([`来自${userId}`])
  expect((await signIn(collector)).chat(broker).texts()).toEqual([`来自${collector}`])
})

test('a text that failed in a deleted chat does not restore the chat', async () => {
  const { chat, store } = await signIn(collector)
  // The refusal leaves an unsent text in storage. Deleting the chat has to remove that as well, or
  // the next sign-in would bring the chat back.
  setBlacklist(broker, collector, true)
  await refused(chat(broker).write('你好'), 7101)
  await done(store.sessionStore.deleteSessionActive(chat(broker).id))
  expect((await signIn(collector)).store.sessionStore.sessions.has(chat(broker).id)).toBe(false)
})

test('names are loaded for new senders, and for members of a group opened while offline', async () => {
  const { client, chat, store } = await signIn(newcomer)
  // Gives the account number as long as no name is known, which is why the last check compares
  // with 10016.
  const nameOf = (account: number | string) => store.uiStore.getAppellation({ account: String(account) })
  act(collector, 'write', { to: newcomer, text: '你好' })
  await run()
  expect(nameOf(collector)).toBe('林远')
  const { teamId } = createTeam({ name: '新群', owner: String(newcomer) }, ['10016'])
  await run()
  cut()
  await run(20_000)
  // Opened before the connection is back, so the members can't be loaded yet. It must be made up
  // for after connecting.
  void store.uiStore.selectSession(chat(teamId, 'team').id)
  net.up = true
  client.connect()
  await run(1000)
  expect(store.teamMemberStore.getTeamMember(teamId)).toHaveLength(2)
  expect(nameOf(10016)).not.toBe('10016')
})

test('messages count as read only while the app is in the foreground, and the sender gets a receipt when it returns', async () => {
  const [buyer, shop] = [await signIn(collector), await signIn(seller)]
  const receipts = vi.fn()
  shop.client.on('msgReceipts', receipts)
  await done(buyer.store.uiStore.selectSession(buyer.chat(seller).id))
  leaveApp()
  // Forgets the receipts caused by opening the chat, so that only later ones count.
  receipts.mockClear()
  await done(shop.chat(collector).write('在吗'))
  expect([buyer.chat(seller).unread(), receipts.mock.calls]).toEqual([1, []])
  returnToApp()
  await run()
  expect(buyer.chat(seller).unread()).toBe(0)
  expect(receipts).toHaveBeenCalledWith([expect.objectContaining({ msgReceiptTime: shop.chat(collector).last()?.time })])
})

test('after missing too many messages, member lists are kept and the open chat is loaded again', async () => {
  const { client, store, chat } = await signIn(collector)
  const teamId = '5000001'
  await done(store.uiStore.selectSession(`team-${teamId}`))
  const members = store.teamMemberStore.getTeamMember(teamId)
  expect(members.length).toBeGreaterThan(4)
  // Accounts are five-digit numbers, so five digits in a row would mean that a name wasn't loaded.
  expect(members.map(({ account }) => store.uiStore.getAppellation({ account, teamId })).join(), 'names are loaded').not.toMatch(/\d{5}/)

  await done(chat(seller).write('第一句'))
  const missed = vi.fn()
  client.on('syncOfflineMsgs', missed)
  cut()
  // So many messages that the chats are loaded again instead of being caught up one by one. The
  // text written next must survive this and stand after the last of the 4100.
  act(seller, 'write', { to: collector, text: '在吗', count: 4100 })
  void chat(seller).write('刚回来')
  net.up = true
  await run(5000)
  expect(store.teamMemberStore.getTeamMember(teamId)).toHaveLength(members.length)
  expect(chat(seller).texts().slice(-3), 'includes the text sent while the chat was reloading').toEqual([
    '在吗 4099',
    '在吗 4100',
    '刚回来',
  ])
  expect(missed).toHaveBeenCalledWith(expect.objectContaining({ sessionId: chat(seller).id }))
})

test("a removed member still sees the group's name; members who leave cause no removal event", async () => {
  const [owner, member] = [await signIn(seller), await signIn(collector)]
  const removed = vi.fn()
  owner.client.on('removeTeamMembers', removed)
  member.client.on('removeTeamMembers', removed)
  await done(member.store.teamStore.leaveTeamActive('5000004'))
  expect(removed).not.toHaveBeenCalled()
  await done(owner.store.teamMemberStore.removeTeamMemberActive({ teamId: '5000003', accounts: [String(collector)] }))
  // Both clients share the same listener, so one removal counts twice: once for the owner and once
  // for the removed member. The departure before must add nothing.
  expect(removed).toHaveBeenCalledTimes(2)
  const { store } = await signIn(collector)
  expect(store.sessionStore.sessions.get('team-5000003')).toMatchObject({ name: '篮球卡竞价交流', avatar: expect.stringContaining('.jpg') })
  expect(store.uiStore.teamList.map(({ teamId }) => teamId)).not.toContain('5000003')
})

test('new groups never reuse the id of a dismissed one', async () => {
  const first = createTeam({ name: '一', owner: String(seller) })
  await done((await signIn(seller)).store.teamStore.dismissTeamActive(first.teamId))
  // The id is part of the chat's id, so a reused one would lead to the chat of the dismissed
  // group.
  expect(createTeam({ name: '二', owner: String(seller) }).teamId).not.toBe(first.teamId)
})

// Only the first dash separates the scene from the account, so `p2p-a-b` belongs to the account
// `a-b`. An empty id, used when no chat is open, gives two empty parts.
test.each([
  ['team-5000001', 'team', '5000001'],
  ['p2p-a-b', 'p2p', 'a-b'],
  ['', '', ''],
])('the chat "%s" has the scene "%s"', (id, scene, to) => expect(parseSessionId(id)).toEqual({ scene, to }))

test('a mention is still found after many messages and a restart', async () => {
  await signIn(collector)
  act(seller, 'write', { to: '5000001', scene: 'team', text: '@林远 看这里', ext: { yxAitMsg: { [collector]: {} } } })
  // 120 later messages, which carry another `ext` but no mention, push the mention far back. A new
  // sign-in must still hand it over among the unread ones.
  act(seller, 'write', { to: '5000001', scene: 'team', text: '别的', ext: { yxReplyMsg: {} }, count: 120 })
  const { store } = await signIn(collector)
  expect(store.sessionStore.sessions.get('team-5000001')?.unreadMsgs.map(({ body }) => body)).toContain('@林远 看这里')
})

test('repeated join requests create only one notice, which names the sender', async () => {
  const [owner, fresh] = [await signIn(collector), await signIn(newcomer)]
  const heard = vi.fn()
  owner.client.on('sysMsg', heard)
  await done(fresh.store.teamStore.applyTeamActive('5000001'))
  await done(fresh.store.teamStore.applyTeamActive('5000001'))
  await done(owner.store.teamStore.rejectTeamApplyActive({ teamId: '5000001', from: String(newcomer) }))
  const elsewhere = vi.fn()
  // The listener has to be in place before connecting, because the answered request comes with the
  // first load.
  await signIn(collector, (client) => client.on('sysMsg', elsewhere))
  expect(elsewhere, 'an answer given on another device').toHaveBeenCalledWith(
    expect.objectContaining({ from: String(newcomer), state: 'decline' }),
  )
  const own = owner.store.uiStore.applyMsgList.filter(({ from }) => from === String(newcomer))
  expect(own).toEqual([
    expect.objectContaining({ attach: expect.objectContaining({ fromUser: expect.objectContaining({ account: String(newcomer) }) }) }),
  ])
  // The event may come several times for one request, for instance when its state changes, but
  // always with the same server id.
  expect(new Set(heard.mock.calls.map(([{ idServer }]) => idServer)).size).toBe(1)
})

test("a card that the backend posts in the user's name counts as a new message", async () => {
  const buyer = await signIn(collector)
  const heard = vi.fn()
  buyer.client.on('msg', heard)
  await done(buyer.chat(seller).write('一句话'))
  postCustomMessage({ from: collector, to: seller, msgType: 1, data: {} })
  await run()
  // The text that the user wrote on this phone raises no event; the card does, although it has the
  // same sender.
  expect(heard.mock.calls.map(([{ type }]) => type)).toEqual(['custom'])
})

test('a message that only updates other cards does not move the chat in the list', async () => {
  const buyer = await signIn(collector)
  const before = [buyer.store.uiStore.sessionList.map(({ id }) => id), buyer.chat(broker).unread()]
  postCustomMessage({ from: broker, to: collector, msgType: -1, data: {} })
  await run()
  const { store, chat } = await signIn(collector)
  // Checks the phone that was connected all along and one that loads the chats anew, as the two
  // get the message in different ways.
  for (const phone of [buyer, { store, chat }])
    expect([phone.store.uiStore.sessionList.map(({ id }) => id), phone.chat(broker).unread()]).toEqual(before)
  expect(buyer.chat(broker).last()?.attach?.msgType).toBe(-1)
})

test('clients cannot forge messages from the platform', async () => {
  const [buyer, thief] = [await signIn(collector), await signIn(seller)]
  // Calls the server directly, past the store, with fields that the types forbid. The id contains
  // the attachment, so that the second message doesn't pass for a repetition of the first.
  const forge = (type: 'custom' | 'notification', attach: object) =>
    thief.client.ask('sendMessage', {
      ...{ idClient: type + JSON.stringify(attach), scene: 'p2p', to: String(collector), type, attach, body: '' },
      pushInfo: { pushContent: '订单已付款' },
      fromClientType: 'Server',
    } as never)
  await done(forge('custom', { msgType: 2, data: { orderNo: '1' } }))
  const { from, attach, pushInfo } = buyer.chat(seller).last() ?? {}
  // The server must set the sender from the connection and drop the attachment and the
  // notification text, also in the last message shown in the list of chats.
  expect([from, attach, pushInfo]).toEqual([String(seller), undefined, undefined])
  expect(buyer.store.sessionStore.sessions.get(`p2p-${seller}`)?.lastMsg).toMatchObject({ attach: undefined })
  await done(forge('custom', { type: 'reCallMsg', canEdit: true, oldBody: '我的密码是' }))
  expect(buyer.chat(seller).last()?.attach).toBeUndefined()
  await refused(forge('notification', { type: 'dismissTeam' }))
})

test('renewing the token keeps the open chat', async () => {
  const token = createToken(accountOfPhone('13800000001') as Account)
  const started = await startChat({ account: String(collector), token })
  stops.push(stopChat)
  const { client, store } = started ?? {}
  if (!client || !store) throw new Error('no chat')
  const wrong = vi.fn()
  // The token stays the same; the call is there to register `onWrongToken`.
  client.updateToken({ token, onWrongToken: wrong })
  client.connect()
  await run()
  await done(store.uiStore.selectSession(`p2p-${seller}`))
  void store.msgStore.sendTextMsgActive({ scene: 'p2p', to: String(seller), body: '在吗' })
  await run()

  endToken(token)
  // Forces a new login with the ended token. The client must report this once and stop trying,
  // instead of reconnecting over and over.
  cut()
  act(seller, 'write', { to: collector, text: '在' })
  net.up = true
  await run(2000)
  expect([wrong.mock.calls.length, client.connectState.value]).toEqual([1, 'disconnected'])
  // A token for another account must not be put into the open chat.
  expect(renewChat(String(seller), token)).toBe(false)
  expect(renewChat(String(collector), createToken(accountOfPhone('13800000001') as Account))).toBe(true)
  await run()
  // The same store goes on: the open chat is still selected, and 在, written while the token was
  // invalid, is caught up.
  expect(kits.$UIKitStore).toBe(store)
  expect([store.uiStore.selectedSession, store.msgStore.getMsg(`p2p-${seller}`).map(({ body }) => body)]).toEqual([
    `p2p-${seller}`,
    ['在吗', '在'],
  ])
})

test('a wrong token is rejected, and stopping removes all timers, sockets and listeners', async () => {
  const { client, store, stop } = await signIn(collector)
  void store.msgStore.sendTextMsgActive({ scene: 'p2p', to: String(seller), body: '再见' })
  await run()
  stop()
  await run(10)
  // No timer, socket or listener may outlive the client, or it would go on working after the user
  // has signed out.
  expect([vi.getTimerCount(), net.cuts.size, net.watchers]).toEqual([0, 0, 0])
  expect(store.uiStore.sessionList).toEqual([])
  expect(client.connectState.value).toBe('disconnected')

  // The account is the collector's, but the token contains the seller's phone number, so the login
  // must fail.
  const thief = createClient({ account: String(collector), token: 'sandbox.13800000002.0' })
  thief.connect()
  await run()
  expect(thief.connectState.value).toBe('disconnected')
  // This client wasn't made by `signIn`, so `afterEach` doesn't stop it.
  thief.disconnect()
})
