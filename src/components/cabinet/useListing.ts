import { createListingSettings, listingBody, type QuoteListingSettings } from '@/components/offer/listing'
import { usePage } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { orderApi } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { sleep } from '@/utils/timing'

/** Ms until lists know of it. */
const listingTime = 2000

/** Lists a card of the warehouse for offers: its owner settles how, then it goes out. */
export function useListing(refresh: () => Promise<unknown>) {
  const page = usePage()

  const list = createMoneyAction({
    name: '上架',
    about: ({ cabinetId }) => cabinetId,
    send: orderApi.toQuotedCards,
    async hasHappened({ cabinetId }) {
      const reply = await cabinetApi.getCardLibraryDetail({ cabinetId })
      return reply?.resultCode === 200 && reply.data ? reply.data.status === 1 : undefined
    },
    done() {
      toast('上架成功')
      void sleep(listingTime).then(refresh)
    },
  })

  return ({ cabinetId, title, imgs }: CabinetCard) => {
    const editQuoteItem = createListingSettings({ cabinetId, noEbay: false })
    const submitQuote = (answer: unknown) => {
      const { item, onLineToEbayShop } = answer as { item: QuoteListingSettings; onLineToEbayShop: number }
      void list(listingBody(item, cabinetId, onLineToEbayShop))
    }
    void page.open('/pages/my/myQuote/QuoteCardsView', { editQuoteItem, card: { title, imgs } }, { events: { submitQuote } })
  }
}
