/*
 * Turns a message into one line of text. Calls and recalled messages are settled first, then a
 * text or custom message shows its body. Everything else goes from its type through a label key to
 * a bracketed label.
 */
import type { IMMessage } from '@/platform/im'

// One-line summaries of messages, for chat lists, search results and push notifications.

/** Texts for messages without text, also when a reply quotes them. */
export const REPLY_TYPE_TEXTS: Record<string, string> = { image: '图片消息', audio: '音频消息', video: '视频消息', file: '文件消息' }

const labels: Record<string, string> = {
  imgMsgText: '收到一张图片',
  notiMsgText: '收到一条通知',
  audioMsgText: '音频消息',
  videoMsgText: '视频消息',
  fileMsgText: '文件消息',
  textMsgText: '未知消息体',
  customMsgText: '未知消息体',
  callMsgText: '未知消息体',
  geoMsgText: '未知消息体',
  robotMsgText: '未知消息体',
  tipMsgText: '未知消息体',
  unknowMsgText: '未知消息体',
}

/**
 * Types missing here fall back to `unknowMsgText`.
 */
const labelOfType: Record<string, string> = {
  image: 'imgMsgText',
  notification: 'notiMsgText',
  audio: 'audioMsgText',
  video: 'videoMsgText',
  file: 'fileMsgText',
}

/**
 * An unknown key gives "[]".
 */
export const msgTypeText = (key: string) => `[${labels[key] ?? ''}]`

type Summarised = Pick<IMMessage, 'type'> & Partial<Pick<IMMessage, 'body' | 'attach' | 'flow'>>

export function getMsgSummary({ type, body, attach, flow }: Summarised): string {
  if (type === 'g2') return '[通话请求]'
  // Must come before the body check, or a recalled message that still has a body would show it.
  if (type === 'custom' && (attach?.type === 'reCallMsg' || attach?.type === 'beReCallMsg'))
    return flow === 'out' ? '你撤回了一条消息' : '此消息已撤回'
  if (body && (type === 'text' || type === 'custom')) return body
  return msgTypeText(labelOfType[type] ?? 'unknowMsgText')
}
