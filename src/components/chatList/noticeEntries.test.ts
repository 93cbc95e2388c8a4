/*
 * Checks the counts and texts of `noticeEntries` with small hand-made maps. `none` supplies empty
 * maps, and a case overrides one of them with `news`, which builds a single session keyed by its
 * id.
 */
import { expect, test } from 'vitest'
import type { TeamNotice } from '@/platform/im'
import type { KeptSession } from '@/store/sessionOrder'
import { noticeEntries } from './noticeEntries'

const news = (account: number, unread: number, msgType?: number) => ({
  [`p2p-${account}`]: {
    id: `p2p-${account}`,
    unread,
    updateTime: 1,
    lastMsg: { type: msgType ? 'custom' : 'text', attach: { msgType } },
  } as unknown as KeptSession,
})
const none = { sysMsgList: {}, contractMsgList: {}, subPushMsgList: {} }
const request = (type: string, time: number) => ({ type, time, state: 'none' }) as TeamNotice

test('entries without new messages', () => {
  expect(noticeEntries(none, []).map(({ count, line, time }) => [count, line, time])).toEqual([
    [0, '暂无新消息~', ''],
    [0, '暂无新消息~', ''],
    [0, '还没有新通知~', ''],
  ])
})

test('a group request replaces the text of a system message, and both are counted', () => {
  // Two unread messages plus two requests make 4. The request with time 9 is newer than the one
  // with time 5, so the line comes from `applyTeam` and the text for 106 isn't used.
  const entries = noticeEntries({ ...none, sysMsgList: news(10, 2, 106) }, [request('teamInvite', 5), request('applyTeam', 9)])
  expect(entries[0]).toMatchObject({ count: 4, line: '入群申请' })
})

test.each([
  [106, '您关注的商品降价啦~'],
  [201, '卡社认证通知'],
  [202, '收到新消息，注意查收~'],
  [undefined, '收到新消息，注意查收~'],
])('a system message of type %s reads "%s"', (type, line) =>
  expect(noticeEntries({ ...none, sysMsgList: news(10, 1, type) }, [])[0]?.line).toBe(line),
)
