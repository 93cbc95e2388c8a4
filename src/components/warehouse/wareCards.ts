import type { PageTarget } from '@/routes'
import type { WareCard } from '@/serve/order'
import { WareReason, WareStatus } from '@/serve/records/warehouse'
import { addDecimal } from '@/utils/money'

/** In requests the code under which the platform keeps a card is a number. */
export const numberOf = ({ authenticNumber }: Pick<WareCard, 'authenticNumber'>) => Number(authenticNumber)

/** It lies there, and something can be done with it. */
export const isHeld = (card: WareCard) => card.status === WareStatus.stored && numberOf(card) > 0 && Number.isSafeInteger(numberOf(card))

/** What a page learns of cards that were chosen for it. */
export interface ChosenCards {
  /** `authenticNumber`, as requests want it. */
  ids: number[]
  items: WareCard[]
  /** Yuan, all together. */
  prices: number
}

export const describeChosen = (items: WareCard[]): ChosenCards => ({
  ids: items.map(numberOf),
  items,
  prices: items.reduce((sum, { price }) => addDecimal(sum, Number(price) || 0), 0),
})

/** Which of them have left the warehouse. Nobody knows it of those below the last one that a shorter list still shows. */
export function findLeft(before: readonly WareCard[], now: readonly WareCard[], isWhole: boolean): WareCard[] {
  const here = new Set(now.map(numberOf))
  const stay = before.map((card) => here.has(numberOf(card)))
  return before.filter((_, index) => !stay[index] && (isWhole || stay.includes(true, index)))
}

interface Place {
  path: PageTarget
  query: Record<string, unknown>
}

/** Numbers of the platform's own books lead nowhere. */
const isOpen = (orderNo: unknown) => Boolean(orderNo) && !String(orderNo).startsWith('JC')

/** Where a tap on a card leads; "payment" to the order whose fee it waits for. */
export function placeOf(card: WareCard): Place | 'payment' | undefined {
  const { offerId, status, fromOrderType, fromOrderNo, toOrderNo, authenticNumber } = card
  if (offerId) return { path: '/pages/appHome/CardDetail', query: { item: { offerId }, isQuote: 'true' } }
  if (status === WareStatus.unpaid) return 'payment'
  if (status !== WareStatus.shipping) {
    if (fromOrderType === WareReason.fromOrder && isOpen(fromOrderNo))
      return { path: '/pages/order/orderDetail/index', query: { orderNo: fromOrderNo } }
    if (fromOrderType === WareReason.fromAuction && isOpen(fromOrderNo) && status === WareStatus.stored)
      return { path: '/pages/auction/index', query: { auctionItemId: fromOrderNo } }
    if (fromOrderType === WareReason.toAuction && toOrderNo) return { path: '/pages/auction/index', query: { auctionItemId: toOrderNo } }
  }
  return authenticNumber ? { path: '/pages/appHome/CardDetail', query: { tessaKvt: authenticNumber } } : undefined
}
