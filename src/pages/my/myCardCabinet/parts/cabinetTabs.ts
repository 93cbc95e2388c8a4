import type { CabinetSearchBody } from '@/serve/cabinet'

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

const kinds: Record<Exclude<CabinetTab, 'all'>, Kinds> = {
  exchange: { status: '0,1', switchSt: '6,7' },
  sale: { status: '0,1', switchSt: '5,7' },
  shown: { status: '0', switchSt: '4' },
  hidden: { status: '0', switchSt: '0' },
  trading: { status: '2' },
}

/** "All" leaves out what is only for sale, and what takes offers, once its tab was tapped; searches through somebody else's cards never do. */
function allKinds(use: CabinetUse, source: 'group' | 'search', wasTapped: boolean): Kinds {
  if (use === 'partner') return { status: '0,1', switchSt: wasTapped && source === 'group' ? '4,6,7' : '4,5,6,7' }
  return { status: '0,1,2', switchSt: wasTapped ? '0,4,6,7' : '0,4,5,6,7' }
}

export const kindsOf = (tab: CabinetTab, use: CabinetUse, source: 'group' | 'search', wasTapped: boolean): Kinds => ({
  ...(tab === 'all' ? allKinds(use, source, wasTapped) : kinds[tab]),
  // Owners first see all that is theirs, also what takes offers: from here it is listed.
  ...((wasTapped || use === 'partner') && { type: 0 }),
})
