import { hideLoading, showLoading } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { dataOf } from '@/serve/operation'
import { orderApi, type QuoteListingBody } from '@/serve/order'
import { CardStatus } from '@/serve/records/cabinet'
import { createMoneyAction } from '@/services/outcome'
import { formatThousands, toFen } from '@/utils/money'
import { sleep } from '@/utils/timing'

/** Lists cards for offers, each only once. `listed` runs after `delayMs` ms, when the market shows the cards. */
export const createListing = (delayMs: number, listed: () => unknown) =>
  createMoneyAction<QuoteListingBody>({
    name: '上架',
    subject: ({ cabinetId }) => cabinetId,
    async send(body) {
      showLoading('上架中', { mask: true })
      const reply = await orderApi.toQuotedCards(body)
      if (reply?.resultCode !== 200) hideLoading()
      return reply
    },
    async hasHappened({ cabinetId, rmbPriceFen }) {
      const reply = await cabinetApi.getCardLibraryDetail({ cabinetId })
      if (reply?.resultCode !== 200) return undefined
      // Cards listed for exchange have the same status.
      if (reply.data?.status !== CardStatus.listed || !reply.data.offerId) return false
      // The user may have listed the card on another phone at another price.
      const listing = dataOf(await orderApi.getQuoteCardDetail(reply.data.offerId))
      return listing && (toFen(listing.rmbPrice ?? 0) === rmbPriceFen || `卡片已按￥${formatThousands(listing.rmbPrice ?? 0)}上架`)
    },
    async done() {
      showLoading('上架中', { mask: true })
      await sleep(delayMs)
      hideLoading()
      await listed()
    },
  })
