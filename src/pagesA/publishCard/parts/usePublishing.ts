import { usePage } from '@/platform/pages'
import { cardListingApi, type ExchangeListingBody } from '@/serve/cardListing'
import { createMoneyAction } from '@/services/outcome'
import { returnTo } from '@/services/returnTo'
import { usePublishCardStore } from '@/store/publishCard'
import { isSame } from './listingDraft'

interface Sent {
  body: ExchangeListingBody
  /** Of a new one once it is known. */
  listingId: number
}

const hideLoading = true

async function readListing(listingId: number) {
  const reply = await cardListingApi.findCardListing({ listingId }, { hideLoading })
  return reply?.resultCode === 200 ? reply.data : undefined
}

/** The user's published listing that says the same: 0 for none, nothing when nobody could say. */
async function findPublished(body: ExchangeListingBody): Promise<number | undefined> {
  const reply = await cardListingApi.getCardListingList({ page: 1, pageSize: 50, status: [1] }, { hideLoading })
  if (reply?.resultCode !== 200) return undefined
  for (const { listingId, img, comment } of reply.data?.list ?? []) {
    if (img !== body.img || comment !== body.comment) continue
    const listing = await readListing(listingId)
    if (!listing) return undefined
    if (isSame(listing, body)) return listingId
  }
  return 0
}

/** Publishes a listing, or what was changed of one, and leads to it. */
export function usePublishing() {
  const page = usePage()
  const store = usePublishCardStore()

  const publish = createMoneyAction<Sent, { listingId?: number }>({
    name: '发布',
    content: ({ body }) => body,
    send: ({ body, listingId }) => (listingId ? cardListingApi.updateCardListing({ ...body, listingId }) : cardListingApi.addCardListing(body)),
    async hasHappened(sent) {
      if (sent.listingId) {
        const listing = await readListing(sent.listingId)
        return listing && isSame(listing, sent.body)
      }
      const found = await findPublished(sent.body)
      if (found) sent.listingId = found
      return found === undefined ? undefined : found > 0
    },
    async done(data, { listingId }) {
      const id = data?.listingId ?? listingId
      await (id ? returnTo(page, '/pagesA/goodsDetail/index', { id }) : returnTo(page, '/pagesA/myDeal/myPublishCards/index', {}))
      store.clearCard()
    },
  })
  // Nobody would learn what becomes of it.
  page.onBack((from) => from !== 'code' && publish.busy)
  return publish
}
