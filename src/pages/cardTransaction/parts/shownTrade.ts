import { soldPicture, type Market } from '@/components/card/soldCard'
import { shareWithLog } from '@/services/sharing'
import { getCardImageUrl } from '@/utils/images'
import { readJson, readNumber, readText } from '@/utils/query'
import { readSaleTitle } from '@/utils/saleTitle'

/** A sale as its page shows it. */
interface ShownTrade {
  id: string
  originalTitle: string
  /** Object key or address. */
  image: string
  platform: string
  bids: number
  price: number
  type: Market
  sold_date: string
  /** Still being auctioned: the price is no last one. */
  isAuction: boolean
}

/** A link may hold anything: what else stands in the record is left out, and leaves with nobody. */
export function readTrade(data: unknown): ShownTrade | undefined {
  const record = readJson<Record<string, unknown> | null>(data)
  if (typeof record !== 'object' || record === null) return undefined
  const soldDate = readText(record.sold_date || record.soldDate)
  return {
    id: readText(record.id),
    // Searches leave marks in it.
    originalTitle: readSaleTitle(readText(record.originalTitle)).text,
    image: readText(soldPicture(record)),
    platform: readText(record.platform),
    // As the row has it that leads here.
    bids: readNumber(record.bids) || readNumber(record.currBidIndex) || 0,
    price: readNumber(record.price) ?? 0,
    type: readNumber(record.type) === 0 ? 0 : 1,
    sold_date: soldDate,
    isAuction: !soldDate && Boolean(record.auction || record.isAuction),
  }
}

export function shareTrade(trade: ShownTrade) {
  const { originalTitle, image, price, type, isAuction } = trade
  shareWithLog(
    { title: `【查卡价】${originalTitle}`, summary: `${isAuction ? '当前价格' : '成交价格'} (${type === 0 ? '$' : '￥'}${price})`, imageUrl: image && getCardImageUrl(image, false) },
    { shareType: 'startCardShare', url: 'startCardShare.html', urlParams: `?data=${encodeURIComponent(JSON.stringify(trade))}` },
  )
}
