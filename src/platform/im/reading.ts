import { settings } from '@/settings'
import { asRecord, asText, or, type Reader } from '../records'
import { readWebAddress } from '../webAddress'
import { isByPlatform, sessionIdOf, type IMMessage, type IMSession } from './messages'
import {
  asSentMessage,
  parseSessionId,
  type MessageAttach,
  type SentMessage,
  type SentSession,
  type Unread,
  type UserCard,
} from './protocol'

// What the running chats take in. The app's first page needs none of it.

export const asUserCard: Reader<UserCard> = asRecord(
  {
    account: asText,
    nick: or(asText, ''),
    avatar: or(asText, ''),
    ext: asText,
  },
  'account',
)

/** What a team says of itself. */
export const asTeamWords = asRecord({ name: or(asText, ''), avatar: or(asText, ''), intro: or(asText, ''), announcement: or(asText, '') })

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
  const message: IMMessage = {
    ...sent,
    idClient,
    sessionId,
    target: parseSessionId(sessionId).to,
    flow: sent.from === me ? 'out' : 'in',
    status: 'sent',
  }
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
