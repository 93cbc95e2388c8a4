import type { BackOrigin, Query } from '@/platform/pages'
import { readText } from '@/utils/query'

/** The paying page with what it needs to look up the payment; nothing when no page waits for one. */
export function returnPath(query: Query, from: BackOrigin): string | undefined {
  const backUrl = readText(query.backUrl)
  if (!backUrl) return undefined
  const added = [
    !backUrl.includes('payOrderNo=') && `payOrderNo=${encodeURIComponent(readText(query.orderNo))}`,
    readText(query.isOrderList) && 'isOrderList=1',
    readText(query.isCardList) && 'isCardList=1',
    readText(query.isWareHouseQuote) === '1' && 'isWareHouseQuote=1',
    from !== 'code' && 'isBack=1',
  ].filter(Boolean)
  return [backUrl, ...added].join('&').replace(/^([^?&]*)&/, '$1?')
}
