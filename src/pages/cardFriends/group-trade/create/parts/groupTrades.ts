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
/** Limit against endless paging; no group has more cards on sale. */
const maxPages = 20

/** Searches all cards on sale in a group. A successful response without data means that no card matches. */
export async function findTrade(
  tid: number,
  isWanted: (trade: GroupTradeCardRow) => boolean,
  loadOptions = pageOptions,
): Loaded<GroupTradeCardRow> {
  for (let pageNumber = 1; ; pageNumber += 1) {
    const reply = await orderApi.getTradingCardsList({ tid, pageNumber, pageSize }, loadOptions)
    const rows = reply?.data ?? []
    const found = rows.find(isWanted)
    if (found || rows.length < pageSize || pageNumber === maxPages) return reply && { ...reply, data: found }
  }
}

/** Whether the group's list shows the saved change; undefined when the request fails. */
export async function isSaved({
  tid,
  desc,
  imgs,
  rmbPrice,
  Id,
  type,
}: GroupCardTradeBody | GroupTradeChange): Promise<boolean | undefined> {
  const shows = (trade: GroupTradeCardRow) => trade.title === desc && trade.imgs === imgs && Number(trade.rmbPrice) === rmbPrice
  // A new card has no id yet, but its uploaded photo is unique.
  const reply = await findTrade(tid, (trade) => (Id ? trade.id === Id : isMe(trade.userId) && shows(trade)))
  if (reply?.resultCode !== 200) return undefined
  return type === 'del' ? !reply.data : reply.data !== undefined && shows(reply.data)
}

/** Returns the number of the user's unpaid order for a card: empty when there is none, undefined when the request fails. */
export async function findPurchase(tid: number, { cabinetId, userId: sellerId }: GroupTradeCardRow): Promise<string | undefined> {
  const reply = await orderApi.getOrderList({ tid, type: 2, status: [OrderStatus.unpaid], pageNumber: 1, pageSize })
  if (reply?.resultCode !== 200) return undefined
  const isMatch = ({ sellerId: seller, cabinetBrief }: OrderInfo) =>
    seller === sellerId && cabinetBrief?.some((card) => card.cabinetId === cabinetId)
  return reply.data?.orders?.find(isMatch)?.orderNo ?? ''
}

/** Cards without a visible price can't be bought. */
export const hasPrice = ({ rmbPrice }: { rmbPrice?: unknown }) => String(rmbPrice ?? '').trim() !== '' && Number(rmbPrice) >= 0

const maxPrice = 9_999_999

/** Returns the error text for an invalid price; empty for a valid one. */
export function findPriceFault(price: string): string {
  if (price.trim() === '') return '请填写价格'
  if (!/^\d+(\.\d{0,2})?$/.test(price.trim())) return '价格最多两位小数'
  return Number(price) > maxPrice ? `价格不能超过${maxPrice}` : ''
}
