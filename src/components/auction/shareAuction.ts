import type { AuctionDetail } from '@/serve/auction'
import type { CabinetCard } from '@/serve/cabinet'
import { shareWithLog } from '@/services/sharing'
import { useUserStore } from '@/store/user'
import { getOssImgurl, largePicture, picturesOf } from '@/utils/images'
import { formatTime } from '@/utils/time'
import { isAuctionOver } from './rules'

/** What anybody may know of an auction. The record also holds what the user bid, thinks it worth and has drawn. */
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

export const publicFacts = (auction: AuctionDetail) => Object.fromEntries(publicFields.map((field) => [field, auction[field]]))

const answer = (is: unknown) => (is ? 'Yes' : 'No')

/** For the share page. */
function describeForShare(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { sportId, year = '', brand = '', setName = '', player = '', grade = '', rc, auto, patch } = card ?? {}
  const name = useUserStore().sportArray.find(({ id }) => id === Number(sportId))?.name ?? ''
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
    rc: answer(rc),
    auto: answer(auto),
    patch: answer(patch),
  }
}

export function shareAuction(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { auctionItemId, title, imgs } = auction
  const json = JSON.stringify(describeForShare(auction, card))
  const [picture] = picturesOf(imgs)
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
