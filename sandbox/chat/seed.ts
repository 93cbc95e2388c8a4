/*
 * Fills the chat store with sample conversations, system notices and groups, seen mainly from the
 * collector's account. Stories go through `postConversation`, which works out message times
 * backwards from an end point and hands each message to `post`. Batches of one conversation are
 * posted from old to new, because `chat.conversations` keeps messages oldest first. Unread counts
 * are set by hand after the posts they refer to, so a line added to the end of a story may need a
 * new count. Times are relative to `now()`, so the samples have the same age after each reset.
 */
import type { MessageAttach, SentMessage, TeamRecord } from '@/platform/im/protocol'
import { MessageCode } from '@/utils/cardData'
import { broker, collector, memberIds, newcomer, seller } from '../accounts'
import { now, state } from '../answer'
import { auctions } from '../auctions'
import { cardsOf, describeCard } from '../cabinets'
import { seedTrades } from '../groupTrades'
import { cardPicture } from '../pictures'
import { players } from '../sports'
import { sampleVideo, sentPicture } from './files'
import { post } from './messages'
import { chat, openSession } from './state'
import { addMembers, applyTeam, createTeam, badgesOf } from './teams'

/**
 * Chat accounts are strings, while card and order data use the numeric ids. Both forms appear
 * below: `me` as a sender, `collector` as an `operatorUserId`.
 */
const me = String(collector)
const shop = String(seller)
const agent = String(broker)
const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/**
 * Only the two ends are required. `postConversation` adds a scene, a client type and a time.
 */
type SampleMessage = Partial<SentMessage> & Pick<SentMessage, 'from' | 'to'>

/** Posts a conversation that ends at `until`, with `step` ms between the messages. */
function postConversation(until: number, step: number, story: SampleMessage[]) {
  // The last message falls one `step` before `until`: three messages with a step of 5 minutes that
  // end 2 hours ago are 2:15, 2:10 and 2:05 hours old. `said` is spread after the defaults, so a
  // story can set `scene: 'team'` or `fromClientType: 'Server'`, but before `time`, so it can't
  // move a message.
  return story.map((said, n) => post({ scene: 'p2p', fromClientType: 'Web', ...said, time: Math.round(until - (story.length - n) * step) }))
}

/**
 * The result has no `from`, `to` or `body`, so callers spread it into a message that names at
 * least the two ends.
 */
const fromServer = (msgType: number, data: object, pushContent: string) => ({
  type: 'custom' as const,
  fromClientType: 'Server',
  attach: { msgType, data },
  pushInfo: { needPush: true, needPushBadge: true, pushContent },
})

/** The seller's cards for sale, as the collector sees them. */
const listForSale = () =>
  cardsOf(seller)
    .filter(({ type, status, switchSt = 0 }) => !type && !status && switchSt % 2)
    .map((card) => describeCard(card, collector))

/**
 * Plays one sale from the first question to the rating. The order messages share one order number,
 * and `currentOrderStatus` goes from 2 to 3 to 4 with the captions for payment, shipping and
 * receipt, so new steps must fit that order.
 */
function postTradeChat() {
  // Stays an array even if no card is for sale: `cardInfo` is then empty and both pictures fall
  // back to an empty string.
  const cardInfo = listForSale().slice(0, 1)
  const [front = '', back = ''] = cardInfo[0]?.imgs.split(',') ?? []
  // `more` is spread last and can replace even the body, as the recalled message below does.
  const mine = (body: string, more: Partial<SentMessage> = {}): SampleMessage => ({ from: me, to: shop, body, ...more })
  const theirs = (body: string, more: Partial<SentMessage> = {}): SampleMessage => ({ from: shop, to: me, body, ...more })
  const attached = (type: 'image' | 'video' | 'file' | 'audio' | 'g2', attach: MessageAttach) => ({ type, attach })
  const orderNo = 'CK20240518000017'
  const order = { orderNo, sellType: 2, sellerUserId: seller, cardInfo }

  const earlier = [
    '卡面有没有白边？',
    '四个角都很尖，背面右下有一点点压痕。',
    '能不能对着灯拍一张？',
    '稍等，我拿台灯。',
    '这批是整箱拆的吗？',
    '对，上周刚拆的两箱。',
  ]
  // Repeats the six lines seven times, with even positions from the collector and odd ones from
  // the seller. The number of lines in `earlier` has to stay even, or the speakers swap in every
  // second round.
  const smallTalk = Array.from({ length: 42 }, (_, n): SampleMessage => {
    const text = earlier[n % earlier.length] ?? ''
    return n % 2 ? theirs(text) : mine(text)
  })
  const past = postConversation(now() - 6 * day, 9 * minute, smallTalk)
  // Position 40 of 42. Since 40 is even and 40 % 6 = 4, this is the collector's question about
  // whole boxes, and `yxReplyMsg` can name `me` as its sender. An odd length would put one of the
  // seller's lines here.
  const question = past.at(-2)
  // Needs the ids that `post` returned, so the old talk has to be posted first. Without a question
  // this is undefined, and `theirs` then uses its empty default.
  const reply = question && {
    ext: JSON.stringify({
      yxReplyMsg: { idClient: question.idClient, scene: 'p2p', from: me, to: shop, idServer: question.idServer, time: question.time },
    }),
  }

  // Twenty messages 7 minutes apart take 140 minutes, so the first is 3 days, 2 hours and 20
  // minutes old.
  postConversation(now() - 3 * day, 7 * minute, [
    mine('', fromServer(MessageCode.cards, { cardInfo }, '我想要')),
    mine('这张还在吗？[Laugh]'),
    theirs('在的，昨天刚上架。', reply),
    theirs('', attached('image', { url: sentPicture(front), name: 'front.jpg', size: 182_400, ext: 'jpg', w: 750, h: 1050 })),
    theirs('', attached('image', { url: sentPicture(back), name: 'back.jpg', size: 176_200, ext: 'jpg', w: 750, h: 1050 })),
    theirs('', attached('video', { url: `/chat/files/${sampleVideo}`, name: 'card.webm', ext: 'webm', dur: 3000, w: 360, h: 480 })),
    mine('光泽很好 [Thumbs Up] 评级报告有吗？'),
    theirs('', attached('file', { url: sentPicture(front), name: '评级报告.jpg', size: 96_000, ext: 'jpg' })),
    theirs('官网也能查：https://example.com/cert/81234567 编号在卡砖背面。'),
    mine('', attached('g2', { type: '1', status: 4 })),
    mine(
      '',
      fromServer(MessageCode.plan, { negociationId: 1, cardInfo, opActionList: [{ opMethod: 'add', msgID: '' }] }, '我提交了交易方案'),
    ),
    theirs('可以，这个价成交。'),
    mine('', fromServer(MessageCode.payment, { ...order, currentOrderStatus: 2, operatorUserId: collector }, '我已付款')),
    theirs('', fromServer(MessageCode.shipping, { ...order, currentOrderStatus: 3, operatorUserId: seller }, '我已发货')),
    theirs('顺丰发出了，明天到。'),
    mine('', fromServer(MessageCode.receipt, { ...order, currentOrderStatus: 4, operatorUserId: collector }, '我已收货')),
    mine('收到了，包装很仔细，谢谢！'),
    theirs('发错了', { recalled: true, body: '' }),
    theirs('', fromServer(MessageCode.rating, { ...order, currentOrderStatus: 4, subOrderStatus: 51 }, '我已评价')),
    theirs('下次有新货先发您看。'),
  ])
  // These are 16 and 14 minutes old and both come from the seller, which matches the count of 2
  // set next. `describeSession` walks back from the newest message by that count, so the two have
  // to agree.
  postConversation(now() - 12 * minute, 2 * minute, [theirs('今晚八点有一场专场，都是新秀签字。'), theirs('有您上次问的那张。')])
  openSession(me, `p2p-${shop}`).unread = 2
  openSession(shop, `p2p-${me}`).unread = 0

  postConversation(now() - 2 * hour, 5 * minute, [
    { from: me, to: agent, body: '想送评三张，多久能回？' },
    { from: agent, to: me, body: '普通档大概四十个工作日，加急十五天。' },
    { from: me, to: agent, body: '那走普通档吧。' },
  ])
  openSession(me, `p2p-${agent}`).unread = 0
  // Filed under the account whose messages were read. Its time is later than the whole
  // conversation above.
  chat.receipts.set(me, new Map([[`p2p-${agent}`, { sessionId: `p2p-${agent}`, idClient: '', msgReceiptTime: now() }]]))
  const friendship = (account: string) => ({ account })
  // A friendship is stored once for each side, so a pair needs an entry in both lists. `set`
  // replaces the whole list.
  chat.friends.set(me, [friendship(shop), friendship(agent)])
  chat.friends.set(shop, [friendship(me)])
  chat.friends.set(agent, [friendship(me)])
}

/** Marks a message as a new card. Messages with only other operations change earlier cards. */
const shown = { opActionList: [{ opMethod: 'add', msgID: '' }] }

/** Posts one message of every kind that the other conversations lack. */
function postOtherKinds() {
  const other = '10014'
  const [card] = listForSale()
  // Wraps the card only if there is one, so the list never holds undefined.
  const cardInfo = card ? [card] : []
  const order = { orderNo: 'CK20240518000018', sellType: 0, sellerUserId: Number(other), cardInfo }
  const said = (type: 'audio' | 'geo' | 'tip' | 'file', attach?: MessageAttach, body = ''): SampleMessage => ({
    from: other,
    to: me,
    type,
    attach,
    body,
  })
  // `shown` is spread after `data`, so its `opActionList` wins over one in `data`.
  const posted = (msgType: number, data: object, caption: string): SampleMessage => ({
    from: other,
    to: me,
    ...fromServer(msgType, { ...data, ...shown }, caption),
  })
  // Twelve messages 11 minutes apart, so the oldest lies 132 minutes before the end point. Some
  // values are JSON inside a string, such as `jsonData` and the caption of the pickup message, and
  // need parsing of their own.
  postConversation(now() - 8 * day, 11 * minute, [
    said('audio', { url: `/chat/files/${sampleVideo}`, name: 'voice.webm', ext: 'webm', dur: 3000 }),
    said('geo', { title: '上海市徐汇区漕溪北路', lat: 31.19, lng: 121.43 }),
    said('tip', undefined, '请在平台内完成交易'),
    said('file', { url: sentPicture(cardPicture(2)), name: '收藏清单.xlsx', size: 24_800, ext: 'xlsx' }),
    posted(MessageCode.refund, { ...order, currentOrderStatus: 2, subOrderStatus: 1, applierId: collector }, '我申请退款'),
    posted(
      MessageCode.pickup,
      { ...order, currentOrderStatus: 2 },
      JSON.stringify({ address: '上海市徐汇区', detailAddress: '漕溪北路 88 号' }),
    ),
    posted(
      MessageCode.address,
      {
        ...order,
        currentOrderStatus: 2,
        applierId: Number(other),
        jsonData: JSON.stringify({ addressId: 1, diliveryType: 0, orderNo: order.orderNo }),
      },
      '我申请修改地址',
    ),
    posted(
      MessageCode.gift,
      { cardInfo: { orderNo: 'ZS20240518000001', img: card?.imgs, title: card?.title, authenticNumber: '90600009' } },
      '我赠送了一张卡片',
    ),
    posted(MessageCode.cards, { cardInfo }, '发送了一张卡片'),
    posted(MessageCode.arrived, { ...order, operatorUserId: Number(other) }, '已到中转站'),
    posted(MessageCode.planClosed, { bidUserId: Number(other) }, '交易已经关闭'),
    posted(MessageCode.cancelled, { ...order, currentOrderStatus: 5, applierId: Number(other) }, '用户取消订单'),
  ])
  openSession(me, `p2p-${other}`).unread = 0
}

function postNotices() {
  // Takes the recipient as a number, like the ids from `accounts`, and converts it to the string
  // that chat uses.
  const notice = (from: string, to: number, said: ReturnType<typeof fromServer>): SampleMessage => ({ from, to: String(to), ...said })
  const welcome = {
    title: '欢迎来到 Tessaro',
    content: '完善资料后，可以上架卡片、参加竞价。',
    img: cardPicture(2),
    imgTitle: '新手指南',
    eventUrl: '/pages/my/index',
  }
  // The collector is left out here, because the longer series below already contains its welcome.
  for (const account of [seller, broker, newcomer]) {
    postConversation(now() - 5 * hour, minute, [notice('10', account, fromServer(MessageCode.notice, welcome, welcome.title))])
  }
  // Takes positions 20, 21 and 22 in the insertion order of the map. With fewer auctions the list
  // is shorter or empty.
  const subscribed = [...auctions.values()].slice(20, 23).map(({ auctionItemId, card, picture, standing, end }) => ({
    auctionItemId,
    title: card.title,
    imgs: `/oss/${cardPicture(picture)}`,
    finalPrice: standing.price,
    auctionEnd: end,
  }))
  // Offers the second card for sale, as the trade chat uses the first. With only one card for sale
  // the list is empty.
  const drop = { ownerId: seller, nickName: '晨光卡社', avatarOss: `userUpImage/avatars/${seller}.jpg`, list: listForSale().slice(1, 2) }
  // Four notices 3 hours apart that end 20 hours ago: they are 32, 29, 26 and 23 hours old.
  postConversation(now() - 20 * hour, 3 * hour, [
    notice('10', collector, fromServer(MessageCode.notice, welcome, welcome.title)),
    notice('10', collector, fromServer(MessageCode.cardClub, { msg: '您的卡社认证已通过。', needConnectService: 0 }, '卡社认证通知')),
    notice('10', collector, fromServer(MessageCode.topUp, { amount: 50_000, sellType: 3 }, '钱包充值成功')),
    notice('10', collector, fromServer(MessageCode.priceDrop, drop, '您关注的商品降价啦')),
  ])
  // One timeline spread over three senders, and so over three conversations, at 12, 11 and 10
  // hours ago.
  postConversation(now() - 9 * hour, hour, [
    notice(
      '12',
      collector,
      fromServer(
        MessageCode.notice,
        { title: '寄售合同已生成', content: '请在三天内确认委托寄售合同。', eventUrl: '', eventName: '' },
        '寄售合同已生成',
      ),
    ),
    notice('11', collector, fromServer(MessageCode.search, { title: '“新秀 签字”有新的竞价', auctionInfoList: subscribed }, '有新的竞价')),
    { from: '7', to: me, body: '这里是平台助手。' },
  ])
  // Leaves the last two of the four notices from '10' unread.
  openSession(me, 'p2p-10').unread = 2
}

/** Groups without the collector. */
const otherGroups: [name: string, intro: string][] = [
  ['网球卡小圈子', '只聊网球，欢迎晒卡'],
  ['棒球卡收藏交流', '老卡新卡都聊，求购请带预算'],
  ['足球卡开箱直播预告', '每晚九点，群里报名'],
  ['周末卡展同行', '拼车、拼桌、一起逛'],
  ['编号卡猎人', '五十编以内的都来'],
  [
    '新手入门答疑',
    '先看公告，再提问，大家都是从零开始的。评级、保存、寄送、防骗，常见的问题群公告里都有答案。晒卡请拍清楚四角，求购请写明预算；私下交易出了问题，群里没有人能替你要回来。',
  ],
  ['球衣卡交换', '一换一，不补差价'],
  ['赛车卡同好会', ''],
  ['北方线下换卡', '沈阳、大连、长春，每月一次'],
  ['收藏整理术', '卡册、卡夹、防潮箱'],
  ['签字真伪讨论', '发图请拍正面、侧光各一张'],
  ['高尔夫卡冷门区', '人少，但是都懂'],
  ['评级拆盒组', '退回的卡也欢迎来聊'],
  ['入门级百元卡', '单张不超过一百元'],
  ['冰球卡仓库', '长期收，长期出'],
  ['新秀赛季追踪', '每周一更新'],
  ['拼箱拆卡报名', '满员即开'],
  ['怀旧卡片馆', '二十年以上的才算老'],
]

function postGroupChats() {
  // `more` is spread last, so it can replace any field here, and its `intro` also goes into
  // `serverExt` as `comment`. The creation time follows from the id: 5000001 times 10 ms is about
  // 13.9 hours ago, and a higher id gives a slightly older group.
  const group = (teamId: string, name: string, owner: string, members: string[], more: Partial<TeamRecord> = {}) =>
    createTeam(
      {
        teamId,
        name,
        owner,
        avatar: `userUpImage/avatars/${Number(teamId) % 100_000}.jpg`,
        serverExt: JSON.stringify({ ...badgesOf(owner), comment: more.intro ?? '', sportList: [], playerList: [] }),
        createTime: now() - Number(teamId) * 10,
        ...more,
      },
      members,
    )
  // Changes the member in place, without a push or a notification in the chat. Does nothing if the
  // group or the member doesn't exist.
  const member = (teamId: string, account: string, change: object) => {
    const found = chat.teams.get(teamId)?.members.get(account)
    if (found) Object.assign(found, change)
  }
  const talk = (teamId: string, ago: number, lines: [from: string, body: string, ext?: object][]) =>
    postConversation(
      now() - ago,
      4 * minute,
      lines.map(([from, body, ext]) => ({ scene: 'team', from, to: teamId, body, ...(ext && { ext: JSON.stringify(ext) }) })),
    )
  const mention = (account: string, text: string) => ({
    yxAitMsg: { [account]: { text, segments: [{ start: 0, end: text.length, broken: false }] } },
  })

  // The collector owns 5000001, manages 5000002, is a normal member of 5000003 and is muted in
  // 5000004. It starts outside 5000005 and 5000006.
  group('5000001', '新秀签字研究所', me, [shop, '10011', '10012', '10014', '10015'], { intro: '只聊新秀签字', announcement: '发卡请标价' })
  group('5000002', '上海线下换卡', '10012', [me, '10011', '10016', '10017'], { intro: '每周六下午，徐家汇' })
  member('5000002', me, { type: 'manager' })
  group('5000003', '篮球卡竞价交流', shop, [me, agent, '10014', '10015', '10018'], { joinMode: 'noVerify', intro: '竞价前后聊一聊' })
  group('5000004', '评级卡求购', agent, [me, '10012', '10015', '10018'], { intro: '只收评级卡' })
  member('5000004', me, { mute: true })
  group('5000005', '送评拼单群', agent, ['10016', '10017'], { beInviteMode: 'needVerify', intro: '凑满二十张发一批' })
  group('5000006', '海棠卡社会员群', '10051', ['10013', '10016', '10019'], { joinMode: 'needVerify', intro: '新货先在群里看' })
  for (const [n, [name, intro]] of otherGroups.entries()) {
    // Picks 2 to 7 entries, 3 places apart, and the first becomes the owner. For n = 7 that is 2 +
    // 1 = 3 entries at positions 7, 10 and 13, wrapped at the end of `memberIds`.
    const [owner = shop, ...members] = Array.from({ length: 2 + (n % 6) }, (_, at) => String(memberIds[(n + at * 3) % memberIds.length]))
    // Takes up to three players: n = 3 gives positions 6, 7 and 8, while n = 4 gives none.
    const known = players.slice(n * 2, n * 2 + (n % 4)).map((player) => `${player.cname}/${player.name}`)
    // Lower than the ids above, because a new group gets the highest id plus one.
    group(String(4_999_901 + n), name, owner, members, {
      intro,
      joinMode: n % 3 ? 'needVerify' : 'noVerify',
      serverExt: JSON.stringify({ ...badgesOf(owner), comment: intro, players: known }),
    })
  }

  const [card] = listForSale()
  const author = { userId: 10014, nickName: '卡友', avatarOss: 'userUpImage/avatars/10014.jpg' }
  const shared = (msgType: number, data: object, caption: string): SampleMessage => ({
    scene: 'team',
    from: '10014',
    to: '5000003',
    ...fromServer(msgType, { ...data, ...shown }, caption),
  })
  postConversation(now() - 8 * day, 11 * minute, [
    shared(MessageCode.post, { notesId: 1, jsonData: JSON.stringify(author), cardInfo: [card] }, '分享了一篇帖子'),
    shared(
      MessageCode.album,
      { jsonData: JSON.stringify({ ...author, cabinetGroupId: '', cabinetList: [{ imgs: card?.imgs }] }) },
      '分享了交易卡册',
    ),
  ])
  seedTrades(5_000_003, [10014, 10015, 10018], 22, now() - 2 * hour)
  seedTrades(5_000_001, [10011, collector, 10014], 3, now() - 4 * hour)
  // Marks these messages as read.
  for (const teamId of ['5000001', '5000003'])
    for (const account of chat.teams.get(teamId)?.members.keys() ?? []) openSession(account, `team-${teamId}`).unread = 0
  // Posted after the loop that clears the counts, so that loop doesn't cover these lines.
  talk('5000001', 3 * hour, [
    ['10011', '今天拆到一张好东西'],
    ['10014', '晒一下'],
    [me, '坐等'],
    ['10015', '@林远 你上次那张出了吗？', mention(me, '@林远')],
  ])
  talk('5000002', 26 * hour, [
    ['10012', '@所有人 这周六照旧，两点开始', mention('ait_all', '@所有人')],
    ['10016', '收到'],
    [me, '我带两盒过去'],
  ])
  talk('5000003', 50 * minute, [
    [shop, '今晚八点专场，清单在橱窗'],
    ['10018', '有银折吗'],
  ])
  talk('5000004', 2 * day, [['10015', '求购一张九分以上的新秀']])
  // Has to follow the group posts above. The one unread message in 5000001 is the line that
  // mentions the collector, and the two in 5000003 are both lines of its talk.
  for (const [teamId, unread] of Object.entries({ '5000001': 1, '5000002': 0, '5000003': 2, '5000004': 0 }))
    openSession(me, `team-${teamId}`).unread = unread

  // This group keeps the default 'needVerify', so the request stays open with its owner, the
  // collector.
  applyTeam('10013', '5000001')
  // The group asks invited people first, so the collector gets an open invitation and is not a
  // member yet.
  addMembers(agent, { teamId: '5000005', accounts: [me] })
}

// `state` runs this at the start, and after each reset, once the chats are empty.
state(() => {
  postTradeChat()
  postNotices()
  postGroupChats()
  postOtherKinds()
  return {}
})
