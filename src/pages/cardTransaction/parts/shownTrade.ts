import { soldPicture, type Market } from '@/components/card/soldCard'
import { shareWithLog } from '@/services/sharing'
import { getCardImageUrl } from '@/utils/images'
import { readJson, readNumber, readText } from '@/utils/query'
import { readSaleTitle } from '@/utils/saleTitle'

/** A sale as its page shows it. */
export interface ShownTrade {
  id: string
  originalTitle: string
  /** Object key or address. */
  image: string
  platform: string
  bids: number
  price: number
  type: Market
  sold_date: string
}

/** A link may hold anything: what else stands in the record is left out, and leaves with nobody. */
export function readTrade(data: unknown): ShownTrade | undefined {
  const record = readJson<Record<string, unknown> | null>(data)
  if (typeof record !== 'object' || record === null) return undefined
  return {
    id: readText(record.id),
    // Searches leave marks in it.
    originalTitle: readSaleTitle(readText(record.originalTitle)).text,
    image: readText(soldPicture(record)),
    platform: readText(record.platform),
    bids: readNumber(record.bids) ?? 0,
    price: readNumber(record.price) ?? 0,
    type: readNumber(record.type) === 0 ? 0 : 1,
    sold_date: readText(record.sold_date || record.soldDate),
  }
}

export function shareTrade(trade: ShownTrade) {
  const { originalTitle, image, price, type } = trade
  shareWithLog(
    { title: `【查卡价】${originalTitle}`, summary: `成交价格 (${type === 0 ? '$' : '￥'}${price})`, imageUrl: image && getCardImageUrl(image, false) },
    { shareType: 'startCardShare', url: 'startCardShare.html', urlParams: `?data=${encodeURIComponent(JSON.stringify(trade))}` },
  )
}
