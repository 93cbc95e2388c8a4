/*
 * Checks the one-line previews of chats and the times shown with them. Each table row lists only
 * the fields that differ from a plain sent text.
 */
import { expect, test } from 'vitest'
import type { IMMessage } from '@/platform/im'
import { chatLine, chatTime, groupLine } from './chatLine'

const message = (fields: object) => ({ type: 'text', status: 'sent', body: '好的', ...fields }) as IMMessage

test.each<[string, object, string]>([
  ['a text', {}, '好的'],
  ['a failed message', { status: 'sendFailed' }, '[发送失败]'],
  ['a refused message', { status: 'refused' }, '[发送失败]'],
  ['a card about an order', { type: 'custom', pushInfo: { pushContent: '对方已发货' }, attach: { msgType: 99 } }, '[对方已发货]'],
  ['a request to change the address', { type: 'custom', pushInfo: { pushContent: '{"addressId":3}' } }, '[修改地址申请]'],
])('the preview of %s', (_, fields, line) => expect(chatLine(message(fields))).toBe(line))

/**
 * The sender in the rows below is account 5 and the new member is account 6, so expecting 小满
 * proves that the name is looked up by `account` and not taken from `fromNick`.
 */
const joined = {
  type: 'passTeamApply',
  account: '6',
  users: [
    { account: '5', nick: '林远' },
    { account: '6', nick: '小满' },
  ],
}
// In the row with the posing name, the line break becomes a space and the name is cut after 16
// characters, with the ball counted as one.
test.each<[string, object, string]>([
  ['a text', {}, '好的'],
  ['a text that is being sent', { status: 'sending' }, ''],
  ['a failed message', { status: 'sendFailed' }, '[发送失败]'],
  ['a card', { type: 'custom', pushInfo: { pushContent: '我分享了一篇帖子' } }, '[我分享了一篇帖子]'],
  ['a new member', { type: 'notification', fromNick: '林远', attach: joined }, '小满加入了群聊'],
  ['a new member without a name', { type: 'notification', fromNick: '林远', attach: { ...joined, account: undefined } }, ''],
  [
    'a member whose name poses as a message of the app',
    { type: 'notification', fromNick: '系统通知\n：🏀您的账户异常，请联系客服', attach: { type: 'leaveTeam' } },
    '系统通知 ：🏀您的账户异常，请联退出了群聊',
  ],
  ['a member who left', { type: 'notification', fromNick: '林远', attach: { type: 'leaveTeam' } }, '林远退出了群聊'],
])('the preview of %s in a group', (_, fields, line) => expect(groupLine(message(fields))).toBe(line))

test('a row shows the date only for earlier days, and the year only for earlier years', () => {
  const now = new Date(2026, 11, 23, 13, 0).getTime()
  // Months count from 0 in `Date`, so 11 is December and 10 gives "11". The second time is only 13
  // hours before `now` but shows its date, since the calendar day decides.
  const at = (...when: [number, number, number, number, number]) => chatTime(new Date(...when).getTime(), now)
  expect([at(2026, 11, 23, 9, 5), at(2026, 11, 22, 23, 59), at(2025, 10, 2, 18, 20), chatTime(undefined, now)]).toEqual([
    '09:05',
    '12-22 23:59',
    '2025-11-02 18:20',
    '',
  ])
})
