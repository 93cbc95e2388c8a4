import type { IMMessage } from '@/platform/im'
import type { CardOpAction } from '@/store/cardMsg'
import { isMe } from '@/utils/account'
import { compareVersion } from '@/utils/appVersion'
import { readJson } from '@/utils/query'

/** What a card of the backend says that decides where and whether it is shown. */
interface CardData {
  subOrderStatus?: number | string
  operatorUserId?: number | string
  cardInfo?: unknown
  orderNo?: string
  opActionList?: CardOpAction[]
}

const known = new WeakMap<IMMessage, CardData>()

/** Read once for each state of a message: lists ask again at every change. */
export function cardDataOf(message: IMMessage): CardData {
  const data = known.get(message) ?? readJson<CardData | null>(message.attach?.data) ?? {}
  known.set(message, data)
  return data
}

const codeOf = ({ attach }: IMMessage) => Number(attach?.msgType ?? 0)
const isGift = (message: IMMessage) => codeOf(message) === 97

/** Some messages only carry news for the app. */
export function isHidden(message: IMMessage): boolean {
  if (message.type !== 'custom') return false
  const code = codeOf(message)
  const { opActionList, subOrderStatus, operatorUserId } = cardDataOf(message)
  if (code === -1 || (code === 4 && Number(subOrderStatus) === 53)) return true
  if (code === 8 && operatorUserId && isMe(operatorUserId)) return true
  return Array.isArray(opActionList) && !isGift(message) && !opActionList.some(({ opMethod }) => opMethod === 'add')
}

/** A card that is no more than a line: a reminder, an answer, an end. */
function isTip(message: IMMessage): boolean {
  const code = codeOf(message)
  const { subOrderStatus, cardInfo, opActionList } = cardDataOf(message)
  const hasStep = Boolean(subOrderStatus) && subOrderStatus !== '0'
  if (code === 9 || code >= 102) return true
  if (code === 3) return hasStep || !cardInfo
  if (code === 5) return Number(subOrderStatus) > 1
  if (isGift(message)) return opActionList?.[0]?.opMethod === 'del'
  return [2, 4, 7, 8].includes(code) && hasStep
}

export type MessageKind = 'notice' | 'tip' | 'editable' | 'recalled' | 'card' | 'text' | 'image' | 'file' | 'video' | 'other'

export function kindOf(message: IMMessage): MessageKind {
  const { type, attach, fromClientType } = message
  if (type === 'notification') return 'notice'
  if (type === 'text' || type === 'image' || type === 'file' || type === 'video') return type
  if (type !== 'custom') return 'other'
  if (isTip(message)) return 'tip'
  if (attach?.type === 'reCallMsg') return attach.canEdit ? 'editable' : 'recalled'
  if (attach?.type === 'beReCallMsg') return 'recalled'
  return fromClientType === 'Server' ? 'card' : 'other'
}

const callKinds: Record<string, string> = { 1: '音频通话', 2: '视频通话' }
const callEnds: Record<string, string> = { 1: '已结束', 2: '已取消', 3: '被拒绝', 4: '未接听', 5: '对方正忙' }

/** What stands for a message that can't be drawn. */
export function otherText({ type, attach }: IMMessage): string {
  if (type !== 'g2') return '[未知消息体]'
  const end = callEnds[String(attach?.status)]
  return end ? `[${callKinds[String(attach?.type)] ?? ''}${end}]` : '[通话请求]'
}

/** From this version on, phones say what they have read. */
const tellsReading = '1.5.0'

/** `readUntil`: how far the other side has read, in ms. `version`: of the other side's app. */
export function readMark({ scene, flow, status, time }: IMMessage, readUntil: number | undefined, version?: string): '已读' | '未读' | '' {
  if (scene !== 'p2p' || flow !== 'out' || status === 'sendFailed' || status === 'refused') return ''
  if (status === 'receipt' || (readUntil !== undefined && readUntil >= time)) return '已读'
  return version && compareVersion(version, tellsReading) >= 0 ? '未读' : ''
}

/** Between messages that lie further apart stands the time of the later one, in ms. */
const pause = 300_000
export const hasPause = (message: IMMessage, before: IMMessage | undefined) => before !== undefined && message.time - before.time > pause

/** The last word on each card: what withdrew it, or nothing where it holds again. */
export function readWithdrawals(messages: readonly IMMessage[]): Map<string, CardOpAction | undefined> {
  const last = new Map<string, CardOpAction | undefined>()
  for (const message of messages) {
    const { opActionList } = cardDataOf(message)
    if (!Array.isArray(opActionList)) continue
    for (const action of opActionList) if (action.opMethod !== 'add') last.set(action.msgID, action.opMethod === 'del' ? action : undefined)
  }
  return last
}

/** The order of which a card tells the newest state, and under which key it is kept. */
export function orderStateOf(message: IMMessage): { key: string; record: Record<string, unknown> } | undefined {
  const code = codeOf(message)
  if (code < 2 || code > 99) return undefined
  const data = cardDataOf(message)
  const record = (isGift(message) ? data.cardInfo : data) as Record<string, unknown> | undefined
  if (!record?.orderNo) return undefined
  return { key: `${String(record.orderNo)}${code === 6 || code === 7 ? `-${code}` : ''}`, record }
}

