import { usePage } from '@/platform/pages'
import { cardListingApi, type ExchangeListingBody, type ExchangeListingRow } from '@/serve/cardListing'
import { dataOf, type Current } from '@/serve/operation'
import { createMoneyAction } from '@/services/outcome'
import { returnTo } from '@/services/returnTo'
import { usePublishCardStore } from '@/store/publishCard'
import { isSame } from './listingDraft'

interface Sent {
  body: Current<ExchangeListingBody>
  /** 0 for a new listing until its id is known. */
  listingId: number
}

const hideLoading = true

const readListing = async (listingId: number) => dataOf(await cardListingApi.findCardListing({ listingId }, { hideLoading }))

/** Maximum number of pages to search, with 50 listings each. */
const maxPages = 10

/**
 * Finds the user's published listing with the sent content. Returns 0 if there is none, and undefined if a request failed. A
 * changed listing is found only while it is published.
 */
async function findPublished({ body, listingId: changed }: Sent): Promise<number | undefined> {
  const isCandidate = ({ listingId, img, comment }: ExchangeListingRow) =>
    changed ? listingId === changed : img === body.img && comment === body.comment
  for (let page = 1; page <= maxPages; page++) {
    const reply = await cardListingApi.getCardListingList({ page, pageSize: 50, status: [1] }, { hideLoading })
    if (reply?.resultCode !== 200) return undefined
    const rows = reply.data?.list ?? []
    for (const { listingId } of rows.filter(isCandidate)) {
      const listing = await readListing(listingId)
      if (!listing) return undefined
      if (isSame(listing, body)) return listingId
    }
    if (!rows.length) break
  }
  return 0
}

/** Publishes a new or changed listing, and opens it. */
export function usePublishing() {
  const page = usePage()
  const store = usePublishCardStore()
  /** Id of a listing published by an earlier attempt whose response was lost. Later attempts change that listing. */
  let publishedId = 0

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
      // If the user has left the page, the store may already contain their next listing.
      if (isHere) store.clearCard()
    },
    earlierDone: ({ listingId }) => void (publishedId = listingId),
  })
  // Blocks "back" while publishing: the user wouldn't see the result.
  page.onBack((from) => from !== 'code' && publish.busy)
  return (body: Current<ExchangeListingBody>, listingId: number) => publish({ body, listingId: listingId || publishedId })
}
