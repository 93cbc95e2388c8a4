import { expect, test } from 'vitest'
import type { IMMessage } from '@/platform/im'
import { chatLine, chatTime } from './chatLine'

const message = (fields: object) => ({ type: 'text', status: 'sent', body: '好的', ...fields }) as IMMessage

test.each<[string, object, string]>([
  ['a text', {}, '好的'],
  ['one that could not be sent', { status: 'sendFailed' }, '[发送失败]'],
  ['one that was refused', { status: 'refused' }, '[发送失败]'],
  ['a card about an order', { type: 'custom', pushInfo: { pushContent: '对方已发货' }, attach: { msgType: 99 } }, '[对方已发货]'],
  ['a new address', { type: 'custom', pushInfo: { pushContent: '{"addressId":3}' } }, '[修改地址申请]'],
])('%s in one line', (_, fields, line) => expect(chatLine(message(fields))).toBe(line))

test('a row says as much of its time as is needed', () => {
  const now = new Date(2026, 11, 23, 13, 0).getTime()
  const at = (...when: [number, number, number, number, number]) => chatTime(new Date(...when).getTime(), now)
  expect([at(2026, 11, 23, 9, 5), at(2026, 11, 22, 23, 59), at(2025, 10, 2, 18, 20), chatTime(undefined, now)]).toEqual(['09:05', '12-22 23:59', '2025-11-02 18:20', ''])
})
