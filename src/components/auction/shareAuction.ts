/*
 * Shares an auction as a link to a web page that gets its data from the link itself.
 * `shareAuction` reduces the record to its public facts, adds details of the card, and hands the
 * same JSON to the sharing service twice: in the URL and on its own. The data is a snapshot, so
 * price and status stay as they were when shared.
 */
import type { AuctionDetail } from '@/serve/auction'
import type { CabinetCard } from '@/serve/cabinet'
import { shareWithLog } from '@/services/sharing'
import { useUserStore } from '@/store/user'
import { getOssImgurl, largePicture, picturesOf } from '@/utils/images'
import { formatTime } from '@/utils/time'
import { isAuctionOver } from './rules'

/** The public fields of an auction. The record also holds the user's bids, estimate and red packet. */
const publicFields = [
  'auctionItemId',
  'title',
  'imgs',
  'price',
  'usdPrice',
  'currBidIndex',
  'auctionStart',
  'auctionEnd',
  'rawTimeEnd',
  'bidAddCnt',
  'isDelayAuctionType',
  'isSelfSupport',
  'orderStatus',
] as const satisfies (keyof AuctionDetail)[]

/**
 * Copies listed fields only, so a field added to the record stays private until it is added to the
 * list.
 */
export const publicFacts = (auction: AuctionDetail) => Object.fromEntries(publicFields.map((field) => [field, auction[field]]))

const yesOrNo = (is: unknown) => (is ? 'Yes' : 'No')

/** Data for the web page behind the shared link. */
function describeForShare(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { sportId, year = '', brand = '', setName = '', player = '', grade = '', rc, auto, patch } = card ?? {}
  // Without a card, `Number(undefined)` is NaN, which equals no id, so the name is empty.
  const name = useUserStore().sportArray.find(({ id }) => id === Number(sportId))?.name ?? ''
  // `auctionEndStatus` is true while the auction is still running.
  return {
    ...publicFacts(auction),
    auctionEndStatus: !isAuctionOver(auction),
    auctionEndText: formatTime(auction.auctionEnd),
    name,
    year,
    brand,
    setName,
    player,
    grade,
    rc: yesOrNo(rc),
    auto: yesOrNo(auto),
    patch: yesOrNo(patch),
  }
}

export function shareAuction(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { auctionItemId, title, imgs } = auction
  const json = JSON.stringify(describeForShare(auction, card))
  const [picture] = picturesOf(imgs)
  // Titles may contain `&` or `#`, which would cut the query short if the JSON were not encoded.
  shareWithLog(
    { title: 'Tessaro竞价', summary: title, imageUrl: useUserStore().isImgDetailFormatJGP ? largePicture(picture) : getOssImgurl(picture) },
    {
      url: 'auctionShare.html',
      shareType: 'auction',
      notParams: true,
      urlParams: `?auctionItemId=${auctionItemId}&data=${encodeURIComponent(json)}`,
      json,
    },
  )
}
