/*
 * Runs `useMessages` against a small chat store and checks paging: stored messages appear in
 * steps, hidden ones are skipped and a failed request can be repeated. `open` installs the store
 * in `kits` and starts the list in an effect scope; loading begins at once because the connection
 * is already up. After each test the scope is stopped and the store removed.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { kits, type IMMessage } from '@/platform/im'
import { useMessages } from './useMessages'

const chat = 'p2p-6'
const message = (n: number, more: Partial<IMMessage> = {}) =>
  ({
    idClient: `m${n}`,
    idServer: `s${n}`,
    sessionId: chat,
    scene: 'p2p',
    type: 'text',
    flow: 'out',
    status: 'sent',
    body: '',
    time: n,
    ...more,
  }) as IMMessage
const hidden = (n: number) => message(n, { type: 'custom', attach: { msgType: -1, data: {} } })

let scope = effectScope()
beforeEach(() => setActivePinia(createPinia()))
afterEach(() => {
  scope.stop()
  delete kits.$UIKitStore
})

/** `onServer`: the messages on the server, newest first. */
function open(stored: IMMessage[], onServer: IMMessage[] = []) {
  // Must be reactive: the list's computed rows read it through `getMsg` and grow when a page is
  // added.
  const loaded = shallowRef(stored)
  const getHistory = vi.fn(async ({ lastMsgId, limit }: { lastMsgId?: string; limit: number }) => {
    // Without a `lastMsgId` the search gives -1, so the page starts at 0, the newest message.
    const from = onServer.findIndex(({ idServer }) => idServer === lastMsgId) + 1
    const page = onServer.slice(from, from + limit)
    // Pages come newest first but the store is oldest first, hence the `reverse` and the place in
    // front.
    loaded.value = [...page.filter(({ idClient }) => !loaded.value.some((known) => known.idClient === idClient)).reverse(), ...loaded.value]
    return page
  })
  Object.assign(kits, {
    $UIKitStore: { connectStore: { connectState: 'connected' }, msgStore: { getMsg: () => loaded.value, getHistoryMsgActive: getHistory } },
  })
  scope = effectScope()
  const { list } = scope.run(() => useMessages(chat)) ?? expect.fail()
  return { list, getHistory }
}

test('a chat with many stored messages shows the newest first, and adds the older ones without a request', async () => {
  // The 450 messages appear in steps of 200: 250 are postponed, then 50, then none. The single
  // request is the one made on opening.
  const { list, getHistory } = open(Array.from({ length: 450 }, (_, n) => message(n)))
  const counts = [list.rows.length]
  for (let n = 0; n < 2; n++) counts.push((await list.loadMore(), list.rows.length))
  expect([counts, list.rows[0]?.message.idClient, getHistory.mock.calls.length]).toEqual([[200, 400, 450], 'm449', 1])
})

test('pages with only hidden messages do not end the list, and a failed page can be loaded again', async () => {
  // Newest first, these are 15 visible, 36 hidden and 9 visible messages. The opening page shows
  // 15; the retry passes two wholly hidden pages and stops after the third, which brings the rows
  // to 24.
  const onServer = Array.from({ length: 60 }, (_, n) => (n < 15 || n > 50 ? message(100 - n) : hidden(100 - n)))
  const { list, getHistory } = open([], onServer)
  await vi.waitFor(() => expect(list.state).toBe('idle'))
  expect(list.rows).toHaveLength(15)
  getHistory.mockRejectedValueOnce(new Error('no network'))
  await list.loadMore()
  expect(list.state).toBe('failed')
  await list.loadMore()
  expect(list.rows).toHaveLength(24)
})
