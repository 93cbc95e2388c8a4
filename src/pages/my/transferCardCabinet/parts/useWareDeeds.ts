import { reactive } from 'vue'
import { useIdentityGate } from '@/components/person/useIdentityGate'
import { describeChosen, type ChosenCards } from '@/components/warehouse/wareCards'
import { usePage } from '@/platform/pages'
import { createSingleFlight } from '@/utils/timing'
import type { WareCards, WareDeed } from './useWareCards'
import { withGiftPassword } from './withGiftPassword'

interface Host {
  /** Whom the cards are for, if the user came from a chat. */
  giftUser: unknown
  /** Asks whether the user may list cards, and leads on from there. */
  startQuote: () => unknown
  listForOffers: (chosen: ChosenCards) => unknown
  /** Cards are on their way to an auction. */
  handedOver: () => unknown
}

/** From a button under the cards to what is done with the chosen ones. Each deed has a page of its own, which says when it is done. */
export function useWareDeeds(cards: WareCards, { giftUser, startQuote, listForOffers, handedOver }: Host) {
  const page = usePage()
  const identity = useIdentityGate()

  const start: Record<WareDeed, () => unknown> = {
    takeOut: () => cards.enter('takeOut'),
    auction: async () => (await identity.pass()) && cards.enter('auction'),
    gift: () => withGiftPassword(page, () => cards.enter('gift')),
    quote: startQuote,
  }

  const finish: Record<WareDeed, (chosen: ChosenCards) => unknown> = {
    async takeOut(chosen) {
      const opened = await page.open('/pages/my/transferCardCabinet/getTransferCard', {}, { events: { hasGetSuccess: cards.leave } })
      opened?.emit('getCards', chosen)
    },
    async auction(chosen) {
      const opened = await page.open(
        '/pages/my/transferCardCabinet/auctionOrders/auctionCardsConfirm',
        {},
        { events: { hasGetSuccess: handedOver } },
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
    start: createSingleFlight(async (deed: WareDeed) => void (await start[deed]())),
    finish: createSingleFlight(async () => {
      if (cards.deed && cards.selection.count > 0) await finish[cards.deed](describeChosen(cards.takeChosen()))
    }),
  })
}
