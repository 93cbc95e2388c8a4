import { ref } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { cabinetApi } from '@/serve/cabinet'

interface Options {
  offerId?: number
  /** The configuration allows showing the offers. */
  isOn: () => boolean
}

/** Offers made for a card at eBay. */
export function useEbayOffers({ offerId = 0, isOn }: Options) {
  const total = ref(0)
  const list = usePagedList({
    when: () => offerId > 0 && isOn(),
    load: (page, pageSize, loadOptions) => cabinetApi.queryEbayOfferDetail({ offerId, page, pageSize }, loadOptions),
    rows({ data, total: count }, requestedRows) {
      total.value = count ?? 0
      // An offer without an id from the backend is identified by its position.
      const rows = (data ?? []).map((offer, i) => ({ ...offer, key: offer.auctionOfferDetailID ?? `${requestedRows} ${i}` }))
      return { rows, more: rows.length > 0 && !(requestedRows >= Number(count)) }
    },
    keyOf: ({ key }) => key,
  })
  return {
    list,
    get total() {
      return total.value
    },
  }
}
