import { Big } from 'big.js'
import type { StateTone } from '@/look/StateTag.vue'
import type { PageTarget } from '@/routes'
import type { CabinetCard, CardExtras } from '@/serve/cabinet'
import { asCardExtras, CardAccess, CardStatus, CardType } from '@/serve/records/cabinet'
import { readJson } from '@/platform/records'

// Rules shared by all views of cards in cabinets.

// `switchSt` is a bit field: the bits for sale and exchange are added to the bit "shown".
const { shown } = CardAccess
const exchange = CardAccess.exchange - shown

export const isShown = (switchSt: number) => switchSt >= shown
export const isForSale = (switchSt: number) => switchSt === CardAccess.sale || switchSt === CardAccess.saleOrExchange
export const isExchangeable = (switchSt: number) => (switchSt & exchange) > 0

/** Only users with a verified identity may offer cards for sale or exchange. */
export const needsVerifiedOwner = (switchSt: number) => switchSt > shown

/** Hiding also ends sale and exchange; showing the card again doesn't restore them. */
export const toggleShown = (switchSt: number) => (isShown(switchSt) ? CardAccess.hidden : shown)

/** Turns an offer on or off, by default the exchange. Offering a hidden card also shows it. */
export const withOffer = (switchSt: number, isOn: boolean, bit = exchange) => (isOn ? (switchSt || shown) | bit : switchSt & ~bit)

type CardStateFields = Pick<CabinetCard, 'type' | 'status' | 'switchSt'>

export const takesOffers = ({ type }: Pick<CabinetCard, 'type'>) => type === CardType.forOffers

/** Pinned to the top of its cabinet. Some backends send numbers as text. */
export const isPinned = ({ sortId }: Pick<CabinetCard, 'sortId'>) => Number(sortId ?? 0) !== 0

export const isStored = (card: Pick<CabinetCard, 'type' | 'wareCabinetId'>) => takesOffers(card) && (card.wareCabinetId ?? 0) > 0

type CardState = 'trading' | 'listed' | 'hidden' | 'shown' | 'forSale' | 'forExchange' | 'forBoth'

const openStates: Record<number, CardState> = {
  [CardAccess.shown]: 'shown',
  [CardAccess.sale]: 'forSale',
  [CardAccess.exchange]: 'forExchange',
  [CardAccess.saleOrExchange]: 'forBoth',
}

/** Labels for the owner. */
export const cardStateWords: Record<CardState, string> = {
  trading: '交易中',
  listed: '上架中',
  hidden: '自己可见',
  shown: '仅展示',
  forSale: '购买',
  forExchange: '交换',
  forBoth: '交换/购买',
}

/** Labels for other users, by `switchSt`. */
export const offerWords: Readonly<Record<number, string>> = {
  [CardAccess.shown]: '仅展示',
  [CardAccess.sale]: '购买',
  [CardAccess.exchange]: '换卡',
  [CardAccess.saleOrExchange]: '换卡/购买',
}

export const cardStateTones: Record<CardState, StateTone> = {
  trading: 'wait',
  listed: 'go',
  hidden: 'over',
  shown: 'over',
  forSale: 'go',
  forExchange: 'go',
  forBoth: 'go',
}

export function cardState({ type, status, switchSt }: CardStateFields): CardState {
  if (status === CardStatus.trading) return 'trading'
  if (takesOffers({ type })) return status === CardStatus.listed ? 'listed' : 'hidden'
  return openStates[switchSt] ?? 'hidden'
}

/** URL of the description of the card's 3D view, or "". In listings `jsonData` is JSON text. */
export const modelUrlOf = ({ jsonData }: { jsonData?: CardExtras | string | null }): string =>
  readJson(jsonData, asCardExtras)?.modelUrl ?? ''

/** Cards that are being traded, listed for offers or stored in the warehouse can't be moved or deleted. */
export const canChoose = (card: Pick<CabinetCard, 'type' | 'status' | 'wareCabinetId'>) =>
  takesOffers(card) ? card.status === CardStatus.held && !isStored(card) : card.status !== CardStatus.trading

/** What identifies a card to a buyer, besides its price. The owner can change it at any time. The order of the cards doesn't matter. */
export const describeCards = (cards: readonly { cabinetId: number; title?: string; imgs?: string }[] | null | undefined) =>
  JSON.stringify(
    (cards ?? []).map(({ cabinetId, title = '', imgs = '' }) => [Number(cabinetId), title, imgs]).sort(([a], [b]) => Number(a) - Number(b)),
  )

/** The total value, in yuan. */
export const worthOf = (cards: readonly { rmbPrice?: number | string }[]) =>
  cards.reduce((sum, { rmbPrice }) => sum.plus(Number(rmbPrice) || 0), new Big(0)).toFixed(2)

/** The page where the owner edits the card; 'list' for a warehouse card that isn't listed; undefined if it can't be edited. */
export function editorOf(card: CabinetCard): { path: PageTarget; query: Record<string, unknown> } | 'list' | undefined {
  if (card.status >= CardStatus.trading) return undefined
  if (!takesOffers(card)) return { path: '/pages/cardCabinet/index', query: { cabinetId: card.cabinetId, cardInfoData: card } }
  if (card.status === CardStatus.listed)
    return card.offerId ? { path: '/pages/appHome/CardDetail', query: { item: card, isQuote: 'true' } } : undefined
  if (isStored(card)) return 'list'
  return { path: '/pages/cardCabinet/toQuoteCard', query: { cabinetId: card.cabinetId, cardInfoData: card, isQuote: 'true' } }
}
