import dayjs from 'dayjs'
import type { IMMessage } from '@/platform/im'
import { getMsgSummary, getOrderNoticeText } from '@/utils/messageText'

/** What a row says of the last message of a one-to-one chat. */
export function chatLine(last: IMMessage | undefined): string {
  if (!last) return ''
  const { status, type, pushInfo } = last
  if (status === 'sending' || type === 'notification') return getMsgSummary(last)
  if (status === 'sendFailed' || status === 'refused') return '[发送失败]'
  if (type !== 'custom' || !pushInfo?.pushContent) return getMsgSummary(last)
  // The caption of a new address is its record.
  return pushInfo.pushContent.includes('addressId') ? '[修改地址申请]' : `[${getOrderNoticeText({ msg: last })}]`
}

/** Of a row: the less the longer ago. `time` and `now` in ms. */
export function chatTime(time: number | undefined, now: number): string {
  if (!time) return ''
  const [then, today] = [dayjs(time), dayjs(now)]
  return then.format(then.isSame(today, 'day') ? 'HH:mm' : then.isSame(today, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD HH:mm')
}
