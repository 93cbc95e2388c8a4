import { hideLoading, showLoading } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { orderApi, type QuoteListingBody } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { sleep } from '@/utils/timing'

/** Lists cards for offers, each once. `listed` runs when the market shows them: after `time` in ms. */
export const createListing = (time: number, listed: () => unknown) =>
  createMoneyAction<QuoteListingBody>({
    name: '上架',
    about: ({ cabinetId }) => cabinetId,
    async send(body) {
      showLoading('上架中', { mask: true })
      const reply = await orderApi.toQuotedCards(body)
      if (reply?.resultCode !== 200) hideLoading()
      return reply
    },
    async hasHappened({ cabinetId }) {
      const reply = await cabinetApi.getCardLibraryDetail({ cabinetId })
      return reply?.resultCode === 200 ? reply.data?.status === 1 : undefined
    },
    async done() {
      showLoading('上架中', { mask: true })
      await sleep(time)
      hideLoading()
      await listed()
    },
  })
