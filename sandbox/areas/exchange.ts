/*
 * Lets users publish, change and take down offers to swap cards, and enter cards by hand for a
 * review. A listing holds its offered and wanted cards as ids joined by commas, which idsOf
 * splits. publish and withdraw keep the status of the offered cabinet cards in step with the
 * listings, so changes by users go through them. Handlers check the user and the form before they
 * alter anything. Entries wait in a list of their own until the 'review card' action accepts or
 * refuses them.
 */
import { cabinetApi, type ManualCardForm } from '@/serve/cabinet'
import { cardListingApi, type CardAuditQuery, type ExchangeListingBody, type OfferedCard, type WantedCard } from '@/serve/cardListing'
import { CardAccess, CardStatus, CardType } from '@/serve/records/cabinet'
import { collector, requireUser, seller } from '../accounts'
import { act, answer, cutPage, fail, addSamples, nextId, succeed, state, type ApiRequest } from '../answer'
import { addCard, cards, cardsOf, findOwnCard } from '../cabinets'
import { cardOf } from '../cards'
import { cardPicture } from '../pictures'
import { firstItem, pictureOfItem } from '../sales'

// The exchange market: users offer their own cards for cards of the catalogue.

interface Listing extends ExchangeListingBody {
  listingId: number
  userId: number
  /** 1: published. 2, 3: taken down. */
  status: number
}

const listings = state(() => new Map<number, Listing>())
/**
 * Empty parts are removed before Number could turn them into id 0, so an empty text gives an empty
 * list.
 */
const idsOf = (ids: string) => ids.split(',').filter(Boolean).map(Number)

/** Publishes a listing, and marks its cards as listed in their owner's cabinet. */
function publish(listing: Listing) {
  // An id without a card writes to a throwaway object and has no effect.
  for (const id of idsOf(listing.sellCardIds)) Object.assign(cards.get(id) ?? {}, { status: CardStatus.listed })
  // Changes the given listing itself rather than a copy. Setting an existing id keeps its place in
  // the Map.
  listings.set(listing.listingId, Object.assign(listing, { status: 1 }))
}

function withdraw(listing: Listing, status: number) {
  listing.status = status
  // The status is changed first so that this listing no longer counts here. A card may be offered
  // in several published listings and becomes free with the last of them.
  const stillListed = [...listings.values()].filter((other) => other.status === 1).flatMap(({ sellCardIds }) => idsOf(sellCardIds))
  for (const id of idsOf(listing.sellCardIds)) {
    const card = cards.get(id)
    // A card in an order stays blocked.
    if (card?.type === CardType.ordinary && card.status === CardStatus.listed && !stillListed.includes(id)) card.status = CardStatus.held
  }
}

const comments = [
  '换同年份的新秀签字，品相要好',
  '双方各寄各的，先验卡再换',
  '只换篮球，可以补差价',
  '卡片一直在卡砖里，四角尖',
  '找了很久的一张，有的朋友联系我',
]

addSamples(() => {
  let listingId = 900_000
  for (const [owner, published, down] of [
    [collector, 12, 3],
    [seller, 2, 0],
  ] as const) {
    // Samples offer ordinary cards that are not in a trade and are open enough to be seen.
    const own = cardsOf(owner).filter(
      ({ type, status, switchSt }) => type === CardType.ordinary && status < CardStatus.trading && switchSt >= CardAccess.shown,
    )
    for (let n = 0; n < published + down; n++) {
      // Every fourth listing, from n = 1, offers a second card three places further on. If the
      // owner has no cards, the index is NaN, the lookup gives undefined and flatMap drops it.
      const offered = [own[n % own.length], ...(n % 4 === 1 ? [own[(n + 3) % own.length]] : [])].flatMap((card) => card ?? [])
      // Wishes and terms vary with n: n = 3 wants pictures 21 and 17, n = 4 just picture 28.
      const listing: Listing = {
        listingId: ++listingId,
        userId: owner,
        status: 1,
        sellCardIds: offered.map(({ cabinetId }) => cabinetId).join(),
        wantCardIds: [n * 7, ...(n % 3 ? [] : [n * 5 + 2])].map((picture) => firstItem + picture).join(),
        sportId: 1 + (n % 5),
        comment: comments[n % comments.length] ?? '',
        margin: n % 4 ? n * 50 : 0,
        shippingMethods: n % 3 ? '邮寄' : '自提',
        diliveryType: n % 3 ? 0 : 1,
        img: offered[0]?.imgs.split(',')[0] ?? '',
      }
      // The collector's published samples mark their cards as listed. The others are stored
      // directly and leave the cabinet cards untouched; those taken down alternate between status
      // 2 and 3.
      if (owner === collector && n < published) publish(listing)
      else listings.set(listingId, { ...listing, status: n < published ? 1 : 2 + (n % 2) })
    }
  }
})

const findListing = (id: number | string | undefined) => listings.get(Number(id)) ?? fail(500, '换卡信息不存在或已删除')

function findOwn(request: ApiRequest<{ listingId?: number | string }>) {
  const listing = findListing(request.data.listingId)
  // findListing has already failed for an unknown id, so this concerns existing listings of
  // somebody else.
  if (listing.userId !== requireUser(request).userId) fail(500, '只能管理自己发布的换卡')
  return listing
}

const describeOffered = (id: number): OfferedCard[] => {
  const card = cards.get(id)
  if (!card) return []
  // A grade such as "PSA 9" splits into company and score. The field names are misleading: psa
  // carries the company and psaCompany the score, as in the sample entries below. The card's own
  // values take precedence.
  const [company, grade] = card.grade?.split(' ') ?? []
  return [
    { cabinetId: id, title: card.title, img: card.imgs.split(',')[0], psa: card.psa ?? company, psaCompany: card.psaCompany ?? grade },
  ]
}
const describeWanted = (id: number): WantedCard[] => {
  // Like describeOffered, gives an empty list for an unknown id, so that flatMap skips it and the
  // listing can still be shown.
  const picture = pictureOfItem(id)
  return picture === undefined ? [] : [{ id, title: cardOf(picture).title, img: cardPicture(picture) }]
}

function check({ sellCardIds, wantCardIds, margin }: ExchangeListingBody, userId: number) {
  const offered = idsOf(sellCardIds)
  // The negated comparison also refuses a missing margin or NaN, which margin < 0 would let
  // through.
  if (!offered.length || !idsOf(wantCardIds).length || !(margin >= 0)) fail(500, '换卡信息不完整')
  if (new Set(offered).size < offered.length) fail(500, '一张卡只能添加一次')
  // The result is not used; the call is here to check each card against the user.
  for (const id of offered) findOwnCard(id, userId)
}

answer(cardListingApi.addCardListing, (request) => {
  const { userId } = requireUser(request)
  check(request.data, userId)
  // The generated fields follow the spread, so values of the same name in the request cannot
  // replace the id, the owner or the status.
  const listing = { ...request.data, listingId: nextId(), userId, status: 1 }
  publish(listing)
  return succeed('发布成功', { listingId: listing.listingId })
})
answer(cardListingApi.updateCardListing, (request) => {
  const listing = findOwn(request)
  // Order matters: a refused form must leave the old listing as it was, and withdraw must still
  // see the old card ids to free cards that are no longer offered. publish then marks the new
  // ones. The id is set again because the request may carry it as text.
  check(request.data, listing.userId)
  withdraw(listing, 2)
  publish(Object.assign(listing, request.data, { listingId: listing.listingId }))
  return succeed('修改成功', { listingId: listing.listingId })
})
answer(cardListingApi.findCardListing, ({ data }) => {
  const { listingId, userId, sellCardIds, wantCardIds, comment, margin, diliveryType, sportId } = findListing(data.listingId)
  return succeed('', {
    listingId,
    userId,
    sellCardInfo: idsOf(sellCardIds).flatMap(describeOffered),
    wantCardInfo: idsOf(wantCardIds).flatMap(describeWanted),
    comment,
    margin,
    diliveryType,
    sportId,
  })
})
answer(cardListingApi.getCardListingList, (request) => {
  const { userId } = requireUser(request)
  // The Map keeps listings in order of creation, so reversing shows the newest first.
  const found = [...listings.values()]
    .filter((listing) => listing.userId === userId && request.data.status.includes(listing.status))
    .reverse()
  return succeed('', { list: cutPage(found, request.data).map(({ listingId, img, comment }) => ({ listingId, img, comment })) })
})
answer(cardListingApi.takeDownCardListing, (request) => {
  withdraw(findOwn(request), 2)
  return succeed('下架成功')
})
answer(cardListingApi.deleteCardListing, (request) => {
  const listing = findOwn(request)
  // Withdrawing before deletion frees the cards; afterwards nothing would link them to the
  // listing.
  withdraw(listing, 2)
  listings.delete(listing.listingId)
  return succeed('删除成功')
})

// Cards missing from the catalogue: users enter them by hand, and they appear in the cabinet after a review.

interface Entry {
  id: number
  userId: number
  /** 0: under review. 1: accepted. 2: refused. */
  status: number
  form: Partial<ManualCardForm>
}

/**
 * Five samples with statuses 0, 1, 2, 0, 1; those with odd n also have a grade.
 */
const entries = state(() =>
  Array.from({ length: 5 }, (_, n): Entry => {
    const { title, brand, setName } = cardOf(n * 9 + 4)
    return {
      id: 950_001 + n,
      userId: collector,
      status: n % 3,
      form: { img: cardPicture(n * 9 + 4), title, brand, setName, ...(n % 2 && { psa: 'PSA', psaCompany: '9' }) },
    }
  }),
)

/** Adding and listing share this endpoint: requests with a page number list. */
answer({ method: 'POST', path: cabinetApi.manualEntryCard.path }, (request: ApiRequest<ManualCardForm | CardAuditQuery>) => {
  const { userId } = requireUser(request)
  const { data } = request
  // Without a page number the data is a form to store, and void hides the new length that push
  // returns.
  if (!('pageNumber' in data)) return void entries.push({ id: nextId(), userId, status: 0, form: data })
  const found = entries.filter((entry) => entry.userId === userId && entry.status === data.status).reverse()
  return { list: cutPage(found, data).map(({ id, form: { img, title, psa, psaCompany } }) => ({ id, img, title, psa, psaCompany })) }
})

/** Reviews the owner's newest pending entry. Accepting it adds the card to their cabinet. */
act<{ owner?: number; accept?: boolean }>('review card', ({ data: { owner = collector, accept = true } }) => {
  const entry = entries.findLast(({ userId, status }) => userId === owner && status === 0) ?? fail(500, '没有待审核的卡片')
  entry.status = accept ? 1 : 2
  // The entry's id is left out of what goes to addCard. The year becomes text, and the single
  // picture serves as both img and imgs.
  const { id: _, year, img = '', ...form } = entry.form
  if (accept) addCard(owner, { ...form, year: String(year ?? ''), img, imgs: img })
})
