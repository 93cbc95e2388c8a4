/*
 * Stores chat messages and keeps unread counts, receipts and cleared histories in step with them.
 * New messages pass through `post`, which files one shared object in the chat's list and under
 * both of its ids, then updates and notifies each reader. Recalling changes that same object, so
 * later reads see it emptied. Lists must stay in ascending time order, because counting and paging
 * walk back from the end and stop at the first message that is too old.
 */
import { isControl, sessionIdOf } from '@/platform/im/messages'
import {
  asSentMessage,
  ChatError,
  codes,
  recallTime,
  type Calls,
  type Draft,
  type HistoryQuery,
  type SearchQuery,
  type SentMessage,
} from '@/platform/im/protocol'
import { now, getOrCreate } from '../answer'
import {
  chat,
  clearedUntil,
  countsFor,
  describeSession,
  messagesOf,
  nextTime,
  nickOf,
  openSession,
  sessionsOf,
  systemAccounts,
  sendPush,
} from './state'

type Posted = Pick<SentMessage, 'scene' | 'from' | 'to'> & Partial<SentMessage>

function readersOf({ scene, from, to }: Pick<SentMessage, 'scene' | 'from' | 'to'>): string[] {
  // A group's readers are its current members, and an unknown group has none. The Set keeps a
  // message to oneself from being counted and pushed twice.
  const readers = scene === 'team' ? [...(chat.teams.get(to)?.members.keys() ?? [])] : [...new Set([from, to])]
  return readers.filter((account) => !(account in systemAccounts))
}

/** Adds a message to its chat and notifies all participants. Pass `time` only for sample messages in the past. */
export function post(posted: Posted): SentMessage {
  // `posted` is spread last, so its values win over the defaults, such as the client's own
  // `idClient` over the random one. A key passed as undefined would also replace its default.
  const message: SentMessage = {
    idClient: crypto.randomUUID(),
    idServer: crypto.randomUUID(),
    fromNick: nickOf(posted.from),
    fromClientType: 'Server',
    time: posted.time ?? nextTime(),
    type: 'text',
    body: '',
    ...posted,
  }
  // The message is added once, through the sender's view, so `messagesOf` must give both
  // participants the same list.
  messagesOf(message.from, sessionIdOf(message, message.from)).push(message)
  chat.byServerId.set(message.idServer, message)
  chat.byClientId.set(message.idClient, message)
  for (const account of readersOf(message)) {
    const session = openSession(account, sessionIdOf(message, account))
    // Control messages are delivered but don't change the time of the chat's last activity.
    if (!isControl(message)) session.updateTime = message.time
    if (countsFor(account, message)) session.unread += 1
    sendPush(account, 'message', { message, unread: session.unread })
  }
  return message
}

/** Sends a client's message. A repeated request returns the existing message. */
export function send(from: string, draft: Draft): SentMessage {
  // Only the text fields are validated; attachments are forwarded as they are.
  const { idClient, scene, to, type, body, ext } = asSentMessage(draft) ?? draft
  // Comes before the checks, so a repeat still succeeds if the sender has been muted or
  // blacklisted since.
  const known = chat.byClientId.get(idClient)
  if (known) return known
  if (type === 'notification' || type === 'unknown' || !idClient) throw new ChatError(codes.noRight, '没有权限')
  if (scene === 'team') {
    const team = chat.teams.get(to)
    const member = team?.members.get(from)
    if (!team || !member) throw new ChatError(codes.noRight, '您不是群成员')
    // A personal mute applies to any member, a mute of the whole group only to normal members.
    if (member.mute || (team.record.mute && member.type === 'normal')) throw new ChatError(codes.noRight, '禁言中')
  } else if (chat.blacklists.get(to)?.has(from)) {
    throw new ChatError(codes.blacklisted, '对方已将你拉黑')
  }
  const { attach, pushInfo } = draft
  return post({ scene, to, from, idClient, type, body, attach, ext, pushInfo, fromClientType: 'Web' })
}

export function recall(account: string, idServer: string) {
  const message = chat.byServerId.get(idServer)
  if (!message) throw new ChatError(codes.notFound, '消息不存在')
  if (message.from !== account) throw new ChatError(codes.noRight, '只能撤回自己的消息')
  if (now() - message.time > recallTime) throw new ChatError(codes.tooLate, '消息已超过两分钟')
  const time = nextTime()
  // Determined before the message is emptied, because `isUnread` compares the stored count with
  // the chat as it stood until now.
  const wasUnread = new Map(readersOf(message).map((reader) => [reader, isUnread(reader, message)]))
  message.recalled = true
  message.body = ''
  delete message.attach
  delete message.ext
  delete message.pushInfo
  for (const [reader, unread] of wasUnread) {
    const id = sessionIdOf(message, reader)
    sendPush(reader, 'recall', { message, time })
    if (!unread) continue
    openSession(reader, id).unread -= 1
    sendPush(reader, 'session', { session: describeSession(reader, id) })
  }
  return { time }
}

/**
 * Relies on the unread messages being the newest that count. With five such messages and 2 unread,
 * the fourth has 2 from itself onwards and is unread; the third has 3 and is read. Subtracting 1
 * from the time includes the message itself.
 */
function isUnread(reader: string, message: SentMessage) {
  if (!countsFor(reader, message)) return false
  const id = sessionIdOf(message, reader)
  return (sessionsOf(reader).get(id)?.unread ?? 0) >= countAfter(reader, id, message.time - 1)
}

function countAfter(account: string, sessionId: string, time: number): number {
  const messages = messagesOf(account, sessionId)
  let count = 0
  for (let at = messages.length - 1; at >= 0; at -= 1) {
    const message = messages[at]
    if (!message || message.time <= time) break
    if (countsFor(account, message)) count += 1
  }
  return count
}

export function readSessions(account: string, { ids, until = {} }: Calls['readSessions'][0]) {
  for (const id of ids) {
    const session = sessionsOf(account).get(id)
    if (!session || session.unread === 0) continue
    const time = until[id]
    // Without a time the whole chat is read. Otherwise the messages after that time stay unread,
    // but an older time can't raise the count: with 2 unread and 5 later messages it stays 2.
    session.unread = time === undefined ? 0 : Math.min(session.unread, countAfter(account, id, time))
    sendPush(account, 'session', { session: describeSession(account, id) })
  }
}

export function sendReceipt(account: string, { idClient }: Calls['sendReceipt'][0]) {
  const message = chat.byClientId.get(idClient)
  if (!message || message.scene !== 'p2p' || message.to !== account) return
  // The id is the chat as the sender sees it, named after the reader, because the receipt is
  // stored for and pushed to the sender.
  const receipt = { sessionId: `p2p-${account}`, idClient, msgReceiptTime: message.time }
  const receipts = getOrCreate(chat.receipts, message.from, () => new Map())
  // Receipts only move forward, so one for an older or the same message is dropped.
  if ((receipts.get(receipt.sessionId)?.msgReceiptTime ?? 0) >= message.time) return
  receipts.set(receipt.sessionId, receipt)
  sendPush(message.from, 'receipt', receipt)
}

/**
 * Group chats are open to current members only, so leaving a group also ends access to its
 * history. Other ids pass, since `messagesOf` looks them up from the account's own side.
 */
const mayRead = (account: string, sessionId: string) =>
  !sessionId.startsWith('team-') || chat.teams.get(sessionId.slice('team-'.length))?.members.has(account)

/** Newest first. */
export function getHistory(account: string, { sessionId, endTime = 0, lastMsgId, limit = 100 }: HistoryQuery): SentMessage[] {
  if (!mayRead(account, sessionId)) throw new ChatError(codes.noRight, '您不是群成员')
  // An unknown `lastMsgId` falls back to `endTime`, and without either the page starts at the
  // newest message. The limit is exclusive: with times 1 to 5, the message at 4 as `lastMsgId` and
  // `limit` 2, the result is 3, 2.
  const before = (lastMsgId && chat.byServerId.get(lastMsgId)?.time) || endTime || Infinity
  const from = clearedUntil(account, sessionId)
  const messages = messagesOf(account, sessionId)
  let end = messages.length
  while (end > 0 && (messages[end - 1]?.time ?? 0) >= before) end -= 1
  // Cleared messages are removed after the cut, so a page can be shorter than `limit`. Nothing
  // readable is older in that case.
  return messages
    .slice(Math.max(0, end - Math.min(limit, 100)), end)
    .filter(({ time }) => time > from)
    .reverse()
}

export function getMessages(account: string, idServers: string[]): SentMessage[] {
  const found = idServers.map((id) => chat.byServerId.get(id)).filter((message) => message !== undefined)
  // Unknown, recalled and unreadable messages are left out without an error.
  return found.filter((message) => !message.recalled && readersOf(message).includes(account))
}

export function clearHistory(account: string, sessionId: string) {
  // Only a time is stored for this account; the messages remain for the other participants.
  // Messages posted later show up again.
  getOrCreate(chat.cleared, account, () => new Map()).set(sessionId, messagesOf(account, sessionId).at(-1)?.time ?? 0)
  const session = sessionsOf(account).get(sessionId)
  if (session) session.unread = 0
  sendPush(account, 'historyGone', { sessionId })
}

/** Searchable text of a message: its text, a card's caption or a file's name. */
const wordsOf = ({ type, body, pushInfo, attach, recalled }: SentMessage) =>
  recalled
    ? ''
    : type === 'text'
      ? body
      : type === 'custom'
        ? `${body} ${pushInfo?.pushContent ?? ''}`
        : type === 'file'
          ? (attach?.name ?? '')
          : ''

export function search(account: string, { keyword, limit, toTime, sessionIds }: SearchQuery): SentMessage[] {
  const wanted = keyword.trim().toLowerCase()
  // An empty keyword would match every message.
  if (!wanted) return []
  // Chats the user may not read are skipped, whereas `getHistory` throws for them.
  const found = (sessionIds ?? [...sessionsOf(account).keys()])
    .filter((id) => mayRead(account, id))
    .flatMap((id) => {
      const from = clearedUntil(account, id)
      return messagesOf(account, id).filter(
        (message) => message.time > from && (!toTime || message.time < toTime) && wordsOf(message).toLowerCase().includes(wanted),
      )
    })
  // `flatMap` built a new array, so sorting in place doesn't disturb the stored lists. Since
  // `toTime` is exclusive, the time of the last result can serve as `toTime` for the next page.
  return found.sort((a, b) => b.time - a.time).slice(0, limit)
}
