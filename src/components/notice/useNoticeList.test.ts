/*
 * Takes `useNoticeList` for account 10 through one scenario against a fake chat service: loading
 * two pages, answering a group request while another arrives, and marking the list as read. The
 * fakes in `kits`, the user id and the session data are set before the list is created, because it
 * loads its first page without being asked. The fakes are removed at the end.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { kits, type ChatClient, type ChatStore, type IMMessage, type TeamNotice } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { useSessionStore } from '@/store/session'
import { useNoticeList } from './useNoticeList'

vi.mock('@/platform/pages', async (original) => ({
  ...(await original<object>()),
  // `onShow` drops its callback and the page always counts as the top one, so the test needs no
  // mounted page.
  usePage: () => ({ onShow: () => {}, onTop: { value: true } }),
}))

test('each page starts after the last notice, answered group requests stay with their answers, and opening the list marks it as read', async () => {
  setActivePinia(createPinia())
  setStorage('userId', 5)
  const messages = Array.from({ length: 25 }, (_, n) => ({ idClient: `c${n}`, idServer: `s${n}`, time: 100 - n }) as IMMessage)
  const getHistoryMsgActive = vi.fn(async ({ lastMsgId }: { lastMsgId?: string }) => {
    // Without a matching `lastMsgId`, `findIndex` gives -1 and the page starts at 0. After 's19'
    // it starts at 20 and holds the last 5 messages.
    const from = messages.findIndex(({ idServer }) => idServer === lastMsgId) + 1
    return messages.slice(from, from + 20)
  })
  const resetMultiSessionUnreadCount = vi.fn(async () => undefined)
  kits.$UIKitStore = { msgStore: { getHistoryMsgActive }, uiStore: { sessionList: [] } } as unknown as ChatStore
  kits.$UIKitNIM = { session: { resetMultiSessionUnreadCount }, connectState: ref('connected') } as unknown as ChatClient

  const session = useSessionStore()
  const notice: TeamNotice = {
    type: 'applyTeam',
    state: 'none',
    from: '8',
    to: '5000001',
    time: 1,
    idServer: 'a',
    attach: {} as TeamNotice['attach'],
  }
  // The request from '9' is already answered when the list is created, and it doesn't appear in
  // `groupNotices` below.
  session.setApplyList([notice, { ...notice, from: '9', state: 'pass', time: 2, idServer: 'b' }])
  session.setSession([{ id: 'p2p-10', scene: 'p2p', to: '10', unread: 3, updateTime: 1 }])

  const scope = effectScope()
  const notices = scope.run(() => useNoticeList('10'))
  await vi.waitFor(() => expect(notices?.list.rows).toHaveLength(20))
  await notices?.list.loadMore()
  expect(notices?.list.rows.map(({ idClient }) => idClient)).toEqual(messages.map(({ idClient }) => idClient))
  // The first page ends with message 19, whose time is 100 - 19 = 81.
  expect(getHistoryMsgActive).toHaveBeenLastCalledWith(expect.objectContaining({ sessionId: 'p2p-10', lastMsgId: 's19', endTime: 81 }))
  session.updateApplyList({ ...notice, state: 'pass' })
  // Another request arrives: the first one keeps its place.
  session.setApplyList([{ ...notice, from: '3', time: 3, idServer: 'c' }])
  await nextTick()
  expect(notices?.groupNotices.map(({ from, state }) => `${from} ${state}`)).toEqual(['8 pass', '3 none'])
  expect([resetMultiSessionUnreadCount.mock.calls, session.allSession[5]?.sysMsgList['p2p-10']?.unread]).toEqual([
    [[{ ids: ['p2p-10'] }]],
    0,
  ])
  scope.stop()
  kits.$UIKitStore = undefined
  kits.$UIKitNIM = undefined
})
