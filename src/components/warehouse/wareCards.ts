import type { PageTarget } from '@/routes'
import type { WareCard } from '@/serve/order'
import { WareReason, WareStatus } from '@/serve/records/warehouse'
import { addDecimal } from '@/utils/money'

/** Requests need the card's code as a number. */
export const cardNumber = ({ authenticNumber }: Pick<WareCard, 'authenticNumber'>) => Number(authenticNumber)

/** Whether the card is in the warehouse and the user can select it. */
export const isSelectable = (card: WareCard) =>
  card.status === WareStatus.stored && cardNumber(card) > 0 && Number.isSafeInteger(cardNumber(card))

/** The selected cards, as passed to the next page. */
export interface ChosenCards {
  /** Each card's `authenticNumber` as a number, for requests. */
  ids: number[]
  items: WareCard[]
  /** Total price in yuan. */
  prices: number
}

export const describeChosen = (items: WareCard[]): ChosenCards => ({
  ids: items.map(cardNumber),
  items,
  prices: items.reduce((sum, { price }) => addDecimal(sum, Number(price) || 0), 0),
})

interface CardTarget {
  path: PageTarget
  query: Record<string, unknown>
}

/** Order numbers that start with "JC" are internal: there is no page for them. */
const hasPage = (orderNo: unknown) => Boolean(orderNo) && !String(orderNo).startsWith('JC')

/** The page that a tap on a card opens. "payment": the unpaid order for taking the card out. */
export function targetOf(card: WareCard): CardTarget | 'payment' | undefined {
  const { offerId, status, fromOrderType, fromOrderNo, toOrderNo, authenticNumber } = card
  if (offerId) return { path: '/pages/appHome/CardDetail', query: { item: { offerId }, isQuote: 'true' } }
  if (status === WareStatus.unpaid) return 'payment'
  if (status !== WareStatus.shipping) {
    if (fromOrderType === WareReason.fromOrder && hasPage(fromOrderNo))
      return { path: '/pages/order/orderDetail/index', query: { orderNo: fromOrderNo } }
    if (fromOrderType === WareReason.fromAuction && hasPage(fromOrderNo) && status === WareStatus.stored)
      return { path: '/pages/auction/index', query: { auctionItemId: fromOrderNo } }
    if (fromOrderType === WareReason.toAuction && toOrderNo) return { path: '/pages/auction/index', query: { auctionItemId: toOrderNo } }
  }
  return authenticNumber ? { path: '/pages/appHome/CardDetail', query: { tessaKvt: authenticNumber } } : undefined
}
