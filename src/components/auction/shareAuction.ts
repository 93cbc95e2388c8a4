import type { AuctionDetail } from '@/serve/auction'
import type { CabinetCard } from '@/serve/cabinet'
import { shareWithLog } from '@/services/sharing'
import { useUserStore } from '@/store/user'
import { getOssImgurl } from '@/utils/images'

const answer = (is: unknown) => (is ? 'Yes' : 'No')

/** What the share page reads. */
function describeForShare(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { sportId, year = '', brand = '', setName = '', player = '', grade = '', rc, auto, patch } = card ?? {}
  const name = useUserStore().sportArray.find(({ id }) => id === Number(sportId))?.name ?? ''
  // The user's own highest bid is nobody else's business.
  return { ...auction, lastBidPrice: undefined, name, year, brand, setName, player, grade, rc: answer(rc), auto: answer(auto), patch: answer(patch) }
}

export function shareAuction(auction: AuctionDetail, card: CabinetCard | undefined) {
  const { auctionItemId, title, imgs } = auction
  const json = JSON.stringify(describeForShare(auction, card))
  shareWithLog(
    { title: 'Tessaro竞价', summary: title, imageUrl: getOssImgurl(imgs.split(',')[0], useUserStore().isImgDetailFormatJGP, '', true) },
    {
      url: 'auctionShare.html',
      shareType: 'auction',
      notParams: true,
      urlParams: `?auctionItemId=${auctionItemId}&data=${encodeURIComponent(json)}`,
      json,
    },
  )
}
