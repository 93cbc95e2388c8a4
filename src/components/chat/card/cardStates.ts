import type { IMMessage } from '@/platform/im'
import { OrderStatus } from '@/serve/records/order'
import { useCardMsgStore } from '@/store/cardMsg'
import { cardDataOf, MessageCode, type CardData } from '@/utils/cardData'
import { codeOf, giftOf, stateKey } from './serverCard'

// Later messages change the cards of earlier ones: an order moves on, a plan is replaced, a gift is revoked.

const recorded = new WeakSet<IMMessage>()
/** By card id: time in ms of the latest message that withdrew or restored the card. Older messages may load later and must not count. */
const changedAt = new Map<string, number>()

function recordCard(message: IMMessage) {
  const store = useCardMsgStore()
  const code = codeOf(message)
  const data = cardDataOf(message)
  const { idServer, time } = message
  for (const op of data.opActionList ?? []) {
    if (!op.msgID || op.opMethod === 'add' || time < (changedAt.get(op.msgID) ?? 0)) continue
    changedAt.set(op.msgID, time)
    if (op.opMethod === 'del') store.setCardMsg('del', op.msgID, op)
    else store.delCardMsg('del', op.msgID)
  }
  const key = code >= MessageCode.payment && code <= MessageCode.cards ? stateKey(code, data) : ''
  if (key) store.setOrderTypeCard(key, { ...(code === MessageCode.gift ? giftOf(data) : data), time })
  if (idServer) store.setCardMsg(message.scene === 'team' ? 'group' : 'all', idServer, data)
}

/** Updates the stored card states from a chat's messages. Call this whenever they change; each message is read only once. */
export function recordCards(messages: readonly IMMessage[]) {
  for (const message of messages) {
    if (message.type !== 'custom' || message.attach?.msgType === undefined || recorded.has(message)) continue
    recorded.add(message)
    recordCard(message)
  }
}

/** The newest known state of the card's order or gift. A card that shows the outcome of a request keeps its own state. */
export function currentState(message: IMMessage): CardData {
  const { needSaveStatus, orderTypeCard } = useCardMsgStore()
  const data = cardDataOf(message)
  return needSaveStatus[message.idServer] ?? orderTypeCard[stateKey(codeOf(message), data)] ?? data
}

/** Text that says why the card is no longer valid; empty for a valid card. */
export function cardEnding(message: IMMessage): string {
  const { del } = useCardMsgStore().cardMsg
  const code = codeOf(message)
  const data = cardDataOf(message)
  const withdrawal =
    code === MessageCode.gift
      ? del[giftOf(data).orderNo ?? '']
      : code === MessageCode.plan || code === MessageCode.groupTrade
        ? del[message.idServer]
        : undefined
  if (withdrawal) return withdrawal.title || '已失效'
  const status = data.orderNo ? Number(currentState(message).currentOrderStatus) : 0
  return status === OrderStatus.cancelled ? '订单已取消' : status < 0 ? '订单已关闭' : ''
}
