/*
 * Checks that chats live on two levels: a lasting record per account in `allSession`, and working
 * lists for the signed-in user. The stored `userId` selects the record, so an account switch here
 * means writing it and calling `clear()`. The assertions compare what `setSession` and
 * `updateSession` leave in the record with what the working lists show.
 */
import { createPinia, setActivePinia } from 'pinia'
import { toRaw } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import type { TeamNotice } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { useSessionStore } from './session'
import type { KeptSession } from './sessionOrder'

/**
 * `to` decides the route: 10 goes to `sysMsgList`, 7 is dropped, and letters are ordinary chats.
 */
const chat = (to: string, unread = 0): KeptSession => ({ id: `p2p-${to}`, scene: 'p2p', to, unread, updateTime: 1 })
const idsOf = (sessions: KeptSession[] = []) => sessions.map(({ to }) => to).join(' ')

beforeEach(() => {
  setActivePinia(createPinia())
  setStorage('userId', 5)
})

test('lists delivered chats first, keeps the others, and removes a deleted one', () => {
  const store = useSessionStore()
  store.setSession([chat('C'), chat('A')])
  store.setSession([chat('A', 2), chat('B'), chat('10'), chat('7')])
  // A function, because `setSession` replaces the account's object and a reference taken earlier
  // would go stale.
  const record = () => store.allSession[5]
  expect([idsOf(record()?.orderedP2PSessions), record()?.sessionP2PMap['p2p-A']?.unread]).toEqual(['A B C', 2])
  // The state must be cloneable to be stored.
  structuredClone(toRaw(store.allSession))
  store.delSessionCount(chat('C'))
  expect([idsOf(record()?.orderedP2PSessions), Object.keys(record()?.sessionP2PMap ?? {})]).toEqual(['A B', ['p2p-A', 'p2p-B']])
})

test('marks a chat as read in every list, and clears the favourites at sign-out', () => {
  const store = useSessionStore()
  store.setFriendsList([{ userId: 'A' }])
  store.setSession([chat('A', 2), chat('B', 1), chat('10', 4)])
  const shown = store.allSession[5]?.orderedSessionsFriends
  store.markRead(['p2p-A', 'p2p-10'])
  const record = store.allSession[5]
  const unread = [
    record?.orderedP2PSessions,
    record?.orderedSessionsFriends,
    Object.values(record?.sessionP2PMap ?? {}),
    Object.values(record?.sysMsgList ?? {}),
  ]
  // B keeps its 1 because its id wasn't passed. The last list is chat 10, which started at 4.
  expect(unread.map((sessions) => sessions?.map((session) => session.unread))).toEqual([[0, 1], [0], [0, 1], [0]])
  expect(record?.orderedSessionsFriends, 'a new array, so that rows render again').not.toBe(shown)
  store.clear()
  expect([store.IMFriendsList, Object.keys(store.allSession)]).toEqual([{}, ['5']])
})

test('a change sorts the working list, but not the delivered list', () => {
  const store = useSessionStore()
  store.setSession([chat('A'), chat('B')])
  store.updateSession({ ...chat('B', 1), updateTime: 2 })
  // `updateSession` re-sorts only the working order: B with time 2 moves before A with time 1.
  expect([idsOf(store.orderedP2PSessions), idsOf(store.allSession[5]?.orderedP2PSessions)]).toEqual(['B A', 'A B'])
  store.clear()
  expect([idsOf(store.orderedP2PSessions), store.sessionP2PMap, idsOf(store.allSession[5]?.orderedP2PSessions)]).toEqual(['', {}, 'A B'])
})

test('a change right after a sign-in updates the stored record of that account', () => {
  const store = useSessionStore()
  store.setSession([chat('A', 1), chat('B', 1)])
  setStorage('userId', 6)
  store.clear()
  // Account 6 has no record yet, so X stays in the separate `own` and doesn't reach `allSession`.
  store.updateSession(chat('X'))
  setStorage('userId', 5)
  store.clear()
  // `clear()` left `own` empty, so the update has to pick up record 5 again first. Otherwise that
  // record would still hold A1.
  store.updateSession(chat('A', 3), false)
  expect(Object.values(store.allSession[5]?.sessionP2PMap ?? {}).map(({ to, unread }) => `${to}${unread}`)).toEqual(['A3', 'B1'])
})

test.each(['oldest first', 'newest first'])('a new application after a refusal is open, when delivered %s', (order) => {
  const store = useSessionStore()
  const made = (time: number, state: TeamNotice['state']) =>
    ({ type: 'applyTeam', from: '8', to: '1', idServer: String(time), time, state }) as TeamNotice
  const notices = [made(1, 'decline'), made(2, 'none')]
  // Oldest first, time 2 replaces the refusal of time 1. Newest first, the refusal is ignored
  // because 1 is older than the stored 2.
  store.setApplyList(order === 'newest first' ? notices.reverse() : notices)
  expect(Object.values(store.applyList[5] ?? {}).map(({ state }) => state)).toEqual(['none'])
})

test('keeps the newest read receipt, and broadcasts with plain text', () => {
  const store = useSessionStore()
  const receipt = (msgReceiptTime: number) => ({ sessionId: 'p2p-A', idClient: String(msgReceiptTime), msgReceiptTime })
  store.updateMSgs([receipt(5), receipt(3), receipt(5)])
  store.setBroadcastMsgs([{ id: '1', time: 1, body: 'text' }])
  store.setBroadcastMsgs([{ id: '2', time: 2, body: '{"title":"new"}' }])
  expect([store.msgsStatus['p2p-A']?.msgReceiptTime, store.broadcastMsgs.map(({ body }) => body)]).toEqual([5, ['{"title":"new"}', 'text']])
})
