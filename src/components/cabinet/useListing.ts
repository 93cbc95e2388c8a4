import { createListing } from '@/components/offer/createListing'
import { createListingSettings, listingBody } from '@/components/offer/listing'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { sleep } from '@/utils/timing'

/** Milliseconds until a new listing appears in lists. */
const listingDelayMs = 2000

/** Opens the settings to list a warehouse card for offers, then lists it. `refresh` reloads the page's list afterwards. */
export function useListing(refresh: () => Promise<unknown>) {
  const page = usePage()
  const list = createListing(0, () => {
    toast('上架成功')
    void sleep(listingDelayMs).then(refresh)
  })

  return ({ cabinetId, title, imgs }: CabinetCard) =>
    page.open(
      '/pages/my/myQuote/QuoteCardsView',
      { editQuoteItem: createListingSettings({ cabinetId, noEbay: false }), card: { title, imgs } },
      { events: { submitQuote: ({ item, onLineToEbayShop }) => void list(listingBody(item, cabinetId, onLineToEbayShop)) } },
    )
}
