/*
 * Builds a chat message from a row of the group's sale list, so that the card can be shown like an
 * announcement in the team's conversation. Nothing is sent here.
 */
import type { IMMessage } from '@/platform/im'
import type { GroupTradeCardRow } from '@/serve/order'
import { isMe } from '@/utils/account'
import { MessageCode } from '@/utils/cardData'
import { readTime } from '@/utils/time'

/** Converts a card on sale to the message that announced it, with the current price. */
export function asMessage(
  teamId: string,
  { id, msgId, userId, nickName, cabinetId, title, rmbPrice, imgs, createdAt }: GroupTradeCardRow,
): IMMessage {
  // The row's `id` appears twice: as text in `idClient` and unchanged in `tradeID`. `flow` is
  // 'out' for the user's own card, and an unreadable `createdAt` gives the time 0.
  return {
    ...{ scene: 'team', to: teamId, target: teamId, sessionId: `team-${teamId}` },
    ...{ from: String(userId), fromNick: nickName, fromClientType: 'Server', flow: isMe(userId) ? 'out' : 'in', status: 'sent' },
    idClient: String(id),
    // `cardEnding` finds withdrawn cards by this id.
    idServer: msgId,
    time: (readTime(createdAt) ?? 0) * 1000,
    type: 'custom',
    body: '',
    attach: {
      msgType: MessageCode.groupTrade,
      data: {
        tradeID: id,
        cardInfo: [{ cabinetId, title, userId, rmbPrice: String(rmbPrice), imgs }],
        opActionList: [{ opMethod: 'add', msgID: '' }],
        status: 0,
      },
    },
    pushInfo: { needPush: true, needPushBadge: true, pushContent: 'TA发布了一张球星卡，快来看看吧' },
  }
}
