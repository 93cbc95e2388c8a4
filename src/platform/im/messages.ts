import { asFlag, asMapOf, asNumber, asOneOf, asRecord, asText, or, readJson, type Read } from '../records'
import { asScene, messageFields, type SentMessage } from './protocol'

/** A message as its reader sees it, and as the device keeps it. Never changed in place: a new state is a new record. */
export const asMessage = asRecord({
  ...messageFields,
  sessionId: or(asText, ''),
  /** The other side's account, or the team id. */
  target: or(asText, ''),
  flow: or(asOneOf('in', 'out'), 'in'),
  status: or(asOneOf('sending', 'sent', 'sendFailed', 'refused', 'receipt'), 'sent'),
  /** The notice of a recall stands where its message stood, whatever its own time. */
  place: asNumber,
})
export type IMMessage = Read<typeof asMessage>

/** Of a chat, as the device keeps it. */
export const sessionFields = {
  id: or(asText, ''),
  scene: messageFields.scene,
  to: or(asText, ''),
  unread: or(asNumber, 0),
  lastMsg: asMessage,
  updateTime: or(asNumber, 0),
  stickTopInfo: asRecord({ id: or(asText, ''), isStickOnTop: or(asFlag, false), updateTime: or(asNumber, 0) }),
  /** The other side doesn't disturb. */
  isMute: asFlag,
  teamId: asText,
  name: asText,
  avatar: asText,
}
const asSession = asRecord(sessionFields)
export type IMSession = Read<typeof asSession> & {
  /** Of the unread ones, the latest that mention somebody. The others would only weigh. */
  unreadMsgs: IMMessage[]
}

const isStuck = ({ stickTopInfo }: Pick<IMSession, 'stickTopInfo'>) => Number(stickTopInfo?.isStickOnTop ?? false)
export const timeOfSession = ({ lastMsg, updateTime }: Pick<IMSession, 'lastMsg' | 'updateTime'>) => lastMsg?.time || updateTime
type Placed = Pick<IMSession, 'lastMsg' | 'updateTime' | 'stickTopInfo'>
/** Stuck ones first, then the newest. */
export const compareSessions = (a: Placed, b: Placed) => isStuck(b) - isStuck(a) || timeOfSession(b) - timeOfSession(a)

const asExtension = asRecord({
  /** By account: the text that mentions them. */
  yxAitMsg: asMapOf(asRecord({ text: asText })),
  /** The message that this one answers. */
  yxReplyMsg: asRecord({ idClient: asText, scene: asScene, from: asText, to: asText, idServer: asText, time: asNumber }),
})

export const readExtension = ({ ext }: Pick<SentMessage, 'ext'>) => readJson(ext, asExtension) ?? {}

/** Its extension says whom. */
export const isMention = ({ ext }: Pick<SentMessage, 'ext'>) => ext?.includes('"yxAitMsg"') === true

export const sessionIdOf = (message: Pick<SentMessage, 'scene' | 'from' | 'to'>, me: string) =>
  message.scene === 'team' ? `team-${message.to}` : `p2p-${message.from === me ? message.to : message.from}`

/** The backend speaks for the platform. The service itself marks its messages: no client can. */
export const isByPlatform = ({ fromClientType }: Pick<SentMessage, 'fromClientType'>) => fromClientType === 'Server'

/** It only changes other cards: there is nothing to read, and so no news in its chat. */
export const isControl = (message: Pick<SentMessage, 'type' | 'attach' | 'fromClientType'>) =>
  message.type === 'custom' && isByPlatform(message) && message.attach?.msgType === -1
