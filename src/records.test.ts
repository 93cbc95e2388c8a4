/*
 * Feeds damaged copies of valid records to the chat store, the notice rows, the stored sessions,
 * the launch arguments and the saved searches, and fails when one of them throws. `replaceParts`
 * makes the copies, and `startChats` builds a store on a client without a server. Chat records
 * enter the store by the first snapshot or by `hear`. What the store then holds goes to
 * `renderRows`, which mounts it in one app and collects the errors.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, defineComponent, h, ref, type VNode } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { recordCards } from '@/components/chat/card/cardStates'
import { chatLine, groupLine } from '@/components/chat/chatLine'
import { provideChat } from '@/components/chat/message/chatContext'
import MessageRow from '@/components/chat/message/MessageRow.vue'
import MsgList from '@/components/chat/MsgList.vue'
import GroupNoticeCard from '@/components/notice/GroupNoticeCard.vue'
import NoticeRow from '@/components/notice/NoticeRow.vue'
import type { PlatformAccount } from '@/components/notice/readNotice'
import { readSearch } from '@/components/search/savedSearch'
import GroupSettings from '@/pages/cardFriends/group-set/index.vue'
import { readTrade } from '@/pages/cardTransaction/parts/shownTrade'
import { kits, type ChatClient, type ChatStore } from '@/platform/im'
import type { Listener } from '@/platform/im/client'
import { createStore } from '@/platform/im/kit'
import type { SentMessage, Snapshot, TeamRecord } from '@/platform/im/protocol'
import { setLaunchArguments } from '@/platform/phoneAnswers'
import { setStorage } from '@/platform/storage'
import { openLaunchArguments } from '@/services/launch/links'
import { persistStores } from '@/store/persist'
import { useSessionStore } from '@/store/session'

// Other people's apps may write anything into records that this app reads. These tests take a valid record and replace each part
// in turn by a wrong value.

// Thousands of rows are rendered.
vi.setConfig({ testTimeout: 60_000 })

/**
 * The last value has a `toString` and a `valueOf` that aren't functions, so turning it into text
 * or a number throws a TypeError. `'x'` isn't valid JSON, so parsing it throws too. `[null]`
 * passes a check for an array, but reading a field of its item throws.
 */
const wrong = [7, 'x', null, [null], { toString: 1, valueOf: 1 }]

/**
 * Yields the five wrong values in place of the whole sample, then copies with one nested value
 * replaced, at any depth. `{ a: 1, b: [2] }` gives 20 results: 5 for the whole, 5 for `a`, 5 for
 * the list and 5 for its item. The sample itself is never changed, and copies share the parts that
 * weren't replaced.
 */
function* replaceParts(sample: unknown): Generator<unknown> {
  yield* wrong
  // JSON texts contain records too.
  if (typeof sample === 'string' && /^[{[]/.test(sample)) for (const other of replaceParts(JSON.parse(sample))) yield JSON.stringify(other)
  // `typeof null` is 'object', and `Object.entries(null)` would throw, so null ends here like
  // numbers and text.
  if (typeof sample !== 'object' || sample === null) return
  // For lists the names are index texts such as '0', hence `Number(name)` for `with`, which
  // returns a changed copy.
  for (const [name, value] of Object.entries(sample)) {
    for (const other of replaceParts(value)) yield Array.isArray(sample) ? sample.with(Number(name), other) : { ...sample, [name]: other }
  }
}

/**
 * Stands in for what `usePage` returns. The id '9' is also that of `team` below and of the chat in
 * `renderRows`. The `on…` methods ignore their callbacks, which therefore never run here.
 */
const page = {
  query: { id: '9' },
  overlays: 'body',
  onTop: ref(true),
  onShow() {},
  onHide() {},
  onBack() {},
  onBarButton() {},
  open: vi.fn(),
  setBarButton() {},
  setTitle() {},
  registerOverlay: () => () => {},
  opener: { on() {}, emit() {} },
}
// Vitest moves this call above the imports, when `page` isn't initialised yet. The factory
// therefore reads it only inside `usePage`, once a component calls that. The module's other
// exports stay the real ones.
vi.mock('@/platform/pages', async (original) => ({ ...(await original<object>()), usePage: () => page }))

/** Renders all rows together and returns their texts. Fails with the errors that rows have thrown. */
function renderRows(rows: VNode[]): string[] {
  const place = document.createElement('div')
  // The comma expression calls `provideChat` during setup and then returns the render function.
  // Each row gets its own `section`, so that the texts can be collected row by row.
  const app = createApp(defineComponent(() => (provideChat({ scene: 'team', to: '9' }), () => rows.map((row) => h('section', [row])))))
  const faults: unknown[] = []
  // With a handler, a row that throws doesn't stop the others from mounting, so one run reports
  // the errors of several rows.
  app.config.errorHandler = (error) => faults.push(error)
  app.config.warnHandler = () => {}
  app.mount(place)
  const texts = [...place.querySelectorAll('section')].map(({ textContent }) => textContent ?? '')
  app.unmount()
  // Checked after unmounting, so that errors thrown while rows are removed count too.
  expect(faults).toEqual([])
  return texts
}

const me = '5'
const nothing: Snapshot = {
  me: { account: me, nick: '我', avatar: '' },
  users: [],
  sessions: [],
  deleted: [],
  teams: [],
  members: [],
  notices: [],
  blacklist: [],
  friends: [],
  broadcasts: [],
  receipts: [],
  serviceUnread: 0,
}

/**
 * Builds a store on a client that answers every `ask` with an empty list, then hands it a snapshot
 * in which `state` replaces whole fields of `nothing`. `createStore` must call `listen` before it
 * returns: `listener?.` would otherwise skip the snapshot silently. `hear` passes later pushes to
 * the same listener.
 */
function startChats(state: Partial<Snapshot> = {}): { store: ChatStore; hear: Listener['onPush'] } {
  let listener: Listener | undefined
  const client = {
    options: { account: me },
    connectState: ref('connected'),
    ask: () => Promise.resolve([]),
    listen: (one: Listener) => ((listener = one), () => {}),
    emit() {},
    on: () => () => {},
    now: () => 0,
    user: { getUsersNameCardFromServer: () => Promise.resolve([]) },
  } as unknown as ChatClient
  const store = createStore(client)
  Object.assign(kits, { $UIKitNIM: client, $UIKitStore: store })
  listener?.onSnapshot({ ...nothing, ...state })
  return { store, hear: (push, missed) => listener?.onPush(push, missed) }
}

beforeEach(() => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  setStorage('userId', Number(me))
})

const card = {
  userId: 6,
  cabinetId: 1,
  title: '卡',
  rmbPrice: 9,
  imgs: 'a.jpg',
  switchSt: 7,
  avatarOss: 'a.jpg',
  nickName: '卖家',
  orderNo: '1',
  img: 'a.jpg',
  authenticNumber: '1',
}
const album = {
  userId: 6,
  nickName: '卖家',
  avatarOss: 'a.jpg',
  userCabinetGroupName: '篮球',
  cabinetGroupId: 1,
  cabinetList: [{ imgs: 'a.jpg' }],
}
const order = {
  negociationId: 1,
  orderNo: '1',
  sellType: 0,
  sellerUserId: 6,
  currentOrderStatus: 2,
  subOrderStatus: 0,
  operatorUserId: 6,
  applierId: 6,
  bidUserId: 6,
  notesId: 1,
  tradeID: 1,
}
/**
 * The message carries the fields of `order`, a card and `album` at once, so that the same data
 * serves each card code. `jsonData` and `pushContent` are JSON texts, so `replaceParts` opens them
 * and replaces their inner values as well.
 */
const posted = (
  msgType: number,
  data: object = { ...order, cardInfo: [card], jsonData: JSON.stringify(album), opActionList: [{ opMethod: 'add', msgID: '', title: '' }] },
): Partial<SentMessage> => ({
  ...{ type: 'custom', fromClientType: 'Server', attach: { msgType, data } },
  pushInfo: { pushContent: JSON.stringify({ address: '上海', detailAddress: '1 号' }) },
})
const file = { url: 'http://localhost/chat/files/a.jpg', name: 'a.jpg', size: 3, ext: 'jpg', w: 1, h: 1 }
const mention = {
  yxAitMsg: { 5: { text: '@我' } },
  yxReplyMsg: { idClient: '1', scene: 'p2p', from: '6', to: '5', idServer: '1', time: 1 },
}

test.each<[name: string, message: Partial<SentMessage>]>([
  ['text', { type: 'text', body: '@我 [Laugh] https://a.example', ext: JSON.stringify(mention) }],
  ...(['image', 'video', 'file', 'audio'] as const).map((type): [string, Partial<SentMessage>] => [type, { type, attach: file }]),
  ['call', { type: 'g2', attach: { type: '1', status: 1 } }],
  [
    'notification',
    {
      type: 'notification',
      attach: {
        type: 'updateTeam',
        team: { name: '群', ext: '{"yxAllowAt":"all"}' },
        users: [{ account: '6', nick: '六' }],
        accounts: ['6'],
        account: '6',
      },
    },
  ],
  ['made up card', { ...posted(1), fromClientType: 'Web' }],
  ...[2, 6, 97, 98, 99, 101].map((code): [string, Partial<SentMessage>] => [`card ${code}`, posted(code)]),
])('a chat and its row in lists render any message: %s', (_, { fromClientType = 'Web', ...sample }) => {
  const { store, hear } = startChats()
  // Even numbers go to the group '9', odd ones to the direct chat with '6', so both kinds of chat
  // get damaged messages. `fromClientType` was taken out of the sample and is never damaged.
  const messages = [...replaceParts(sample)].map((changed, n) => {
    const scene = n % 2 ? 'p2p' : 'team'
    // The fields after the spread override damaged ones, so every message still has its own id, a
    // rising time and a chat to go to. When the whole sample was replaced, 7 and null add no
    // fields, while 'x' adds a field '0'.
    return {
      ...Object(changed),
      idServer: `${n}`,
      scene,
      from: '6',
      fromNick: '六',
      to: scene === 'p2p' ? me : '9',
      time: n + 1,
      fromClientType,
    }
  })
  // The line is read directly after each push, because a later message in the same chat takes over
  // `lastMsg`.
  const lines = messages.map((message, n) => {
    hear({ n, push: 'message', data: { message, unread: 1 } }, false)
    return (message.scene === 'team' ? groupLine : chatLine)(store.uiStore.sessionList[0]?.lastMsg)
  })
  const read = [...store.msgStore.getMsg('p2p-6'), ...store.msgStore.getMsg('team-9')]
  recordCards(read)
  // Equal counts show that the store has dropped or merged no message.
  expect([read.length, lines.filter((line) => typeof line !== 'string')]).toEqual([messages.length, []])
  expect(renderRows(read.map((message) => h(MessageRow, { entry: { message, hasTime: true } }))).filter((text) => text === '')).toEqual([])
})

const team: TeamRecord = {
  ...{
    teamId: '9',
    name: '群',
    avatar: '',
    intro: '',
    announcement: '',
    owner: '6',
    memberNum: 1,
    level: 9,
    createTime: 1,
    updateTime: 1,
    mute: false,
  },
  ...{ joinMode: 'noVerify', beInviteMode: 'noVerify', inviteMode: 'all', updateTeamMode: 'all', updateExtMode: 'all' },
}
const preference = {
  agentLevel: 1,
  cardData: { year: '2020', rc: { name: '全部', id: 10003 } },
  sportList: [{ id: 1, name: '篮球', ename: 'Basketball' }],
  playerList: [{ id: 1, cname: '库里', name: 'Curry' }],
}

test('a group can be left, whatever its owner and members have written into its record', () => {
  const member = { account: me, teamId: '9', type: 'normal' as const, joinTime: 1, mute: false, bitConfigMask: 0 }
  const words = { name: '群', intro: '', ext: '{"yxAllowAt":"all"}', serverExt: JSON.stringify(preference), nickInTeam: '我' }
  for (const changed of replaceParts(words)) {
    // `Object` turns null into an empty record, so that reading `nickInTeam` from it doesn't
    // throw.
    startChats({ teams: [{ ...team, ...Object(changed) }], members: [{ ...member, nickInTeam: Object(changed).nickInTeam }] })
    expect(renderRows([h(GroupSettings)])[0]).toContain('退出群聊')
  }
})

const action = { title: '通知', eventUrl: '/pages/my/index', eventName: '查看' }
test.each<[account: PlatformAccount, code: number, data: object]>([
  ['10', 202, { ...action, content: '内容', img: 'a.jpg', imgTitle: '图' }],
  ['10', 106, { ownerId: 6, nickName: '卖家', avatarOss: 'a.jpg', list: [card] }],
  ['12', 107, { amount: 100, sellType: 3 }],
  ['12', 201, { msg: '通过', needConnectService: 1 }],
  [
    '11',
    203,
    {
      ...action,
      auctionInfoList: [{ auctionItemId: 1, title: '卡', imgs: 'a.jpg', finalPrice: 1, auctionEnd: 1 }],
      img: 'a.jpg',
      searchParamInfo: '{"keyword":"a"}',
    },
  ],
])('the notices of account %s render any data in code %i', (account, code, data) => {
  const { store, hear } = startChats()
  // `posted` supplies the message type and the 'Server' client, and its `attach` is overwritten
  // below. There `msgType` keeps its right value, and only the data are damaged.
  const envelope = { scene: 'p2p', from: account, to: me, ...posted(code) }
  ;[...replaceParts(data)].forEach((changed, n) =>
    hear(
      {
        n,
        push: 'message',
        data: { message: { ...envelope, idServer: `${n}`, time: n + 1, attach: { msgType: code, data: changed } }, unread: 1 },
      },
      false,
    ),
  )
  renderRows(store.msgStore.getMsg(`p2p-${account}`).map((message) => h(NoticeRow, { message, account })))
})

test('group notices render any application', () => {
  const notice = {
    type: 'applyTeam',
    state: 'none',
    from: '6',
    to: '9',
    time: 1,
    idServer: '1',
    attach: { toTeam: team, fromUser: { account: '6', nick: '六', avatar: '' } },
  }
  const { store } = startChats({ notices: [...replaceParts(notice)].map((changed, n) => ({ ...Object(changed), idServer: `${n}` })) })
  const { applyMsgList } = store.uiStore
  // The sample gives 145 records: 5 for the whole notice, 30 for its six plain fields and 110 for
  // `attach`. The low bound leaves room for records that the store leaves out, but an empty list,
  // which would render without errors, fails.
  expect(applyMsgList.length).toBeGreaterThan(20)
  renderRows(applyMsgList.map((one) => h(GroupNoticeCard, { notice: one })))
})

test('the app starts, whatever chats an older release has stored', () => {
  const chat = {
    id: 'p2p-6',
    to: '6',
    unread: 1,
    updateTime: 1,
    lastMsg: { from: '6', type: 'text', body: '在吗' },
    stickTopInfo: { isStickOnTop: true },
  }
  const rows: VNode[] = []
  for (const changed of replaceParts({
    orderedP2PSessions: [chat],
    allSession: { [me]: { orderedP2PSessions: [chat], sessionP2PMap: { 'p2p-6': chat } } },
    applyList: { [me]: { 1: { type: 'applyTeam' } } },
  })) {
    setStorage('session', changed)
    const pinia = createPinia()
    // Pinia holds plugins back until it is installed in an app, so without this empty app
    // `persistStores` wouldn't run.
    createApp({}).use(pinia.use(persistStores))
    setActivePinia(pinia)
    const session = useSessionStore()
    session.markRead(['p2p-7'])
    session.setSession([{ id: 'p2p-8', to: '8', scene: 'p2p', unread: 0, updateTime: 1 }])
    const { orderedP2PSessions = [] } = session.allSession[me] ?? {}
    expect(orderedP2PSessions[0]?.id).toBe('p2p-8')
    // The first session is the new 'p2p-8', so only those after it can come from storage.
    rows.push(...orderedP2PSessions.slice(1).map((one) => h(MsgList, { session: one })))
  }
  expect(renderRows(rows).filter((text) => text === '')).toEqual([])
})

test('links and saved searches with wrong values throw no errors', async () => {
  const launch = {
    cabinetId: 1,
    groupCard: { to: '9', msg: '{"tradeID":1}', tradeID: 1 },
    cardDetail: { ratingValue: '1', grade: 'PSA 10' },
    startCard: { id: 1, originalTitle: '卡', image: 'a.jpg', price: 1 },
  }
  for (const changed of replaceParts(launch)) {
    setLaunchArguments(JSON.stringify(changed))
    // Awaited, so that a rejected promise fails the test. No results are compared: the test fails
    // only when something throws.
    await openLaunchArguments()
    readTrade(Object(changed).startCard)
  }
  const search = { keyword: '库里', cardType: '篮球', rc: 1, priceMin: 1, aiPriceMax: 2 }
  for (const changed of replaceParts(search)) readSearch({ id: 1, jsonData: JSON.stringify(changed), searchTag: 0, noticeFlag: 0 })
})
