import { markRaw } from 'vue'
import { AT_ALL_ACCOUNT, compareSessions, readExtension, sessionFields, type IMMessage } from '@/platform/im'
import { accountKey } from '@/utils/account'
import { asFlag, asListOf, asMapOf, asRecord, or, type Read } from '@/platform/records'
import { recordNameOf, markRecord } from './recordStorage'

const asSession = asRecord({
  ...sessionFields,
  /** True when an unread message mentions the user or everybody. */
  beMentioned: asFlag,
  /** True for a group without messages. */
  isFromTeamList: asFlag,
})

/** A chat as stored in the lists. */
export type KeptSession = Read<typeof asSession>

export type SessionMap = Record<string, KeptSession>

/** Cache: the same chat occurs in several lists. */
const restored = new WeakMap<object, KeptSession>()

/** Validates a chat from the device's storage. An older release may have stored it with unchecked messages. */
function asKeptSession(value: unknown): KeptSession | undefined {
  if (typeof value !== 'object' || value === null) return undefined
  const known = restored.get(value)
  const session = known ?? asSession(value)
  if (!session?.id) return undefined
  const name = recordNameOf(value)
  if (!known) restored.set(value, name ? markRecord(session, name) : markRaw(session))
  return session
}
export const asSessions = or(asListOf(asKeptSession), [])
export const asSessionMap = or(asMapOf(asKeptSession), {})

function mentions(message: IMMessage, me: string): boolean {
  const mentioned = readExtension(message).yxAitMsg ?? {}
  return Object.hasOwn(mentioned, me) || Object.hasOwn(mentioned, AT_ALL_ACCOUNT)
}

const storedCopies = new WeakMap<KeptSession, KeptSession>()

/**
 * Copies a chat for the stores, because the caller may change the original. The copy is immutable: a change replaces it.
 * So Vue needn't observe the fields of hundreds of chats, which would delay a frame after each message.
 */
export function keepSession(given: KeptSession & { unreadMsgs?: readonly IMMessage[] }): KeptSession {
  const known = storedCopies.get(given)
  if (known) return known
  const { unreadMsgs, ...session } = given
  const me = accountKey()
  const copy = markRecord({ ...session, beMentioned: unreadMsgs?.some((message) => mentions(message, me)) }, `${me} ${session.id}`)
  storedCopies.set(given, copy)
  return copy
}

const withoutUnread = (session: KeptSession) => keepSession({ ...session, unread: 0 })

export const markSessionsRead = (sessions: KeptSession[], ids: readonly string[]) =>
  sessions.map((session) => (session.unread && ids.includes(session.id) ? withoutUnread(session) : session))

export function markReadIn(map: SessionMap, ids: readonly string[]) {
  for (const id of ids) if (map[id]?.unread) map[id] = withoutUnread(map[id])
}

export const toMap = (sessions: readonly KeptSession[]): SessionMap => Object.fromEntries(sessions.map((session) => [session.id, session]))

export const sessionsOf = (ids: readonly string[], map: SessionMap): KeptSession[] =>
  ids.map((id) => map[id]).filter((session) => session !== undefined)

/** Pinned chats first, then the newest. `me`: the user's id, to leave out a chat with themselves. */
export const sortSessions = (map: SessionMap, me = '') =>
  Object.values(map)
    .filter(({ to, updateTime }) => updateTime !== 0 && (!me || String(to) !== me))
    .sort(compareSessions)

/**
 * Appends known chats that are no longer delivered. They stay until the user deletes them. Vue doesn't observe the items of the
 * list, which is replaced after each message.
 */
export function mergeSessions(delivered: KeptSession[], known: KeptSession[] = []): KeptSession[] {
  const ids = new Set(delivered.map(({ id }) => id))
  return markRaw([...delivered, ...known.filter(({ id }) => !ids.has(id))])
}
