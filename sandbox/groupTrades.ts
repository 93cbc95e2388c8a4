/*
 * Runs sales at a fixed price inside groups, with one map of trades as the shared state.
 * `offerTrade` posts the message first and keeps the id that the chat returns, because `withdraw`
 * needs it to point at that message later. A trade starts open and closes once, through
 * `closeTrade` or `takeTrade`; both find it with `findTrade`, which refuses closed ones. The card
 * enters `cards` only when it is sold.
 */
import { SellType, type GroupTradeCardRow, type GroupTradeChange } from '@/serve/order'
import { MessageCode } from '@/utils/cardData'
import { toFen } from '@/utils/money'
import { memberIds } from './accounts'
import { fail, nextId, now, state, timeText } from './answer'
import { briefOf, cards, createCard } from './cabinets'
import { post } from './chat/messages'
import { describePerson } from './people'
import { cardPicture } from './pictures'

// Cards that members sell in their groups at a fixed price. Each is posted in the group's chat, and withdrawn there when
// it is sold or closed.

interface GroupTrade extends Omit<GroupTradeCardRow, 'nickName'> {
  tid: number
  isOpen: boolean
}

const trades = state(() => new Map<number, GroupTrade>())

/**
 * `id` and `time` can be given so that sample trades get predictable ids and chosen times.
 */
type NewTrade = Pick<GroupTrade, 'tid' | 'userId' | 'title' | 'rmbPrice' | 'imgs'> & { id?: number; time?: number }

export function offerTrade({ id = nextId(), time = now(), ...given }: NewTrade): GroupTrade {
  const { tid, userId, title, rmbPrice, imgs } = given
  // Trade 101 gets the cabinet id 690101. The id must not belong to another card, because
  // `takeTrade` would overwrite that card.
  const cabinetId = 690_000 + id
  const { idServer: msgId } = post({
    scene: 'team',
    from: String(userId),
    to: String(tid),
    time,
    type: 'custom',
    attach: {
      msgType: MessageCode.groupTrade,
      data: {
        tradeID: id,
        cardInfo: [{ cabinetId, title, userId, rmbPrice: rmbPrice.toFixed(2), imgs }],
        opActionList: [{ opMethod: 'add', msgID: '' }],
        status: 0,
        time,
      },
    },
    pushInfo: { needPush: true, needPushBadge: true, pushContent: 'TA发布了一张球星卡，快来看看吧' },
  })
  const trade = { ...given, id, msgId, cabinetId, createdAt: timeText(time), updateAt: timeText(time), isOpen: true }
  trades.set(id, trade)
  return trade
}

/**
 * A missing id becomes NaN, which finds nothing, so it fails just like an unknown or closed trade.
 */
const findTrade = (id: number | undefined) => {
  const trade = trades.get(Number(id))
  return trade?.isOpen ? trade : fail(500, '该卡片已售出或已关闭')
}

/**
 * Whether the trade is open is checked first, so even its owner can't change or close it again
 * afterwards.
 */
const findOwn = (id: number | undefined, userId: number) => {
  const trade = findTrade(id)
  return trade.userId === userId ? trade : fail(500, '只能修改自己的卡片')
}

/** Changes a card for sale. Its message in the chat keeps the old data. */
export const changeTrade = (userId: number, { Id, desc, rmbPrice, imgs }: Partial<GroupTradeChange>) =>
  void Object.assign(findOwn(Id, userId), {
    ...(desc && { title: desc }),
    ...(rmbPrice !== undefined && { rmbPrice }),
    ...(imgs && { imgs }),
    updateAt: timeText(now()),
  })

/**
 * The trade stays in the map, and `isOpen` alone hides it from `tradesIn`. The message goes out in
 * the seller's name even when a purchase caused it.
 */
function withdraw(trade: GroupTrade, title: string) {
  trade.isOpen = false
  const data = { opActionList: [{ opMethod: 'del', msgID: trade.msgId, title }] }
  post({ scene: 'team', from: String(trade.userId), to: String(trade.tid), type: 'custom', attach: { msgType: MessageCode.control, data } })
}

export const closeTrade = (userId: number, id: number | undefined) => withdraw(findOwn(id, userId), '已失效')

/** Ends the sale and returns the data for the buyer's order. */
export function takeTrade(buyerId: number, id: number | undefined) {
  const trade = findTrade(id)
  const { tid, userId, cabinetId, title, imgs, rmbPrice } = trade
  // Checked before anything changes, so a refused buyer leaves the trade open.
  if (userId === buyerId) fail(500, '不能购买自己的卡片')
  // `createCard` supplies the remaining fields. The trade's own values must follow the spread to
  // win over the sample ones. The card still belongs to the seller here.
  const card = { ...createCard(cabinetId, userId, 1), title, imgs, rmbPrice, switchSt: 0 }
  cards.set(cabinetId, card)
  // Nothing since the lookup waits for anything, so a second buyer finds the trade closed.
  withdraw(trade, '已售出')
  // The trade's price is in yuan and the order's in fen: 35.5 becomes 3550.
  return { tid, sellType: SellType.sale, buyerId, sellerId: userId, buyerPay: toFen(rmbPrice), sellerCabinetBrief: [briefOf(card)] }
}

/** Newest first. */
export const tradesIn = (tid: number): GroupTradeCardRow[] =>
  [...trades.values()]
    .filter((trade) => trade.isOpen && trade.tid === tid)
    .map(({ isOpen: _isOpen, tid: _tid, ...trade }) => ({ ...trade, nickName: describePerson(trade.userId)?.nickName ?? '' }))
    .reverse()

/** Adds `count` sample cards for sale. The last one was offered at `until`. */
export function seedTrades(tid: number, sellers: readonly (number | undefined)[], count: number, until: number) {
  // Goes from oldest to newest in steps of five hours: with a count of 3, the first is ten hours
  // before `until`. A `tid` ending in 2 gives the ids 201, 202 and so on, so more than 100 trades
  // would run into the ids of the next digit.
  for (let n = 0; n < count; n += 1) {
    const picture = 30 + n * 3
    // Sellers take turns. An empty list gives the index NaN and so falls back to the first member.
    const userId = sellers[n % sellers.length] ?? memberIds[0] ?? 0
    const { title = '' } = createCard(0, userId, picture)
    offerTrade({
      id: (tid % 10) * 100 + n + 1,
      tid,
      userId,
      title,
      rmbPrice: [860, 128, 35.5, 4120, 66][n % 5] ?? 66,
      imgs: cardPicture(picture),
      time: until - (count - 1 - n) * 5 * 3_600_000,
    })
  }
}
