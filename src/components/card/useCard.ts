/*
 * Assembles what a card's page shows from up to three records: the card or listing, its owner and
 * the signed-in user. The owner's id comes out of the first record, so that lookup waits for it;
 * it is skipped for the user's own card, where the viewer's record serves as the owner's. If both
 * ids are given, `offerId` decides what is loaded. The result exposes getters, so callers see
 * later loads.
 */
import { computed } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { dataOf, type LoadOptions, type Loaded } from '@/serve/operation'
import { orderApi, type OfferListing } from '@/serve/order'
import { userApi } from '@/serve/user'
import { toQiyu } from '@/services/customerService'
import { loadSports } from '@/services/sports'
import { currentUserId, isMe, isSignedIn } from '@/utils/account'
import { largePicture, picturesOf } from '@/utils/images'
import { createSingleFlight } from '@/utils/timing'

/** Fields that listings lack and take from their card. */
const cardFields = [
  'sportId',
  'year',
  'brand',
  'setName',
  'player',
  'playerIds',
  'printNoS',
  'grade',
  'barcodeId',
  'authenticNumber',
  'auto',
  'rc',
  'patch',
  'quality',
  'cardSet',
  'status',
  'isFavorite',
] as const

/**
 * Where both types have a field, the listing's type counts, except for `offerId`. Everything is
 * optional, since either source can supply the record.
 */
type ShownCard = Partial<Omit<CabinetCard, keyof OfferListing> & Omit<OfferListing, 'offerId'>> & Pick<Partial<CabinetCard>, 'offerId'>

/**
 * The card can only be requested once the listing has named its `cabinetId`. Its fields replace
 * the listing's, even with undefined where the card lacks one; without card data the listing is
 * returned alone.
 */
async function readListing(offerId: number, loadOptions: LoadOptions): Loaded<ShownCard> {
  const reply = await orderApi.getQuoteCardDetail(offerId, loadOptions)
  const listing = dataOf(reply)
  const card = listing?.cabinetId ? dataOf(await cabinetApi.getCardLibraryDetail({ cabinetId: listing.cabinetId }, loadOptions)) : undefined
  return (
    reply && { ...reply, data: listing && { ...listing, ...(card && Object.fromEntries(cardFields.map((field) => [field, card[field]]))) } }
  )
}

/** Loads a card of a cabinet, or a listing for offers, with its owner. */
export function useCard({ cabinetId, offerId }: { cabinetId?: number; offerId?: number }) {
  const record = useRecord({
    load: (loadOptions): Loaded<ShownCard> =>
      offerId ? readListing(offerId, loadOptions) : cabinetApi.getCardLibraryDetail({ cabinetId: cabinetId ?? 0 }, loadOptions),
    pollWhile: () => Boolean(offerId),
  })
  /** Object keys, joined by commas: first the card's two sides, then details. */
  const pictures = computed(() => [record.data?.imgs, record.data?.extImgs].filter(Boolean).join(','))

  // 0 until the record is loaded, or if it names no owner; the owner's request doesn't start then.
  const ownerId = computed(() => Number(record.data?.userId || record.data?.itemOwnerId || 0))

  const owner = useRecord({
    load: (loadOptions) => userApi.getOtherUserInfo(ownerId.value, loadOptions),
    query: () => ownerId.value,
    when: () => ownerId.value > 0 && !isMe(ownerId.value),
  })
  const viewer = useRecord({
    load: (loadOptions) => userApi.getOtherUserInfo(currentUserId(), loadOptions),
    when: () => currentUserId() > 0,
  })

  void loadSports()
  if (cabinetId && !offerId && isSignedIn()) void cabinetApi.getFeedback({ itemId: cabinetId, feedbackType: 'like' })

  return {
    record,
    // A getter reads the record at each access; destructuring it would keep only the value of that
    // moment.
    get card() {
      return record.data
    },
    get pictures() {
      return pictures.value
    },
    /** Opens the chat with customer service. `note` adds information for the staff. */
    askService: createSingleFlight((note: string) =>
      toQiyu({
        title: '卡片详情',
        picture: largePicture(picturesOf(pictures.value)[0]),
        desc: record.data?.title,
        note,
        show: 1,
        cardType: 1,
      }),
    ),
    get ownerId() {
      return ownerId.value
    },
    get isOwn() {
      return isMe(ownerId.value)
    },
    get owner() {
      return isMe(ownerId.value) ? viewer.data : owner.data
    },
    get viewer() {
      return viewer.data
    },
  }
}
