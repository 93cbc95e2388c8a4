import type { CabinetCard } from '@/serve/cabinet'
import { OrderStatus, WareReason, WareStatus, type CabinetBrief, type WareCard } from '@/serve/order'
import { CardStatus, CardType } from '@/serve/records/cabinet'
import { broker, collector, seller } from './accounts'
import { fail, addSamples, nextId, now, state, getOrCreate, timeText } from './answer'
import { cards, createCard, unlisted } from './cabinets'
import { orders } from './orders'
import { pictureOf } from './pictures'

// The transfer warehouse's records of its stored cards. Stored cards have a `wareCabinetId`.

const titles = ['在仓库', '待竞价', '正在竞价', '已在柜中', '被转移', '正在发货', '申请上拍中', '待支付运费']

interface StorageRecord extends Pick<WareCard, 'status' | 'fromOrderType' | 'fromOrderNo' | 'toOrderNo'> {
  createdAt: string
  updatedAt: string
  /** The card is also shown in its owner's cabinet, where it can be listed. */
  isInCabinet: boolean
}

const records = state(() => new Map<number, StorageRecord>())

/** Sample cards arrived on different past days, new cards now. */
const arrivalTime = (cabinetId: number) => timeText(now() - (cabinetId < 1_000_000 ? (1 + (cabinetId % 40)) * 83_000_000 : 0))
const recordOf = ({ cabinetId }: CabinetCard) =>
  getOrCreate(records, cabinetId, (): StorageRecord => ({
    status: WareStatus.stored,
    createdAt: arrivalTime(cabinetId),
    updatedAt: arrivalTime(cabinetId),
    isInCabinet: false,
  }))

/** Derives the status: for a card that is being sent to its owner, it depends on the order. */
function statusOf(card: CabinetCard): number {
  const { status, toOrderNo } = recordOf(card)
  const order = status === WareStatus.unpaid ? orders.get(String(toOrderNo)) : undefined
  if (card.type === CardType.forOffers && card.status === CardStatus.listed) return WareStatus.inCabinet
  if (!order) return status
  if (order.status === OrderStatus.unpaid) return WareStatus.unpaid
  return order.status === OrderStatus.cancelled ? WareStatus.stored : WareStatus.shipping
}

const isAvailable = (card: CabinetCard) => Boolean(card.wareCabinetId) && statusOf(card) === WareStatus.stored

export function changeStorageRecord(card: CabinetCard, change: Partial<StorageRecord>) {
  Object.assign(recordOf(card), change, { updatedAt: timeText(now()) })
}

export function describeStoredCard(card: CabinetCard): WareCard {
  const { isInCabinet, ...record } = recordOf(card)
  const { authenticNumber = '', title = '', imgs, rmbPrice, offerId, cabinetId } = card
  const status = statusOf(card)
  return {
    authenticNumber,
    title,
    imgs,
    price: rmbPrice,
    offerId,
    ...record,
    status,
    statusTitle: titles[status],
    ...(isInCabinet && { cabinetId }),
  }
}

/** Returns the user's cards with these authentication numbers. Fails if one isn't in the warehouse, or is being sold or shipped. */
export const findStoredCards = (userId: number, numbers: readonly (number | string)[]) =>
  numbers.map((number) => {
    if (!Number.isSafeInteger(number)) fail(500, '鉴真编码不正确')
    const card = [...cards.values()].find((one) => one.userId === userId && Number(one.authenticNumber) === number)
    return card && isAvailable(card) ? card : fail(500, '卡片不在中转仓')
  })

/** Stores a card for a user. */
export function storeCard(userId: number, { cabinetId, title, imgs, rmbPrice }: CabinetBrief, fromOrderNo?: string): CabinetCard {
  const id = cards.has(cabinetId) ? cabinetId : nextId()
  const card = { ...(cards.get(id) ?? createCard(id, userId, pictureOf(imgs) ?? 0)), userId, title, imgs, rmbPrice: Number(rmbPrice) }
  Object.assign(card, { ...unlisted, offerId: undefined, wareCabinetId: id + 300_000, authenticNumber: String(90_000_000 + id) })
  cards.set(id, card)
  records.delete(id)
  changeStorageRecord(card, fromOrderNo ? { fromOrderType: WareReason.fromOrder, fromOrderNo } : {})
  return card
}

/** Sample cards in the warehouse. */
const stored: [userId: number, picture: number, yuan: number][] = [
  [collector, 38, 12_600],
  [collector, 3, 5704],
  [collector, 17, 8],
  [collector, 33, 3680],
  [collector, 41, 920],
  [collector, 9, 168.5],
  [seller, 22, 1450],
  [broker, 27, 780],
]
addSamples(() => {
  for (const [index, [userId, picture, yuan]] of stored.entries()) {
    const card = createCard(610_001 + index, userId, picture, { rmbPrice: yuan })
    cards.set(card.cabinetId, card)
    storeCard(userId, { ...card, title: card.title ?? '', rmbPrice: yuan })
    changeStorageRecord(card, { createdAt: arrivalTime(card.cabinetId) })
  }
})
