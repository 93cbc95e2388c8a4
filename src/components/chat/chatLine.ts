import dayjs from 'dayjs'
import { briefName, type IMMessage } from '@/platform/im'
import { getMsgSummary } from '@/utils/messageText'
import { getOrderNoticeText } from './card/orderNotice'

/** One-line preview of the last message in a one-to-one chat. */
export function chatLine(last: IMMessage | undefined): string {
  if (!last) return ''
  const { status, type, pushInfo } = last
  if (status === 'sending' || type === 'notification') return getMsgSummary(last)
  if (status === 'sendFailed' || status === 'refused') return '[发送失败]'
  if (type !== 'custom' || !pushInfo?.pushContent) return getMsgSummary(last)
  // Requests to change an address have their JSON record as caption.
  return pushInfo.pushContent.includes('addressId') ? '[修改地址申请]' : `[${getOrderNoticeText({ msg: last })}]`
}

function groupNotice(last: IMMessage): string {
  const { fromNick, attach } = last
  if (fromNick && attach?.type === 'leaveTeam') return `${briefName(fromNick)}退出了群聊`
  if (!fromNick || attach?.type !== 'passTeamApply') return getMsgSummary(last)
  if (!attach.account) return ''
  const joined = attach.users?.find(({ account }) => account === attach.account)
  return joined ? `${briefName(joined.nick)}加入了群聊` : getMsgSummary(last)
}

/** One-line preview of the last message in a group. Group captions suit every reader and are shown unchanged. */
export function groupLine(last: IMMessage | undefined): string {
  if (!last) return ''
  const { status, type, pushInfo } = last
  if (type === 'notification') return groupNotice(last)
  if (status === 'sending') return ''
  if (status === 'sendFailed' || status === 'refused') return '[发送失败]'
  if (type !== 'custom' || !pushInfo?.pushContent) return getMsgSummary(last)
  return pushInfo.pushContent.includes('addressId') ? '[修改地址申请]' : `[${pushInfo.pushContent}]`
}

/** Formats a row's time: without the date for today, without the year for this year. `time` and `now` in ms. */
export function chatTime(time: number | undefined, now: number): string {
  if (!time) return ''
  const [then, today] = [dayjs(time), dayjs(now)]
  return then.format(then.isSame(today, 'day') ? 'HH:mm' : then.isSame(today, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD HH:mm')
}
