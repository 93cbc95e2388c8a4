import type { CabinetSearchBody } from '@/serve/cabinet'
import { AccessSearch, CardAccess, CardStatus, freeCards } from '@/serve/records/cabinet'

/** Whose cards are shown, and what for: the user's own, the own ones to send into a chat, or those of the person on the other side of it. */
export type CabinetUse = 'own' | 'send' | 'partner'

const tabs = {
  all: '全部卡片',
  exchange: '可交换',
  sale: '可购买',
  shown: '仅展示',
  hidden: '自己可见',
  trading: '交易中',
}

export type CabinetTab = keyof typeof tabs

const tabsOf: Record<CabinetUse, CabinetTab[]> = {
  own: ['all', 'exchange', 'shown', 'hidden', 'trading'],
  send: ['all', 'exchange', 'sale', 'shown', 'hidden', 'trading'],
  partner: ['all', 'exchange', 'shown'],
}

export const cabinetTabs = (use: CabinetUse) => tabsOf[use].map((id) => ({ id, name: tabs[id] }))

type Kinds = Pick<CabinetSearchBody, 'status' | 'switchSt' | 'type'>

const { status: free, type } = freeCards
const [held, trading] = [CardStatus.held, CardStatus.trading].map(String)
const { hidden, shown } = CardAccess

const kinds: Record<Exclude<CabinetTab, 'all'>, Kinds> = {
  exchange: { status: free, switchSt: AccessSearch.exchange },
  sale: { status: free, switchSt: AccessSearch.sale },
  shown: { status: held, switchSt: String(shown) },
  hidden: { status: held, switchSt: String(hidden) },
  trading: { status: trading },
}

export function kindsOf(tab: CabinetTab, use: CabinetUse): Kinds {
  if (tab !== 'all') return { ...kinds[tab], type }
  if (use === 'partner') return { status: free, switchSt: AccessSearch.shown, type }
  // Owners see all that is theirs, also what takes offers: from here it is listed.
  return { status: `${free},${trading}`, switchSt: `${hidden},${AccessSearch.shown}` }
}
