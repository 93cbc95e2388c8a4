import {
  orderApi,
  OrderStatus,
  type GroupCardTradeBody,
  type GroupTradeCardRow,
  type GroupTradeChange,
  type OrderInfo,
} from '@/serve/order'
import type { Loaded } from '@/serve/operation'
import { isMe } from '@/utils/account'
import { pageOptions } from '@/serve/request'

const pageSize = 50
/** Nobody offers more cards in a group than so many pages hold. */
const mostPages = 20

/** Looks through all cards on offer in a group. Success without data: there is none like that. */
export async function findTrade(
  tid: number,
  isWanted: (trade: GroupTradeCardRow) => boolean,
  loadOptions = pageOptions,
): Loaded<GroupTradeCardRow> {
  for (let pageNumber = 1; ; pageNumber += 1) {
    const reply = await orderApi.getTradingCardsList({ tid, pageNumber, pageSize }, loadOptions)
    const rows = reply?.data ?? []
    const found = rows.find(isWanted)
    if (found || rows.length < pageSize || pageNumber === mostPages) return reply && { ...reply, data: found }
  }
}

/** Whether the group's list shows what was sent. Nothing when it did not come. */
export async function isSaved({
  tid,
  desc,
  imgs,
  rmbPrice,
  Id,
  type,
}: GroupCardTradeBody | GroupTradeChange): Promise<boolean | undefined> {
  const shows = (trade: GroupTradeCardRow) => trade.title === desc && trade.imgs === imgs && Number(trade.rmbPrice) === rmbPrice
  // A new card has a photo of its own, which no other has.
  const reply = await findTrade(tid, (trade) => (Id ? trade.id === Id : isMe(trade.userId) && shows(trade)))
  if (reply?.resultCode !== 200) return undefined
  return type === 'del' ? !reply.data : reply.data !== undefined && shows(reply.data)
}

/** The number of the order by which the user has bought a card; empty for none, nothing when nobody can say. */
export async function findPurchase(tid: number, { cabinetId, userId: sellerId }: GroupTradeCardRow): Promise<string | undefined> {
  const reply = await orderApi.getOrderList({ tid, type: 2, status: [OrderStatus.unpaid], pageNumber: 1, pageSize })
  if (reply?.resultCode !== 200) return undefined
  const isIt = ({ sellerId: seller, cabinetBrief }: OrderInfo) =>
    seller === sellerId && cabinetBrief?.some((card) => card.cabinetId === cabinetId)
  return reply.data?.orders?.find(isIt)?.orderNo ?? ''
}

/** Nobody buys for a price that they can't see. */
export const hasPrice = ({ rmbPrice }: { rmbPrice?: unknown }) => String(rmbPrice ?? '').trim() !== '' && Number(rmbPrice) >= 0

const most = 9_999_999

/** What keeps a card from being offered at a price; empty while it can be. */
export function findPriceFault(price: string): string {
  if (price.trim() === '') return '请填写价格'
  if (!/^\d+(\.\d{0,2})?$/.test(price.trim())) return '价格最多两位小数'
  return Number(price) > most ? `价格不能超过${most}` : ''
}
