import { isAuctionOver } from '@/components/auction/rules'
import { Market, readMarket, soldPicture } from '@/components/card/soldCard'
import { shareWithLog } from '@/services/sharing'
import { getCardImageUrl } from '@/utils/images'
import { asNumber, asRecord, asText, readJson } from '@/platform/records'
import { readSaleTitle } from '@/utils/saleTitle'

/** A sale as its page shows it. */
interface ShownTrade {
  id: string
  originalTitle: string
  /** Object key or URL. */
  image: string
  platform: string
  bids: number
  price: number
  type: Market
  sold_date: string
  /** True while the auction runs: the price is not final. */
  isAuction: boolean
}

/** A link may contain anything: other fields are dropped, so that sharing the sale doesn't pass them on. */
const asTrade = asRecord({
  ...{ id: asText, originalTitle: asText, platform: asText, sold_date: asText, soldDate: asText },
  ...{ image: asText, imageUrl: asText, img: asText, imgOss: asText },
  ...{ bids: asNumber, currBidIndex: asNumber, price: asNumber, type: asNumber, auctionEnd: asNumber },
  ...{ auction: Boolean, isAuction: Boolean },
})

export function readTrade(data: unknown): ShownTrade | undefined {
  const record = readJson(data, asTrade)
  if (!record) return undefined
  const { id = '', originalTitle = '', platform = '', price = 0, type, auctionEnd } = record
  const soldDate = record.sold_date || record.soldDate || ''
  return {
    id,
    // Titles from a search contain highlighting markup.
    originalTitle: readSaleTitle(originalTitle).text,
    image: soldPicture(record) ?? '',
    platform,
    // Rows of running auctions have `currBidIndex` instead.
    bids: record.bids || record.currBidIndex || 0,
    price,
    type: readMarket(type),
    sold_date: soldDate,
    isAuction: !soldDate && (auctionEnd ? !isAuctionOver({ auctionEnd }) : record.auction || record.isAuction),
  }
}

export function shareTrade(trade: ShownTrade) {
  const { originalTitle, image, price, type, isAuction } = trade
  shareWithLog(
    {
      title: `【查卡价】${originalTitle}`,
      summary: `${isAuction ? '当前价格' : '成交价格'} (${type === Market.overseas ? '$' : '￥'}${price})`,
      imageUrl: image && getCardImageUrl(image, false),
    },
    { shareType: 'startCardShare', url: 'startCardShare.html', urlParams: `?data=${encodeURIComponent(JSON.stringify(trade))}` },
  )
}
