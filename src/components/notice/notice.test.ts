/*
 * Covers how messages of the platform accounts are read and run, and how a join request or an
 * invitation is answered. The reading tests are plain calls. The answering tests share a set-up:
 * `beforeEach` gives a new store and a user id, `play` puts fake chat stores into the global
 * `kits`, and `afterEach` takes them out again. They compare the session store's state after the
 * answer with the expected one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ChatError, chatCodes, kits, type IMMessage, type TeamNotice } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { useSessionStore } from '@/store/session'
import { answerGroupNotice } from './answerGroupNotice'
import { picturesOfPush, readNotice, runNotice, runSearchPush, type PlatformAccount } from './readNotice'

const write = (from: string, fields: Partial<IMMessage>) =>
  ({ type: 'custom', scene: 'p2p', sessionId: `p2p-${from}`, from, body: '', ...fields }) as IMMessage

// An undefined `kind` means that the message is left out: 'g2' is no known type, and the last row
// comes from account 12 while the list of 10 is read. Code 202 is a notice from account 10 but
// unknown text from 11, where even the push text is ignored.
test.each<[account: PlatformAccount, from: string, fields: Partial<IMMessage>, kind: string | undefined, text?: string]>([
  ['10', '10', { attach: { msgType: 202, data: {} } }, 'notice'],
  ['12', '12', { attach: { msgType: 107, data: {} } }, 'topUp'],
  ['10', '10', { attach: { msgType: 2 }, pushInfo: { pushContent: '我已付款' } }, 'text', '我已付款'],
  ['10', '10', { attach: { msgType: 2 } }, 'text', '【未定义消息】'],
  ['11', '11', { attach: { msgType: 203 } }, 'search'],
  ['11', '11', { attach: { msgType: 202 }, pushInfo: { pushContent: '通知' } }, 'text', '【未定义消息】'],
  ['10', '10', { type: 'tip', body: '提示' }, 'text', '提示'],
  ['10', '10', { type: 'g2' }, undefined],
  ['10', '12', { type: 'text', body: '别处的' }, undefined],
])('in the list of %s, a message of %s with %j is read as %s', (account, from, fields, kind, text) => {
  const notice = readNotice(write(from, fields), account)
  expect([notice?.kind, notice?.kind === 'text' ? notice.text : undefined]).toEqual([kind, text])
})

test('the card of a price drop keeps the fields that its chat and its album need', () => {
  const card = { cabinetId: 1, userId: 6, nickName: '卖家', title: '卡', imgs: 'a.jpg', rmbPrice: 9, switchSt: 4, subType: 2 }
  const notice = readNotice(write('10', { attach: { msgType: 106, data: { ownerId: 6, list: [card] } } }), '10')
  expect(notice).toMatchObject({ kind: 'priceDrop', data: { list: [card] } })
})

test('a saved search takes precedence over the action, and a web page gets the title of its list', async () => {
  const open = vi.fn()
  const page = { open } as unknown as Moves
  const eventUrl = 'https://example.com/a'
  // Both fields are set, yet only the search page opens. The second expected call comes from
  // `runNotice`, which gets no title and falls back to the `webTitle` of account 12.
  await runSearchPush(page, { searchParamInfo: '{"keyword":"a"}', eventUrl })
  await runNotice(page, { eventUrl }, '12')
  expect(open.mock.calls).toEqual([
    ['/pages/appHome/appSearch/index', { searchParamInfo: '{"keyword":"a"}' }],
    ['/pages/pay/payWeb', { url: eventUrl, title: '合同消息' }],
  ])
  // The second address already has `x-oss-process`, so the format is appended after a comma
  // instead of starting a new parameter.
  expect(picturesOfPush('https://a/1.jpg,https://a/2.jpg?x-oss-process=image/resize')).toEqual([
    'https://a/1.jpg?x-oss-process=image/format,jpg',
    'https://a/2.jpg?x-oss-process=image/resize,image/format,jpg',
  ])
})

const application: TeamNotice = {
  type: 'applyTeam',
  state: 'none',
  from: '8',
  to: '5000001',
  time: 1,
  idServer: 'a',
  attach: {} as TeamNotice['attach'],
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The session store keeps its notices by user, which is why the tests read them as
  // `applyList[5]`.
  setStorage('userId', 5)
})

afterEach(() => void Object.assign(kits, { $UIKitNIM: undefined, $UIKitStore: undefined }))

/** `state`: the notice's state in the chat service after the answer. */
function play(answering: (notice: object) => Promise<void>, notice: TeamNotice, state = notice.state) {
  const teamStore = { passTeamApplyActive: answering, rejectTeamInviteActive: answering }
  Object.assign(kits, {
    $UIKitNIM: { connectState: { value: 'connected' } },
    $UIKitStore: { teamStore, uiStore: { applyMsgList: [{ ...notice, state }] } },
  })
}

// `kept` is the state left in the session store, and `times` the number of requests that three
// calls send. A refusal while the service still has 'none' is stored as 'deleted', which blocks
// later answers. A full group keeps 'none', so the third call sends again.
test.each<[string, () => Promise<void>, found: TeamNotice['state'], kept: TeamNotice['state'], times: number]>([
  ['is sent once for two taps, and for a repeated application', async () => undefined, 'pass', 'pass', 1],
  ['with a lost response is not sent again', () => Promise.reject(new ChatError(chatCodes.timeout, '请求超时')), 'pass', 'pass', 1],
  [
    'that another manager has already given counts as success',
    () => Promise.reject(new ChatError(chatCodes.notFound, '该申请已处理')),
    'pass',
    'pass',
    1,
  ],
  ['that is refused is not sent again', () => Promise.reject(new Error('该申请已处理')), 'none', 'deleted', 1],
  ['to a full group can be sent again', () => Promise.reject(new ChatError(chatCodes.teamFull, '')), 'none', 'none', 2],
])('an answer %s', async (_, outcome, found, kept, times) => {
  const answering = vi.fn(outcome)
  play(answering, application, found)
  const session = useSessionStore()
  session.setApplyList([application, { ...application, time: 2, idServer: 'b' }])
  const known = () => Object.values(session.applyList[5] ?? {})
  expect(known()).toHaveLength(1)
  // Pages hold the notice as it was when they opened.
  await Promise.all([answerGroupNotice(application, true), answerGroupNotice(application, true)])
  // The two calls above overlap, so the second one stops at the `running` check. This one starts
  // after both and is held back only by a stored state other than 'none'.
  await answerGroupNotice(application, true)
  expect([answering.mock.calls, known().map(({ state }) => state)]).toEqual([
    Array.from({ length: times }, () => [{ teamId: '5000001', from: '8' }]),
    [kept],
  ])
})

// For an invitation only `notFound` ends the notice; `isOver` counts other refusals only for join
// requests.
test.each([
  ['a dismissed group can no longer be answered', chatCodes.notFound, 'deleted'],
  ['a full group can still be answered', chatCodes.teamFull, 'none'],
])('an invitation into %s', async (_, code, state) => {
  const invitation: TeamNotice = { ...application, type: 'teamInvite' }
  play(() => Promise.reject(new ChatError(code, '')), invitation)
  const session = useSessionStore()
  session.setApplyList([invitation])
  expect(await answerGroupNotice(invitation, false)).toBe(false)
  expect(Object.values(session.applyList[5] ?? {}).map((one) => one.state)).toEqual([state])
})
