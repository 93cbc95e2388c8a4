import type { CabinetSearchBody } from '@/serve/cabinet'
import { AccessSearch, CardAccess, CardStatus, freeCards } from '@/serve/records/cabinet'

/** `own`: the user's cards. `send`: the user's cards, to send to a chat. `partner`: the chat partner's cards. */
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

type TabFilter = Pick<CabinetSearchBody, 'status' | 'switchSt' | 'type'>

const { status: free, type } = freeCards
const [held, trading] = [CardStatus.held, CardStatus.trading].map(String)
const { hidden, shown } = CardAccess

const tabFilters: Record<Exclude<CabinetTab, 'all'>, TabFilter> = {
  exchange: { status: free, switchSt: AccessSearch.exchange },
  sale: { status: free, switchSt: AccessSearch.sale },
  shown: { status: held, switchSt: String(shown) },
  hidden: { status: held, switchSt: String(hidden) },
  trading: { status: trading },
}

export function tabFilterOf(tab: CabinetTab, use: CabinetUse): TabFilter {
  if (tab !== 'all') return { ...tabFilters[tab], type }
  if (use === 'partner') return { status: free, switchSt: AccessSearch.shown, type }
  // Without `type`, owners also see cards for offers, which they can list on this page.
  return { status: `${free},${trading}`, switchSt: `${hidden},${AccessSearch.shown}` }
}
