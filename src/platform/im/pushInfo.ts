import { readExtension, type IMMessage } from './messages'
import type { PushInfo } from './protocol'

/** Mention of everybody: key in the message, and marker for the push service. */
export const AT_ALL_ACCOUNT = 'ait_all'
const everybodyMarker = '#%@all@%#'

/** Creates the push notification for a message. A tap on the notification opens the chat. `summary` is the message in one line. */
export function createPushInfo({ to, scene, ext }: Pick<IMMessage, 'to' | 'scene' | 'ext'>, summary: string): PushInfo {
  const chat = { sessionId: to, sessionType: scene }
  const { yxAitMsg } = readExtension({ ext })
  const mentioned = yxAitMsg && Object.keys(yxAitMsg)
  return {
    needPush: true,
    needPushBadge: true,
    pushPayload: JSON.stringify({
      oppoField: { click_action_type: 0, click_action_activity: '', action_parameters: chat },
      vivoField: { pushMode: 0 },
      notify_foreground: 1,
      hwField: { click_action: { type: 3, action: '' }, androidConfig: { category: 'IM', data: JSON.stringify(chat) } },
      ...chat,
    }),
    pushContent: summary,
    needForcePush: mentioned !== undefined,
    forcePushIDsList: mentioned?.includes(AT_ALL_ACCOUNT) ? everybodyMarker : JSON.stringify(mentioned ?? []),
    forcePushContent: summary,
  }
}
