import type { CatalogueCard } from '@/serve/card'
import { shareWithLog } from '@/services/sharing'
import { getCardImageUrl } from '@/utils/images'

/** The public fields of a card: whether it is the user's favourite stays private. */
const sharedFields = [
  'id',
  'img',
  'title',
  'sportId',
  'year',
  'brand',
  'setName',
  'cardSet',
  'cplayer',
  'player',
  'rc',
  'auto',
  'patch',
] as const satisfies (keyof CatalogueCard)[]

/** `highest`: the highest price in yuan; undefined while unknown. */
export function shareCard(card: CatalogueCard, highest: number | undefined) {
  const { id, img = '', title = '' } = card
  const json = JSON.stringify({
    ...Object.fromEntries(sharedFields.map((field) => [field, card[field]])),
    cabinetId: id,
    cardSetId: id,
    imgs: img,
    rmbPrice: highest?.toFixed(2),
  })
  shareWithLog(
    { title: `【Checklist】${title}`, imageUrl: img && getCardImageUrl(img, false) },
    { shareType: 'tradeDetail', url: 'cabinetShare.html', urlParams: `?data=${encodeURIComponent(json)}`, json },
  )
}
