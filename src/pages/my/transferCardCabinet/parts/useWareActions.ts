import { reactive } from 'vue'
import { useIdentityGate } from '@/components/person/useIdentityGate'
import { describeChosen, type ChosenCards } from '@/components/warehouse/wareCards'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { createSingleFlight } from '@/utils/timing'
import type { WareCards, WareAction } from './useWareCards'
import { withGiftPassword } from './withGiftPassword'

interface Host {
  /** The recipient, if the user came from a chat. */
  giftUser: unknown
  /** Checks whether the user may list cards, then starts the selection. */
  startQuote: () => unknown
  listForOffers: (chosen: ChosenCards) => unknown
  /** Called after cards were submitted for auction. */
  submittedForAuction: () => unknown
}

/**
 * The actions for cards in the warehouse. `start` begins the selection of cards, `finish` opens the action's page with the
 * selected cards. That page sends `hasGetSuccess` after the action. Only `quote` calls `listForOffers` instead of opening a page.
 */
export function useWareActions(cards: WareCards, { giftUser, startQuote, listForOffers, submittedForAuction }: Host) {
  const page = usePage()
  const identity = useIdentityGate()

  const start: Record<WareAction, () => unknown> = {
    takeOut: () => cards.enter('takeOut'),
    auction: async () => (await identity.pass()) && cards.enter('auction'),
    gift: () => withGiftPassword(page, () => cards.enter('gift')),
    quote: startQuote,
  }

  const finish: Record<WareAction, (chosen: ChosenCards) => unknown> = {
    async takeOut(chosen) {
      const opened = await page.open('/pages/my/transferCardCabinet/getTransferCard', {}, { events: { hasGetSuccess: cards.leave } })
      opened?.emit('getCards', chosen)
    },
    async auction(chosen) {
      const opened = await page.open(
        '/pages/my/transferCardCabinet/auctionOrders/auctionCardsConfirm',
        {},
        { events: { hasGetSuccess: submittedForAuction } },
      )
      opened?.emit('auctionCards', chosen)
    },
    async gift(chosen) {
      const opened = await page.open(
        '/pages/my/transferCardCabinet/giftCardsRecords/selectUser',
        {},
        { events: { hasGetSuccess: cards.leave } },
      )
      opened?.emit('getGiftCards', { ...chosen, giftUser })
    },
    quote: listForOffers,
  }

  return reactive({
    start: createSingleFlight(async (action: WareAction) => void (await start[action]())),
    finish: createSingleFlight(async () => {
      // The user confirms the remaining cards with another tap.
      showLoading('加载中...', { mask: true })
      if (await cards.deselectRemoved().finally(hideLoading)) return
      if (cards.action && cards.selection.count > 0) await finish[cards.action](describeChosen(cards.takeChosen()))
    }),
  })
}
