import { isExchangeable, isForSale } from '@/components/card/cardRules'
import type { CabinetCard } from '@/serve/cabinet'
import type { ReceivedQuery } from '@/platform/pages/contracts'
import { AccessSearch } from '@/serve/records/cabinet'
import { splitList } from '@/utils/lists'
import { readNumber, readText } from '@/utils/query'
import { asTrusted } from '@/platform/records'

/** Which of the owner's cards can be chosen. */
export type Offered = 'all' | 'exchange' | 'sale'

export const isOffered = (list: Offered, { switchSt }: Pick<CabinetCard, 'switchSt'>) =>
  list === 'all' || (list === 'exchange' ? isExchangeable(switchSt) : isForSale(switchSt))

interface Choice {
  owner: number
  title: string
  /** Cabinet ids that are selected at first. */
  chosenIds: string[]
  list: Offered
  /** An `AccessSearch`. For a purchase it includes cards that are only for sale. */
  switchSt: string
  editsPrices: boolean
  /** Opens a trade with the chosen cards instead of returning them. */
  startsTrade: boolean
  /** Returns the selection even if it is unchanged. */
  alwaysReturns: boolean
  /** The group of cards shown first; empty for all cards. */
  groupId: string
}

const isTrue = (value: unknown) => String(value) === 'true'

export function readChoice(query: ReceivedQuery<'/pages/message/cardSelect'>): Choice {
  const base = { alwaysReturns: isTrue(query.hasTradingCards), groupId: readText(query.cabinetGroupId) }
  if (isTrue(query.isFromDetail)) {
    const { userId, cabinetId, nickName } = asTrusted<Partial<CabinetCard>>(query.cardInfo) ?? {}
    const chosenIds = cabinetId ? [String(cabinetId)] : []
    return {
      ...base,
      owner: Number(userId) || 0,
      title: nickName ? `${nickName}的交易卡册` : '交易卡册',
      chosenIds,
      list: 'exchange',
      switchSt: AccessSearch.exchange,
      editsPrices: false,
      startsTrade: true,
    }
  }
  const prices = readNumber(query.justEditPrice)
  const isOwn = readNumber(query.isEdit) === 0
  return {
    ...base,
    owner: Number(query.userId) || 0,
    title: prices === 1 ? '修改卡片' : isOwn ? '选择我的卡片' : '选择对方的卡片',
    chosenIds: splitList(readText(query.selectIds)),
    list: prices === undefined ? (isOwn ? 'all' : 'exchange') : prices === 1 ? 'all' : 'sale',
    switchSt: prices === undefined ? AccessSearch.exchange : AccessSearch.saleOrExchange,
    editsPrices: prices === 1 || isOwn,
    startsTrade: false,
  }
}
