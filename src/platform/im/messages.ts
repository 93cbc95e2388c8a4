import { settings } from '@/settings'
import { asFlag, asMapOf, asNumber, asOneOf, asRecord, asText, or, readJson, type Read } from '../records'
import { readWebAddress } from '../webAddress'
import { asScene, asSentMessage, messageFields, parseSessionId, type MessageAttach, type SentMessage, type SentSession, type Unread } from './protocol'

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
export type MessageStatus = IMMessage['status']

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
export const isControl = (message: Pick<SentMessage, 'type' | 'attach' | 'fromClientType'>) => message.type === 'custom' && isByPlatform(message) && message.attach?.msgType === -1

/** The whole address of a file in the chat's own store; nothing for any other. */
export function storedFile(address: string): string | undefined {
  const store = `${settings.chatFiles}/`
  const url = readWebAddress(address, store)?.href
  return url?.startsWith(store) ? url : undefined
}

/** What a person's client has made up, nobody further on has to ask about. */
function withoutPretence<Message extends SentMessage>(message: Message): Message {
  const { type, attach } = message
  // Codes, captions and notices of a recall come from the backend, or from the device itself.
  if (type === 'custom') return { ...message, attach: undefined, pushInfo: undefined }
  if (!['image', 'video', 'audio', 'file'].includes(type)) return message
  const { url: address = '' } = attach ?? {}
  const url = address && storedFile(address)
  if (url) return { ...message, attach: { ...attach, url } }
  // It may be a page that looks like a contract, and a picture would tell its owner who reads it, and where.
  const link = readWebAddress(address)?.href
  return { ...message, ...(link ? { type: 'text', body: link } : { type: 'unknown', body: '' }), attach: undefined }
}

/** Names the notice of a recall, which hides the message that it stands for. */
export const recallNoticeOf = (idClient: string) => `reCall-${idClient}`

/** Also of one that can't be read: then it says no more than that. */
export function readMessage(received: Unread<SentMessage>, me: string): IMMessage {
  const sent = asSentMessage({ ...received }) as SentMessage
  const sessionId = sessionIdOf(sent, me)
  // Its sender names it: not like the notice that would hide somebody else's.
  const idClient = sent.idClient && !sent.idClient.startsWith(recallNoticeOf('')) ? sent.idClient : sent.idServer
  const message: IMMessage = { ...sent, idClient, sessionId, target: parseSessionId(sessionId).to, flow: sent.from === me ? 'out' : 'in', status: 'sent' }
  if (sent.recalled) return { ...message, type: 'custom', body: '', attach: { type: 'beReCallMsg' } }
  return isByPlatform(sent) ? message : withoutPretence(message)
}

export function readSession({ id, unread, unreadMsgs, lastMsg, updateTime, stickTopInfo, isMute }: SentSession, me: string): IMSession {
  const { scene, to } = parseSessionId(id)
  return {
    id,
    scene,
    to,
    unread,
    unreadMsgs: unreadMsgs.map((message) => readMessage(message, me)),
    lastMsg: lastMsg && readMessage(lastMsg, me),
    updateTime,
    stickTopInfo,
    isMute,
    teamId: scene === 'team' ? to : undefined,
  }
}

/** What only this device knows about a message does not travel. */
export function cleanAttach(attach: MessageAttach | undefined): MessageAttach | undefined {
  if (!attach) return undefined
  const { canRecall: _recall, previewImg: _preview, ...rest } = attach
  return Object.keys(rest).length > 0 ? rest : undefined
}
