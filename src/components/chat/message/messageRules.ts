import { isByPlatform, type IMMessage } from '@/platform/im'
import { compareVersion } from '@/utils/appVersion'
import { isTip } from '../card/serverCard'

export type MessageKind = 'notice' | 'tip' | 'editable' | 'recalled' | 'card' | 'text' | 'image' | 'file' | 'video' | 'other'

export function kindOf(message: IMMessage): MessageKind {
  const { type, attach } = message
  if (type === 'notification') return 'notice'
  if (type === 'text' || type === 'image' || type === 'file' || type === 'video') return type
  if (type !== 'custom') return 'other'
  if (isTip(message)) return 'tip'
  if (attach?.type === 'reCallMsg') return attach.canEdit ? 'editable' : 'recalled'
  if (attach?.type === 'beReCallMsg') return 'recalled'
  return isByPlatform(message) ? 'card' : 'other'
}

const callKinds: Record<string, string> = { 1: '音频通话', 2: '视频通话' }
const callEnds: Record<string, string> = { 1: '已结束', 2: '已取消', 3: '被拒绝', 4: '未接听', 5: '对方正忙' }

/** What remains of a message that failed to render: its sender and time. */
export const withoutContent = (message: IMMessage): IMMessage => ({
  ...message,
  type: 'unknown',
  body: '',
  attach: undefined,
  ext: undefined,
  pushInfo: undefined,
})

/** Text for calls and for unknown messages. */
export function otherText({ type, attach }: IMMessage): string {
  if (type !== 'g2') return '[未知消息体]'
  const end = callEnds[String(attach?.status)]
  return end ? `[${callKinds[String(attach?.type)] ?? ''}${end}]` : '[通话请求]'
}

/** First app version that sends read receipts. */
const firstVersionWithReceipts = '1.5.0'

/** `readUntil`: time in ms up to which the other side has read. `version`: the other side's app version. */
export function readMark({ scene, flow, status, time }: IMMessage, readUntil: number | undefined, version?: string): '已读' | '未读' | '' {
  if (scene !== 'p2p' || flow !== 'out' || status === 'sending' || status === 'sendFailed' || status === 'refused') return ''
  if (status === 'receipt' || (readUntil !== undefined && readUntil >= time)) return '已读'
  return version && compareVersion(version, firstVersionWithReceipts) >= 0 ? '未读' : ''
}

/** After a pause of more than this many ms, a message shows its time. */
const pauseMs = 300_000
export const hasPause = (message: IMMessage, before: IMMessage | undefined) => before !== undefined && message.time - before.time > pauseMs
