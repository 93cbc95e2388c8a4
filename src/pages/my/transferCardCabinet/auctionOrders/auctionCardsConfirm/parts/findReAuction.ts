import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import { cardNumber } from '@/components/warehouse/wareCards'
import type { AgentUser } from '@/serve/auction'
import { dataOf } from '@/serve/operation'
import { orderApi, ReAuctionOrderStatus, WareStatus } from '@/serve/order'
import type { Outcome } from '@/services/outcome'

export interface AuctionSubmission {
  authenticNumber: number[]
  /** The selected broker, if any. */
  agent?: Pick<AgentUser, 'userId' | 'nickName'>
}

/**
 * Checks whether the cards were submitted for auction through this broker. Returns a text if something else has happened to them,
 * such as a request from the account's other phone, and undefined if a request failed.
 */
export async function findReAuction({ authenticNumber: ids, agent }: AuctionSubmission): Promise<Outcome | undefined> {
  const cards = await fetchWarehouseCards(ids)
  if (!cards) return undefined
  if (cards.length < ids.length) return '卡片已不在中转仓'
  const movedCard = cards.find(({ status }) => status !== WareStatus.stored)
  if (!movedCard) return false
  const orders = dataOf(await orderApi.wareReAuctionList({ pageNumber: 1, pageSize: 10, orderStatus: ReAuctionOrderStatus.reviewed }))?.list
  if (!orders) return undefined
  for (const { orderNo, cardCount } of orders) {
    if (cardCount !== ids.length) continue
    const detail = dataOf(await orderApi.wareReAuctionDetail({ orderNo, pageNumber: 1, pageSize: cardCount }))
    if (!detail) return undefined
    const isOurs = detail.list?.every((card) => ids.includes(cardNumber(card)))
    // Orders contain only the broker's name. Without a broker, the record may be empty.
    if (isOurs && (detail.agentUserInfo?.nickName ?? '') === (agent?.nickName ?? '')) return true
  }
  return describeStatus(movedCard)
}
