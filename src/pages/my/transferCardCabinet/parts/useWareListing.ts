/*
 * Takes a chosen warehouse card through the quote page to a listing for offers. The page's
 * `submitQuote` event first gets a cabinet id through `addToCabinet` if the item has none, then
 * passes the listing to `list`. Both ways of learning an id, the reply and the later search, store
 * it in `cabinetIds`, where the event handler reads it.
 */
import { createListing } from '@/components/offer/createListing'
import { createListingSettings, listingBody } from '@/components/offer/listing'
import type { ChosenCards } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'

/** Time until the market's lists show a new card. */
const listingDelayMs = 3000

/** Lists a card from the warehouse for offers. The card first needs a cabinet id, which is requested only once. */
export function useWareListing(listed: () => unknown) {
  const page = usePage()
  const cabinetIds = new Map<number, number>()

  const list = createListing(listingDelayMs, async () => {
    toast('上架成功')
    await page.open('/pages/my/sendAuction/index')
    await listed()
  })

  // Returns null if the search succeeded without finding an id, and undefined if it failed.
  // `hasHappened` relies on this difference: null means the card wasn't added, undefined means
  // unknown.
  async function findCabinetId(id: number): Promise<number | null | undefined> {
    const reply = await orderApi.searchMyWareCabinet({ pageNumber: 1, pageSize: 10, keyWord: String(id) })
    return reply?.resultCode === 200
      ? (reply.data?.WareOrderList?.find(({ authenticNumber }) => Number(authenticNumber) === id)?.cabinetId ?? null)
      : undefined
  }

  const addToCabinet = createMoneyAction<number, number[]>({
    name: '上架',
    subject: (id) => id,
    send: (id) => orderApi.toSetQuote({ authenticNumberList: [id] }),
    async hasHappened(id) {
      const found = await findCabinetId(id)
      if (found) cabinetIds.set(id, found)
      return found === undefined ? undefined : found !== null
    },
    // An id that `hasHappened` has stored also counts, so missing data alone isn't reported as a
    // failure.
    done(data, id) {
      if (data?.[0]) cabinetIds.set(id, data[0])
      if (!cabinetIds.has(id)) toast('获取卡id失败')
    },
  })

  return async function listForOffers({ ids, items }: ChosenCards) {
    const [id] = ids
    if (!id) return
    const [card] = items
    // An empty id makes `submitQuote` request one.
    const editQuoteItem = createListingSettings({ ids: [id], cabinetId: card?.cabinetId || cabinetIds.get(id) || '' })
    await page.open(
      '/pages/my/myQuote/QuoteCardsView',
      { editQuoteItem, card: { title: card?.title, imgs: card?.imgs } },
      {
        events: {
          async submitQuote({ item, onLineToEbayShop }) {
            if (!item.cabinetId) await addToCabinet(id)
            const cabinetId = Number(item.cabinetId) || cabinetIds.get(id)
            // Without an id nothing is listed.
            if (cabinetId) await list(listingBody(item, cabinetId, onLineToEbayShop))
          },
        },
      },
    )
  }
}
