/*
 * Checks the rules that sort messages and word their marks: the kind of a message, the read mark,
 * the time after a pause and the text for calls. Two builders supply the messages, and the cases
 * override the fields that matter to them.
 */
import { expect, test } from 'vitest'
import type { IMMessage, MessageAttach } from '@/platform/im'
import { hasPause, kindOf, otherText, readMark } from './messageRules'

/**
 * The defaults describe an own, sent text in a chat of two at 1000 ms, for which a read mark is
 * possible.
 */
const message = (change: Partial<IMMessage>) =>
  ({ idClient: 'a', scene: 'p2p', flow: 'out', status: 'sent', time: 1000, type: 'text', body: '', ...change }) as IMMessage
/**
 * `fromClientType` sets these cards apart from the forged one below, which is built with `message`
 * and ends up as `other`.
 */
const card = (msgType: number, data?: object, attach: MessageAttach = {}) =>
  message({ type: 'custom', fromClientType: 'Server', attach: { msgType, data, ...attach } })

test.each([
  ['a payment', card(2, { subOrderStatus: '' }), 'card'],
  ['a card without data', card(1), 'card'],
  ['a closed plan', card(103), 'tip'],
  ['an own recalled text that can be edited', message({ type: 'custom', attach: { type: 'reCallMsg', canEdit: true } }), 'editable'],
  ['another own recalled message', message({ type: 'custom', attach: { type: 'reCallMsg' } }), 'recalled'],
  ['a forged card of another phone', message({ type: 'custom', attach: { msgType: 1 } }), 'other'],
  ['a call', message({ type: 'g2' }), 'other'],
])('the kind of %s is "%s"', (_, given, kind) => expect(kindOf(given)).toBe(kind))

// Columns after the name: changes, time read up to, the other side's version, mark. Read up to
// 1000 covers a message of 1000 but not one of 1001, and that one is marked unread only from
// version 1.5.0 on.
test.each([
  ['read up to its time', {}, 1000, '1.4.0', '已读'],
  ['1 ms newer', { time: 1001 }, 1000, '1.5.0', '未读'],
  ['1 ms newer, for an old app', { time: 1001 }, 1000, '1.4.9', ''],
  ['never read, for an unknown app', {}, undefined, undefined, ''],
  ['being sent', { status: 'sending' }, 0, '1.5.0', ''],
  ['failed', { status: 'sendFailed' }, 2000, '1.5.0', ''],
  ['in a group', { scene: 'team' }, 2000, '1.5.0', ''],
  ['of the other side', { flow: 'in' }, 2000, '1.5.0', ''],
] as const)('the mark of a message that is %s', (_, change, until, version, mark) =>
  expect(readMark(message(change), until, version)).toBe(mark),
)

test('a message shows its time only after a pause of more than five minutes', () => {
  const first = message({ time: 0 })
  // Without a message before it there is no pause, whatever the time. A gap of 300,001 ms is
  // enough, exactly 300,000 isn't.
  expect([undefined, first].map((before) => hasPause(message({ time: 300_001 }), before))).toEqual([false, true])
  expect(hasPause(message({ time: 300_000 }), first)).toBe(false)
})

// Status 9 has no known ending, so the whole text falls back to the call request and the call type
// isn't used.
test.each([
  [{ type: '2', status: 4 }, '[视频通话未接听]'],
  [{ type: '1', status: 9 }, '[通话请求]'],
])('a call %j reads "%s"', (attach, text) => expect(otherText(message({ type: 'g2', attach }))).toBe(text))
