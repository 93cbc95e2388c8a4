import { markRaw } from 'vue'
import { AT_ALL_ACCOUNT, compareSessions, readExtension, sessionFields, type IMMessage } from '@/platform/im'
import { ownKey } from '@/utils/account'
import { asFlag, asListOf, asMapOf, asRecord, asText, or, type Read } from '@/utils/records'

const asSession = asRecord({
  ...sessionFields,
  renderKey: asText,
  /** An unread message mentions the user, or everybody. */
  beMentioned: asFlag,
  /** A group without a conversation yet. */
  isFromTeamList: asFlag,
})

/** A chat as the lists keep it. */
export type KeptSession = Read<typeof asSession>

export type SessionMap = Record<string, KeptSession>

/** The same chat stands in several lists. */
const restored = new WeakMap<object, KeptSession>()

/** From the disk: an earlier release may have left it there, with messages that nobody had read so closely. */
function asKeptSession(value: unknown): KeptSession | undefined {
  const session = asSession(value)
  if (typeof value !== 'object' || value === null || !session?.id) return undefined
  const known = restored.get(value) ?? markRaw(session)
  restored.set(value, known)
  return known
}
export const asSessions = or(asListOf(asKeptSession), [])
export const asSessionMap = or(asMapOf(asKeptSession), {})

function mentions(message: IMMessage, me: string): boolean {
  const mentioned = readExtension(message).yxAitMsg ?? {}
  return Object.hasOwn(mentioned, me) || Object.hasOwn(mentioned, AT_ALL_ACCOUNT)
}

/**
 * A chat as the stores take it in: a copy, since the lists change theirs. It never changes in place, a new one replaces it.
 * So nobody has to watch the inside of hundreds of chats, which costs a frame with every message.
 */
export const keepSession = ({ unreadMsgs, ...session }: KeptSession & { unreadMsgs?: readonly IMMessage[] }): KeptSession =>
  markRaw({ ...session, beMentioned: unreadMsgs?.some((message) => mentions(message, ownKey())) })

const readOf = (session: KeptSession) => keepSession({ ...session, unread: 0 })

export const withRead = (sessions: KeptSession[], ids: readonly string[]) =>
  sessions.map((session) => (session.unread && ids.includes(session.id) ? readOf(session) : session))

export function markReadIn(map: SessionMap, ids: readonly string[]) {
  for (const id of ids) if (map[id]?.unread) map[id] = readOf(map[id])
}

/** Stuck ones first, then the newest. `me`: nobody lists a chat with themselves. */
export const sortSessions = (map: SessionMap, me = '') =>
  Object.values(map)
    .filter(({ to, updateTime }) => updateTime !== 0 && (!me || String(to) !== me))
    .sort(compareSessions)

/** What is no longer delivered stays at the end until it is deleted. */
export function mergeSessions(delivered: KeptSession[], known: KeptSession[] = []): KeptSession[] {
  const ids = new Set(delivered.map(({ id }) => id))
  return [...delivered, ...known.filter(({ id }) => !ids.has(id))]
}
