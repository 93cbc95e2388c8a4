import { createListing } from '@/components/offer/createListing'
import { createListingSettings, listingBody, type QuoteListingSettings } from '@/components/offer/listing'
import type { ChosenCards } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { orderApi } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'

interface Listing {
  /** `authenticNumber` of the card. */
  id: number
  settings: QuoteListingSettings
  onLineToEbayShop: number
}

/** How long the market takes until its lists show a new card. */
const listingTime = 3000

/** Lists a card for offers that lies in the warehouse. It gets its place in the cabinet first, and only once. */
export function useWareListing(listed: () => unknown) {
  const page = usePage()
  const places = new Map<number, number>()

  const list = createListing(listingTime, async () => {
    toast('上架成功')
    await page.open('/pages/my/sendAuction/index')
    await listed()
  })

  const listFrom = (cabinetId: number, { settings, onLineToEbayShop }: Listing) => list(listingBody(settings, cabinetId, onLineToEbayShop))

  async function findPlace(id: number): Promise<number | null | undefined> {
    const reply = await orderApi.searchMyWareCabinet({ pageNumber: 1, pageSize: 10, keyWord: String(id) })
    return reply?.resultCode === 200 ? (reply.data?.WareOrderList?.find(({ authenticNumber }) => Number(authenticNumber) === id)?.cabinetId ?? null) : undefined
  }

  const place = createMoneyAction<Listing, number[]>({
    name: '上架',
    about: ({ id }) => id,
    send: ({ id }) => orderApi.toSetQuote({ authenticNumberList: [id] }),
    async hasHappened({ id }) {
      const found = await findPlace(id)
      if (found) places.set(id, found)
      return found === undefined ? undefined : found !== null
    },
    async done(data, listing) {
      const cabinetId = data?.[0] ?? places.get(listing.id)
      if (!cabinetId) return void toast('获取卡id失败')
      places.set(listing.id, cabinetId)
      await listFrom(cabinetId, listing)
    },
  })

  return async function listForOffers({ ids, items }: ChosenCards) {
    const [id] = ids
    if (!id) return
    const editQuoteItem = createListingSettings({ ids: [id], cabinetId: items[0]?.cabinetId || places.get(id) || '' })
    await page.open(
      '/pages/my/myQuote/QuoteCardsView',
      { editQuoteItem },
      {
        events: {
          async submitQuote({ item, onLineToEbayShop }) {
            const listing = { id, settings: item, onLineToEbayShop }
            const cabinetId = Number(item.cabinetId) || places.get(id)
            await (cabinetId ? listFrom(cabinetId, listing) : place(listing))
          },
        },
      },
    )
  }
}
