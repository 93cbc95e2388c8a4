import type { CabinetCard } from '@/serve/cabinet'
import { CardAccess } from '@/serve/records/cabinet'

/** Ways to get the other side's cards. */
export const wayNames = { exchange: '换卡', quotes: '接报价', album: '交易卡册' } as const
export type TradeWay = keyof typeof wayNames

/** `card`: the card that the chat was opened from. Its owner decides whether it can be bought or exchanged. */
export function tradeWays(card?: Pick<CabinetCard, 'switchSt'>): readonly TradeWay[] {
  if (!card || card.switchSt === CardAccess.sale) return ['exchange', 'quotes']
  if (card.switchSt >= CardAccess.exchange) return ['quotes', 'exchange']
  return card.switchSt === CardAccess.shown ? ['album', 'quotes'] : []
}
