import { asFlag, asMapOf, asNumber, asOneOf, asRecord, asText, or, readJson, type Read } from '../records'
import { asScene, messageFields, type SentMessage } from './protocol'

/** A message as shown to the user and stored on the device. Immutable: every change creates a new record. */
export const asMessage = asRecord({
  ...messageFields,
  sessionId: or(asText, ''),
  /** The other side's account, or the team id. */
  target: or(asText, ''),
  flow: or(asOneOf('in', 'out'), 'in'),
  status: or(asOneOf('sending', 'sent', 'sendFailed', 'refused', 'receipt'), 'sent'),
  /** Sort position of a recall notice: the time of the recalled message. */
  place: asNumber,
})
export type IMMessage = Read<typeof asMessage>

/** A chat as stored on the device. */
export const sessionFields = {
  id: or(asText, ''),
  scene: messageFields.scene,
  to: or(asText, ''),
  unread: or(asNumber, 0),
  lastMsg: asMessage,
  updateTime: or(asNumber, 0),
  stickTopInfo: asRecord({ id: or(asText, ''), isStickOnTop: or(asFlag, false), updateTime: or(asNumber, 0) }),
  /** Notifications are off. */
  isMute: asFlag,
  teamId: asText,
  name: asText,
  avatar: asText,
}
const asSession = asRecord(sessionFields)
export type IMSession = Read<typeof asSession> & {
  /** The newest unread messages that mention somebody. Others are left out to save memory. */
  unreadMsgs: IMMessage[]
}

const pinnedRank = ({ stickTopInfo }: Pick<IMSession, 'stickTopInfo'>) => Number(stickTopInfo?.isStickOnTop ?? false)
export const timeOfSession = ({ lastMsg, updateTime }: Pick<IMSession, 'lastMsg' | 'updateTime'>) => lastMsg?.time || updateTime
type Placed = Pick<IMSession, 'lastMsg' | 'updateTime' | 'stickTopInfo'>
/** Pinned chats first, then the newest. */
export const compareSessions = (a: Placed, b: Placed) => pinnedRank(b) - pinnedRank(a) || timeOfSession(b) - timeOfSession(a)

const asExtension = asRecord({
  /** The mentioned accounts, each with the text that mentions it. */
  yxAitMsg: asMapOf(asRecord({ text: asText })),
  /** The message that this one replies to. */
  yxReplyMsg: asRecord({ idClient: asText, scene: asScene, from: asText, to: asText, idServer: asText, time: asNumber }),
})

export const readExtension = ({ ext }: Pick<SentMessage, 'ext'>) => readJson(ext, asExtension) ?? {}

export const isMention = ({ ext }: Pick<SentMessage, 'ext'>) => ext?.includes('"yxAitMsg"') === true

export const sessionIdOf = (message: Pick<SentMessage, 'scene' | 'from' | 'to'>, me: string) =>
  message.scene === 'team' ? `team-${message.to}` : `p2p-${message.from === me ? message.to : message.from}`

/** True for messages from the backend. The chat service sets this field, so no client can fake it. */
export const isByPlatform = ({ fromClientType }: Pick<SentMessage, 'fromClientType'>) => fromClientType === 'Server'

/** True for messages that only update other cards. They have nothing to read and don't count as new. */
export const isControl = (message: Pick<SentMessage, 'type' | 'attach' | 'fromClientType'>) =>
  message.type === 'custom' && isByPlatform(message) && message.attach?.msgType === -1
