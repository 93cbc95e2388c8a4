/*
 * Moves an exchange listing between three shapes: the stored listing, the state of the form's
 * store and the body of a save request. New and changed listings both pass through the same
 * intermediate fields, from which one function builds the body. The validation is separate: the
 * conversions don't call it, and fall back to defaults for a draft that it would refuse.
 */
import { deliveryWays, nameOfWay, type DeliveryWay } from '@/components/exchange/delivery'
import { cardListingApi, type ExchangeListing, type ExchangeListingBody } from '@/serve/cardListing'
import { prepareUpdate } from '@/services/prepareUpdate'
import type { usePublishCardStore } from '@/store/publishCard'
import { readNumber } from '@/utils/query'

// Converts the form of an exchange listing to request bodies and back.

type Draft = Pick<ReturnType<typeof usePublishCardStore>, 'cardList' | 'wantCardList' | 'requestData' | 'checkboxData'>

/**
 * The first box wins if both are checked. 0 is a valid result, so callers must compare with
 * undefined instead of testing for truth.
 */
export function wayOf({ checkboxData: { checkedOne, checkedTwo } }: Pick<Draft, 'checkboxData'>): DeliveryWay | undefined {
  if (checkedOne) return 0
  return checkedTwo ? 1 : undefined
}

/**
 * The order counts wherever the results are compared: [31, 32] gives '31,32', which differs from
 * '32,31'.
 */
const join = (ids: readonly number[]) => ids.join()

/** Returns the first error, and for a long text the toast's duration in ms. */
export function findFault(draft: Draft): { text: string; duration?: number } | undefined {
  const { cardList, wantCardList, requestData } = draft
  const { comment, margin, sportId } = requestData
  if (!comment.trim()) return { text: '请输入宝贝描述' }
  // A deposit that can't be read becomes -1 and fails like a negative one. 0 passes.
  if ((readNumber(margin) ?? -1) < 0) return { text: '请填写保证金' }
  if (wayOf(draft) === undefined) return { text: '请选择物流方式' }
  if (!cardList.length) return { text: '请添加想要拿去交易的卡片' }
  if (!wantCardList.length) return { text: '请添加想要得到的卡片' }
  // 0 stands for no choice: toDraft fills it in for a listing without a sport.
  if (!sportId) return { text: '请选择分类' }
  // The set drops repeated ids: 31 and 31 leave a size of 1 against a length of 2.
  if (new Set(cardList.map(({ cabinetId }) => cabinetId)).size < cardList.length) {
    return { text: '我拿去交换的卡中有重复的卡，请移除重复的卡，一张卡只能添加一次！', duration: 3000 }
  }
  return undefined
}

/** The fields that the user can change independently. */
const fieldsOf = (draft: Draft) => ({
  offered: draft.cardList.map(({ cabinetId, img }) => ({ id: cabinetId, img })),
  wanted: draft.wantCardList.map(({ id }) => id),
  sportId: draft.requestData.sportId,
  comment: draft.requestData.comment,
  margin: Number(draft.requestData.margin),
  diliveryType: wayOf(draft) ?? 0,
})

/**
 * The rest holds the sport, comment and margin, which are sent as they are. The picture comes from
 * the first offered card, so reordering the cards can change it along with the ids.
 */
const bodyOf = ({ offered, wanted, diliveryType, ...rest }: ReturnType<typeof fieldsOf>): ExchangeListingBody => ({
  ...rest,
  sellCardIds: join(offered.map(({ id }) => id)),
  wantCardIds: join(wanted),
  shippingMethods: deliveryWays[diliveryType][1],
  diliveryType,
  img: offered[0]?.img ?? '',
})

export const toListing = (draft: Draft) => bodyOf(fieldsOf(draft))

/** Builds the request that saves changes to an existing listing. */
export const toChange = (before: ExchangeListing, draft: Draft) =>
  prepareUpdate({
    before,
    read: () => cardListingApi.findCardListing({ listingId: before.listingId }, { hideLoading: true }),
    // The stored listing takes the detour through a draft so that its fields get the same form and
    // defaults as the edited ones. A missing margin, for example, becomes an empty text and then
    // 0.
    toFields: (listing) => fieldsOf(toDraft(listing)),
    editedFields: fieldsOf(draft),
    toBody: bodyOf,
  })

/** True when a listing has the content that was sent. */
export const isSame = ({ sellCardInfo, wantCardInfo, ...listing }: ExchangeListing, sent: ExchangeListingBody) =>
  join((sellCardInfo ?? []).map(({ cabinetId }) => cabinetId)) === sent.sellCardIds &&
  join((wantCardInfo ?? []).map(({ id }) => id)) === sent.wantCardIds &&
  (listing.comment ?? '') === sent.comment &&
  (listing.margin ?? 0) === sent.margin &&
  (listing.diliveryType ?? 0) === sent.diliveryType &&
  listing.sportId === sent.sportId

/** Converts a listing to the complete state of the store. */
export function toDraft({
  listingId,
  sellCardInfo,
  wantCardInfo,
  comment = '',
  margin,
  diliveryType,
  sportId = 0,
}: ExchangeListing): Draft {
  const way = diliveryType === 0 ? 0 : 1
  // The arrays are copied, so adding or removing cards in the draft leaves the listing alone, but
  // the card objects are shared. The id texts stay empty here because bodyOf derives them from the
  // two lists.
  return {
    cardList: [...(sellCardInfo ?? [])],
    wantCardList: [...(wantCardInfo ?? [])],
    requestData: {
      listingId,
      sellCardIds: '',
      wantCardIds: '',
      comment,
      margin: String(margin ?? ''),
      sportId,
      shippingMethods: nameOfWay(way),
      diliveryType: way,
    },
    checkboxData: { checkedOne: way === 0, checkedTwo: way === 1 },
  }
}
