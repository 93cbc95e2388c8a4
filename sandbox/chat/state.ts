import type {
  BroadcastMessage,
  Friend,
  Push,
  Pushes,
  ReadReceipt,
  ReplyFrame,
  SentMessage,
  SentSession,
  ServiceMessage,
  StickTop,
  TeamMember,
  TeamNotice,
  TeamRecord,
  UserCard,
} from '@/platform/im/protocol'
import { isControl, isMention } from '@/platform/im/messages'
import { now, state, getOrCreate } from '../answer'
import { describePerson } from '../people'

interface OwnSession {
  unread: number
  updateTime: number
  stickTop?: StickTop
}

export interface Team {
  record: TeamRecord
  members: Map<string, TeamMember>
}

const createState = () => ({
  /** Changes with each reset. Clients with another value load everything again. */
  era: crypto.randomUUID() as string,
  lastTime: 0,
  /** Messages by conversation, oldest first. */
  conversations: new Map<string, SentMessage[]>(),
  byServerId: new Map<string, SentMessage>(),
  byClientId: new Map<string, SentMessage>(),
  sessions: new Map<string, Map<string, OwnSession>>(),
  deleted: new Map<string, Set<string>>(),
  /** By account and session: messages up to this time were deleted. Kept when the session is deleted. */
  cleared: new Map<string, Map<string, number>>(),
  teams: new Map<string, Team>(),
  /** The highest group id used so far, also by dismissed groups. */
  lastTeamId: 5_000_000,
  notices: new Map<string, TeamNotice[]>(),
  blacklists: new Map<string, Set<string>>(),
  friends: new Map<string, Friend[]>(),
  broadcasts: [] as BroadcastMessage[],
  /** Read receipts for an account's messages. */
  receipts: new Map<string, Map<string, ReadReceipt>>(),
  service: new Map<string, { messages: ServiceMessage[]; unread: number }>(),
  /** Names of people without an account. */
  people: new Map<string, string>(),
  /** The latest responses for each account, by call id. */
  replies: new Map<string, Map<string, ReplyFrame>>(),
  /** Pushes sent to each account that has signed in, with the number of the last one. */
  pushLogs: new Map<string, { n: number; pushes: Push[] }>(),
})

export const chat = state(createState)

/** Returns a unique time: messages are sorted by time, and history pages continue from it. */
export function nextTime() {
  chat.lastTime = Math.max(now(), chat.lastTime + 1)
  return chat.lastTime
}

/** The connection to one client. */
export interface Peer {
  send(text: string): void
}

/** Connected clients by account. */
export const peers = new Map<string, Set<Peer>>()

const minStoredPushes = 2000

export function sendPush<Name extends keyof Pushes>(account: string, push: Name, data: Pushes[Name]) {
  const log = chat.pushLogs.get(account)
  if (!log) return
  const frame = { n: (log.n += 1), push, data } as Push
  log.pushes.push(frame)
  if (log.pushes.length > 2 * minStoredPushes) log.pushes = log.pushes.slice(-minStoredPushes)
  const clients = peers.get(account)
  if (!clients?.size) return
  const text = JSON.stringify(frame)
  for (const peer of clients) peer.send(text)
}

export const systemAccounts: Record<string, string> = { '7': '平台助手', '10': '系统消息', '11': '订阅通知', '12': '合同消息' }

export function cardOf(account: string): UserCard | undefined {
  const person = describePerson(Number(account))
  if (person) {
    const { nickName = '', avatarOss = '', agentLevel = 0, shopVflag, blueVflag = 0 } = person
    return { account, nick: nickName, avatar: avatarOss, ext: JSON.stringify({ agentLevel, shopVflag, blueVflag }) }
  }
  const nick = systemAccounts[account] ?? chat.people.get(account)
  return nick === undefined ? undefined : { account, nick, avatar: account in systemAccounts ? '' : `userUpImage/avatars/${account}.jpg` }
}

export const nickOf = (account: string) => cardOf(account)?.nick ?? account

const keyOf = (account: string, sessionId: string) => {
  if (sessionId.startsWith('team-')) return sessionId
  return [account, sessionId.slice('p2p-'.length)].sort().join(' ')
}

export const messagesOf = (account: string, sessionId: string) => getOrCreate(chat.conversations, keyOf(account, sessionId), () => [])

export const sessionsOf = (account: string) => getOrCreate(chat.sessions, account, () => new Map<string, OwnSession>())

export function openSession(account: string, sessionId: string) {
  chat.deleted.get(account)?.delete(sessionId)
  return getOrCreate(sessionsOf(account), sessionId, (): OwnSession => ({ unread: 0, updateTime: 0 }))
}

export const clearedUntil = (account: string, sessionId: string) => chat.cleared.get(account)?.get(sessionId) ?? 0

export function describeSession(account: string, id: string): SentSession {
  const session = openSession(account, id)
  const messages = messagesOf(account, id)
  const last = messages.findLast((message) => !isControl(message))
  const unreadMsgs: SentMessage[] = []
  for (let at = messages.length - 1, left = session.unread; at >= 0 && left > 0 && unreadMsgs.length < 100; at -= 1) {
    const message = messages[at]
    if (!message || !countsFor(account, message)) continue
    left -= 1
    if (isMention(message)) unreadMsgs.unshift(message)
  }
  return {
    id,
    unread: session.unread,
    unreadMsgs,
    lastMsg: last && last.time > clearedUntil(account, id) ? last : undefined,
    updateTime: session.updateTime,
    stickTopInfo: session.stickTop,
  }
}

/** True if a message increases the account's unread count. */
export const countsFor = (account: string, message: SentMessage) =>
  message.from !== account && message.type !== 'notification' && !message.recalled && !isControl(message)
