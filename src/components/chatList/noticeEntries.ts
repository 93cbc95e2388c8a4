/*
 * Builds the fixed rows for the platform's accounts from the stored sessions and the open group
 * requests. A count sums the unread messages of a whole map, while text and time come from the one
 * session that belongs to the account. In the system row, the newest request takes precedence over
 * messages.
 */
import { platformAccounts, type PlatformAccount } from '@/components/notice/readNotice'
import type { TeamNotice } from '@/platform/im'
import type { PageTarget } from '@/routes'
import type { KeptSession, SessionMap } from '@/store/sessionOrder'
import { MessageCode } from '@/utils/cardData'
import { formatTime } from '@/utils/time'

export interface NoticeEntry {
  account: PlatformAccount
  title: string
  page: PageTarget
  count: number
  line: string
  time: string
}

interface KeptNotices {
  sysMsgList: SessionMap
  contractMsgList: SessionMap
  subPushMsgList: SessionMap
}

const timeText = (time: number | undefined) => (time ? formatTime(time / 1000) : '')
/**
 * Unread counts may be text or missing: "3" adds 3, and undefined becomes NaN and adds 0.
 */
const countIn = (map: SessionMap) => Object.values(map).reduce((sum, { unread }) => sum + (Math.trunc(Number(unread)) || 0), 0)

const newsLines: Record<number, string> = { [MessageCode.priceDrop]: '您关注的商品降价啦~', [MessageCode.cardClub]: '卡社认证通知' }
/**
 * A custom message without `msgType` gives NaN, not undefined. It therefore still counts as a push
 * below, and in `newsOf` it finds no entry in `newsLines` and gets the general text.
 */
const customType = ({ lastMsg }: KeptSession) => (lastMsg?.type === 'custom' ? Number(lastMsg.attach?.msgType) : undefined)

function newsOf(map: SessionMap, account: PlatformAccount): Pick<NoticeEntry, 'line' | 'time'> {
  const session = countIn(map) > 0 ? map[platformAccounts[account].sessionId] : undefined
  if (!session) return { line: '暂无新消息~', time: '' }
  return { line: newsLines[customType(session) ?? 0] ?? '收到新消息，注意查收~', time: timeText(session.updateTime) }
}

/** Rows above the chats for the platform's accounts. `requests`: unanswered invitations and requests to join groups. */
export function noticeEntries(
  { sysMsgList, contractMsgList, subPushMsgList }: KeptNotices,
  requests: readonly TeamNotice[],
): NoticeEntry[] {
  // On equal times the notice that comes first in the list stays, because a later one must be
  // strictly newer to replace it.
  const latest = requests.reduce<TeamNotice | undefined>(
    (newest, notice) => (newest && newest.time >= notice.time ? newest : notice),
    undefined,
  )
  const system = latest
    ? { line: latest.type === 'applyTeam' ? '入群申请' : '邀请入群', time: timeText(latest.time) }
    : newsOf(sysMsgList, '10')
  // A push needs unread messages in the map, a session of account 11 and a custom last message;
  // otherwise the row says that there is nothing new.
  const push = countIn(subPushMsgList) > 0 ? subPushMsgList[platformAccounts['11'].sessionId] : undefined
  const hasPush = push && customType(push) !== undefined
  return [
    { account: '10', title: '系统消息', page: '/pages/message/systemList', count: countIn(sysMsgList) + requests.length, ...system },
    {
      account: '12',
      title: '合同消息',
      page: '/pages/message/contractList',
      count: countIn(contractMsgList),
      ...newsOf(contractMsgList, '12'),
    },
    {
      account: '11',
      title: '订阅通知',
      page: '/pages/message/subPushList',
      count: countIn(subPushMsgList),
      line: hasPush ? '有新的推送消息' : '还没有新通知~',
      time: hasPush ? timeText(push.updateTime) : '',
    },
  ]
}
