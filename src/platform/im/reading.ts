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
  type Unchecked,
  type UserCard,
} from './protocol'

// Validates data for the running chats. Not needed by the app's first page.

export const asUserCard: Reader<UserCard> = asRecord(
  {
    account: asText,
    nick: or(asText, ''),
    avatar: or(asText, ''),
    ext: asText,
  },
  'account',
)

/** Team texts written by members. */
export const asTeamTexts = asRecord({ name: or(asText, ''), avatar: or(asText, ''), intro: or(asText, ''), announcement: or(asText, '') })

/** Returns the full address of a file in the chat's own file store, or nothing for any other address. */
export function storedFile(address: string): string | undefined {
  const store = `${settings.chatFiles}/`
  const url = readWebAddress(address, store)?.href
  return url?.startsWith(store) ? url : undefined
}

/** Removes fields that only the backend or this device may set. */
function removeForgedFields<Message extends SentMessage>(message: Message): Message {
  const { type, attach } = message
  // Only the backend sends custom messages. Recall notices are created on the device.
  if (type === 'custom') return { ...message, attach: undefined, pushInfo: undefined }
  if (!['image', 'video', 'audio', 'file'].includes(type)) return message
  const { url: address = '' } = attach ?? {}
  const url = address && storedFile(address)
  if (url) return { ...message, attach: { ...attach, url } }
  // Foreign files become plain links. A foreign page could imitate a contract, and a foreign picture would tell its
  // owner the reader's address.
  const link = readWebAddress(address)?.href
  return { ...message, ...(link ? { type: 'text', body: link } : { type: 'unknown', body: '' }), attach: undefined }
}

/** Client id of the notice that replaces a recalled message. */
export const recallNoticeOf = (idClient: string) => `reCall-${idClient}`

/** Validates a message from the server. Unreadable messages get the type "unknown". */
export function readMessage(received: Unchecked<SentMessage>, me: string): IMMessage {
  const sent = asSentMessage({ ...received }) as SentMessage
  const sessionId = sessionIdOf(sent, me)
  // The sender chooses `idClient`. An id like that of a recall notice could hide another message.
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
  return isByPlatform(sent) ? message : removeForgedFields(message)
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

/** Removes local fields before sending. */
export function cleanAttach(attach: MessageAttach | undefined): MessageAttach | undefined {
  if (!attach) return undefined
  const { canRecall: _recall, previewImg: _preview, ...rest } = attach
  return Object.keys(rest).length > 0 ? rest : undefined
}
