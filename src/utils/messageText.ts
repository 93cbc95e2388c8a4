const labels: Record<string, string> = {
  textMsgText: 'textMsgText',
  customMsgText: 'customMsgText',
  audioMsgText: 'audioMsgText',
  videoMsgText: '视频消息',
  fileMsgText: 'fileMsgText',
  callMsgText: 'callMsgText',
  geoMsgText: 'geoMsgText',
  imgMsgText: '收到一张图片',
  notiMsgText: '收到一条通知',
  robotMsgText: 'robotMsgText',
  tipMsgText: 'tipMsgText',
  unknowMsgText: 'unknowMsgText',
}

const labelOfType: Record<string, string> = {
  text: 'textMsgText',
  custom: 'customMsgText',
  image: 'imgMsgText',
  video: 'videoMsgText',
  notification: 'notiMsgText',
  file: 'fileMsgText',
  audio: 'audioMsgText',
  geo: 'geoMsgText',
  robot: 'robotMsgText',
  tip: 'tipMsgText',
}

export const msgTypeText = (key: string) => `[${labels[key] ?? ''}]`

/** A message in one line, for lists and pushes. */
export function getMsgSummary({ type, body }: { type: string; body?: string }): string {
  if (type === 'g2') return '[通话请求]'
  if (body && (type === 'text' || type === 'custom')) return body
  return msgTypeText(labelOfType[type] ?? 'unknowMsgText')
}
