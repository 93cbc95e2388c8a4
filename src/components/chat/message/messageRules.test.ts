import { expect, test } from 'vitest'
import type { IMMessage, MessageAttach } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { hasPause, isHidden, kindOf, orderStateOf, otherText, readMark, readWithdrawals } from './messageRules'

const me = 10001
setStorage('token', 'a')
setStorage('userId', me)

const message = (change: Partial<IMMessage>) => ({ idClient: 'a', scene: 'p2p', flow: 'out', status: 'sent', time: 1000, type: 'text', body: '', ...change }) as IMMessage
const card = (msgType: number, data?: object, attach: MessageAttach = {}) => message({ type: 'custom', fromClientType: 'Server', attach: { msgType, data, ...attach } })

test.each([
  ['a payment', card(2, { subOrderStatus: '' }), 'card'],
  ['a reminder to pay', card(2, { subOrderStatus: 3 }), 'tip'],
  ['a shipping', card(3, { cardInfo: [] }), 'card'],
  ['a shipping without cards', card(3, {}), 'tip'],
  ['a refund asked for', card(5, { subOrderStatus: 1 }), 'card'],
  ['a refund refused', card(5, { subOrderStatus: 2 }), 'tip'],
  ['a gift', card(97, { opActionList: [{ opMethod: 'add' }] }), 'card'],
  ['a gift taken back', card(97, { opActionList: [{ opMethod: 'del' }] }), 'tip'],
  ['a card without data', card(1), 'card'],
  ['an end', card(103), 'tip'],
  ['an own recall, still to be edited', message({ type: 'custom', attach: { type: 'reCallMsg', canEdit: true } }), 'editable'],
  ['an own recall', message({ type: 'custom', attach: { type: 'reCallMsg' } }), 'recalled'],
  ['what another phone made up', message({ type: 'custom', attach: { msgType: 1 } }), 'other'],
  ['a call', message({ type: 'g2' }), 'other'],
])('%s is drawn as "%s"', (_, given, kind) => expect(kindOf(given)).toBe(kind))

test.each([
  ['the backend’s own bookkeeping', card(-1), true],
  ['both sides have rated', card(4, { subOrderStatus: 53 }), true],
  ['what the user received', card(8, { operatorUserId: me }), true],
  ['what the other side received', card(8, { operatorUserId: 10002 }), false],
  ['a withdrawal alone', card(1, { opActionList: [{ opMethod: 'del', msgID: '7' }] }), true],
  ['a card that withdraws another', card(1, { opActionList: [{ opMethod: 'add' }, { opMethod: 'del', msgID: '7' }] }), false],
  ['a gift taken back', card(97, { opActionList: [{ opMethod: 'del' }] }), false],
])('%s: hidden or not', (_, given, hidden) => expect(isHidden(given)).toBe(hidden))

test.each([
  ['read up to its time', {}, 1000, '1.4.0', '已读'],
  ['1 ms newer', { time: 1001 }, 1000, '1.5.0', '未读'],
  ['1 ms newer, for an old app', { time: 1001 }, 1000, '1.4.9', ''],
  ['never read, for an unknown app', {}, undefined, undefined, ''],
  ['failed', { status: 'sendFailed' }, 2000, '1.5.0', ''],
  ['in a group', { scene: 'team' }, 2000, '1.5.0', ''],
  ['of the other side', { flow: 'in' }, 2000, '1.5.0', ''],
] as const)('the mark of a message that is %s', (_, change, until, version, mark) => expect(readMark(message(change), until, version)).toBe(mark))

test('a time stands only after more than five minutes', () => {
  const first = message({ time: 0 })
  expect([undefined, first].map((before) => hasPause(message({ time: 300_001 }), before))).toEqual([false, true])
  expect(hasPause(message({ time: 300_000 }), first)).toBe(false)
})

test('a withdrawal is taken back by a later message, and states of an order keep apart what is asked beside it', () => {
  const withdraw = (opMethod: string, msgID: string) => card(-1, { opActionList: [{ opMethod, msgID }] })
  const last = readWithdrawals([withdraw('del', '1'), withdraw('del', '2'), withdraw('cancelDel', '1')])
  expect([...last.entries()]).toEqual([['1', undefined], ['2', { opMethod: 'del', msgID: '2' }]])
  const orderNo = 'CK1'
  const keys = [card(3, { orderNo }), card(7, { orderNo }), card(97, { cardInfo: { orderNo } }), card(3, {}), card(103, { orderNo })].map((one) => orderStateOf(one)?.key)
  expect(keys).toEqual(['CK1', 'CK1-7', 'CK1', undefined, undefined])
})

test.each([
  [{ type: 2, status: 4 }, '[视频通话未接听]'],
  [{ type: 1, status: 9 }, '[通话请求]'],
])('a call %j reads "%s"', (attach, text) => expect(otherText(message({ type: 'g2', attach }))).toBe(text))
