import { markRaw } from 'vue'
import { AT_ALL_ACCOUNT, compareSessions, readExtension, sessionFields, type IMMessage } from '@/platform/im'
import { ownKey } from '@/utils/account'
import { asFlag, asListOf, asMapOf, asRecord, or, type Read } from '@/platform/records'
import { nameOf, settle } from './keepApart'

const asSession = asRecord({
  ...sessionFields,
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
  if (typeof value !== 'object' || value === null) return undefined
  const known = restored.get(value)
  const session = known ?? asSession(value)
  if (!session?.id) return undefined
  const name = nameOf(value)
  if (!known) restored.set(value, name ? settle(session, name) : markRaw(session))
  return session
}
export const asSessions = or(asListOf(asKeptSession), [])
export const asSessionMap = or(asMapOf(asKeptSession), {})

function mentions(message: IMMessage, me: string): boolean {
  const mentioned = readExtension(message).yxAitMsg ?? {}
  return Object.hasOwn(mentioned, me) || Object.hasOwn(mentioned, AT_ALL_ACCOUNT)
}

const kept = new WeakMap<KeptSession, KeptSession>()

/**
 * A chat as the stores take it in: a copy, since the lists change theirs. It never changes in place, a new one replaces it.
 * So nobody has to watch the inside of hundreds of chats, which costs a frame with every message.
 */
export function keepSession(given: KeptSession & { unreadMsgs?: readonly IMMessage[] }): KeptSession {
  const known = kept.get(given)
  if (known) return known
  const { unreadMsgs, ...session } = given
  const me = ownKey()
  const copy = settle({ ...session, beMentioned: unreadMsgs?.some((message) => mentions(message, me)) }, `${me} ${session.id}`)
  kept.set(given, copy)
  return copy
}

const readOf = (session: KeptSession) => keepSession({ ...session, unread: 0 })

export const withRead = (sessions: KeptSession[], ids: readonly string[]) =>
  sessions.map((session) => (session.unread && ids.includes(session.id) ? readOf(session) : session))

export function markReadIn(map: SessionMap, ids: readonly string[]) {
  for (const id of ids) if (map[id]?.unread) map[id] = readOf(map[id])
}

export const toMap = (sessions: readonly KeptSession[]): SessionMap => Object.fromEntries(sessions.map((session) => [session.id, session]))

export const sessionsOf = (ids: readonly string[], map: SessionMap): KeptSession[] =>
  ids.map((id) => map[id]).filter((session) => session !== undefined)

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
