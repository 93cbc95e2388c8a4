import { reAuctionStates } from '@/components/warehouse/reAuction'
import { cardNumber } from '@/components/warehouse/wareCards'
import type { ReAuctionCard } from '@/serve/order'
import { ReAuctionOrderStatus } from '@/serve/records/warehouse'
import { addDecimal, formatThousands } from '@/utils/money'

const { reviewed, quoted, confirmed, paidOut } = ReAuctionOrderStatus

interface Labels {
  title: string
  /** Label of the total price. */
  total?: string
  /** Label of each card's price. */
  quote?: string
}

/** Labels on the page of a re-auction order, by its status. */
const labels: Record<number, Partial<Labels>> = {
  [quoted]: { title: '等待确认预付报价', total: '总报价', quote: '预付报价' },
  [confirmed]: { total: '打款金额', quote: '预付金额' },
  [paidOut]: { total: '打款金额', quote: '预付金额' },
}
export const labelsOf = (status: number): Labels => ({ title: reAuctionStates[status]?.text ?? '', ...labels[status] })

/** The set of buttons at the foot of the page. */
type Foot = 'none' | 'reviewed' | 'quoted' | 'choosing' | 'service'

export function footOf(status: number | undefined, isChoosing: boolean): Foot {
  if (status === reviewed) return 'reviewed'
  if (status === quoted) return isChoosing ? 'choosing' : 'quoted'
  return status === confirmed || status === paidOut ? 'service' : 'none'
}

/** Sums up the cards whose quotes the user accepts. */
export const summarize = (cards: readonly ReAuctionCard[]) => ({
  count: cards.length,
  /** In yuan. */
  total: formatThousands(cards.reduce((sum, { tsPrice }) => addDecimal(sum, Number(tsPrice) || 0), 0)),
  authenticNumber: cards.map(cardNumber),
})
