import { usePage } from '@/platform/pages'
import { cardListingApi, type ExchangeListingBody, type ExchangeListingRow } from '@/serve/cardListing'
import { dataOf, type Current } from '@/serve/operation'
import { createMoneyAction } from '@/services/outcome'
import { returnTo } from '@/services/returnTo'
import { usePublishCardStore } from '@/store/publishCard'
import { isSame } from './listingDraft'

interface Sent {
  body: Current<ExchangeListingBody>
  /** Of a new one once it is known. */
  listingId: number
}

const hideLoading = true

const readListing = async (listingId: number) => dataOf(await cardListingApi.findCardListing({ listingId }, { hideLoading }))

/** So many are looked through, 50 at a time. */
const mostPages = 10

/**
 * The user's published listing that says the same, which a changed one does only while it is published: 0 for none,
 * nothing when nobody could say.
 */
async function findPublished({ body, listingId: changed }: Sent): Promise<number | undefined> {
  const mayBe = ({ listingId, img, comment }: ExchangeListingRow) =>
    changed ? listingId === changed : img === body.img && comment === body.comment
  for (let page = 1; page <= mostPages; page++) {
    const reply = await cardListingApi.getCardListingList({ page, pageSize: 50, status: [1] }, { hideLoading })
    if (reply?.resultCode !== 200) return undefined
    const rows = reply.data?.list ?? []
    for (const { listingId } of rows.filter(mayBe)) {
      const listing = await readListing(listingId)
      if (!listing) return undefined
      if (isSame(listing, body)) return listingId
    }
    if (!rows.length) break
  }
  return 0
}

/** Publishes a listing, or what was changed of one, and leads to it. */
export function usePublishing() {
  const page = usePage()
  const store = usePublishCardStore()
  /** Published by an earlier try, which nobody knew: what the user has written since changes that one. */
  let earlier = 0

  const publish = createMoneyAction<Sent, { listingId?: number }>({
    name: '发布',
    content: ({ body }) => body,
    send: ({ body, listingId }) =>
      listingId ? cardListingApi.updateCardListing({ ...body, listingId }) : cardListingApi.addCardListing(body),
    async hasHappened(sent) {
      const found = await findPublished(sent)
      if (found) sent.listingId = found
      return found === undefined ? undefined : found > 0
    },
    async done(data, { listingId }) {
      const id = data?.listingId ?? listingId
      const isHere = await (id
        ? returnTo(page, '/pagesA/goodsDetail/index', { id })
        : returnTo(page, '/pagesA/myDeal/myPublishCards/index', {}))
      // Whoever has left meanwhile may be putting the next one together.
      if (isHere) store.clearCard()
    },
    earlierDone: ({ listingId }) => void (earlier = listingId),
  })
  // Nobody would learn what becomes of it.
  page.onBack((from) => from !== 'code' && publish.busy)
  return (body: Current<ExchangeListingBody>, listingId: number) => publish({ body, listingId: listingId || earlier })
}
