import { Big } from 'big.js'
import type { StateTone } from '@/look/StateTag.vue'
import type { PageTarget } from '@/routes'
import type { CabinetCard, CardExtras } from '@/serve/cabinet'
import { asCardExtras } from '@/serve/records/cabinet'
import { readJson } from '@/utils/records'

// What holds for a card of a cabinet, whoever shows it.

// `switchSt` is 0 for a card that only its owner sees, else the sum of these.
const shown = 4
const exchange = 2
const sale = 1

export const isShown = (switchSt: number) => switchSt >= shown
export const isExchangeable = (switchSt: number) => (switchSt & exchange) > 0

/** Cards that others can get are offered only by people with a verified identity. */
export const needsVerifiedOwner = (switchSt: number) => switchSt > shown

/** A hidden card is not on offer either, and doesn't come back as such. */
export const toggleShown = (switchSt: number) => (isShown(switchSt) ? 0 : shown)

/** Offering a hidden card shows it. `bit`: for exchange, if nothing else is said. */
export const withOffer = (switchSt: number, isOn: boolean, bit = exchange) => (isOn ? (switchSt || shown) | bit : switchSt & ~bit)

type Held = Pick<CabinetCard, 'type' | 'status' | 'switchSt'>

export const takesOffers = ({ type }: Pick<CabinetCard, 'type'>) => type === 7

export const isStored = (card: Pick<CabinetCard, 'type' | 'wareCabinetId'>) => takesOffers(card) && (card.wareCabinetId ?? 0) > 0

type CardState = 'trading' | 'listed' | 'hidden' | 'shown' | 'forSale' | 'forExchange' | 'forBoth'

const openStates: Record<number, CardState> = { [shown]: 'shown', [shown + sale]: 'forSale', [shown + exchange]: 'forExchange', [shown + exchange + sale]: 'forBoth' }

/** What its owner reads beside it. */
export const cardStateWords: Record<CardState, string> = {
  trading: '交易中',
  listed: '上架中',
  hidden: '自己可见',
  shown: '仅展示',
  forSale: '购买',
  forExchange: '交换',
  forBoth: '交换/购买',
}

/** What others can get of it, by its `switchSt`. */
export const offerWords: Readonly<Record<number, string>> = { [shown]: '仅展示', [shown + sale]: '购买', [shown + exchange]: '换卡', [shown + exchange + sale]: '换卡/购买' }

export const cardStateTones: Record<CardState, StateTone> = {
  trading: 'wait',
  listed: 'go',
  hidden: 'over',
  shown: 'over',
  forSale: 'go',
  forExchange: 'go',
  forBoth: 'go',
}

export function cardState({ type, status, switchSt }: Held): CardState {
  if (status === 2) return 'trading'
  if (takesOffers({ type })) return status === 1 ? 'listed' : 'hidden'
  return openStates[switchSt] ?? 'hidden'
}

/** Where its 3D view is described; empty for a card without one. Listings bring the record as text. */
export const modelUrlOf = ({ jsonData }: { jsonData?: CardExtras | string | null }): string => readJson(jsonData, asCardExtras)?.modelUrl ?? ''

/** What is being traded or listed for offers, or lies in the warehouse, stays where it is. */
export const canChoose = (card: Pick<CabinetCard, 'type' | 'status' | 'wareCabinetId'>) => (takesOffers(card) ? card.status === 0 && !isStored(card) : card.status !== 2)

/** What cards are worth together, in yuan. */
export const worthOf = (cards: readonly { rmbPrice?: number | string }[]) =>
  cards.reduce((sum, { rmbPrice }) => sum.plus(Number(rmbPrice) || 0), new Big(0)).toFixed(2)

/** Where the owner changes a card; "list" for one in the warehouse that waits to be listed. */
export function editorOf(card: CabinetCard): { path: PageTarget; query: Record<string, unknown> } | 'list' | undefined {
  if (card.status >= 2) return undefined
  if (!takesOffers(card)) return { path: '/pages/cardCabinet/index', query: { cabinetId: card.cabinetId, cardInfoData: card } }
  if (card.status === 1) return card.offerId ? { path: '/pages/appHome/CardDetail', query: { item: card, isQuote: 'true' } } : undefined
  if (isStored(card)) return 'list'
  return { path: '/pages/cardCabinet/toQuoteCard', query: { cabinetId: card.cabinetId, cardInfoData: card, isQuote: 'true' } }
}
