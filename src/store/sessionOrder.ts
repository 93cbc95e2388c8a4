import { markRaw } from 'vue'
import { AT_ALL_ACCOUNT, compareSessions, type IMMessage, type IMSession } from '@/platform/im'
import { ownKey } from '@/utils/account'
import { readJson } from '@/utils/query'

/** A chat as the lists keep it. */
export interface KeptSession extends Omit<IMSession, 'unreadMsgs'> {
  unreadMsgs?: IMSession['unreadMsgs']
  renderKey?: string
  /** An unread message mentions the user, or everybody. */
  beMentioned?: boolean
  /** A group without a conversation yet. */
  isFromTeamList?: boolean
}

export type SessionMap = Record<string, KeptSession>

function mentions({ ext }: Pick<IMMessage, 'ext'>, me: string): boolean {
  const mentioned = readJson<{ yxAitMsg?: object } | null>(ext)?.yxAitMsg ?? {}
  return Object.hasOwn(mentioned, me) || Object.hasOwn(mentioned, AT_ALL_ACCOUNT)
}

/**
 * A chat as the stores take it in: a copy, since the lists change theirs. It never changes in place, a new one replaces it.
 * So nobody has to watch the inside of hundreds of chats, which costs a frame with every message.
 */
export const keepSession = (session: KeptSession): KeptSession =>
  markRaw({
    ...session,
    beMentioned: session.unreadMsgs?.some((message) => mentions(message, ownKey())),
    ...(session.scene === 'team' && { unreadMsgs: undefined }),
  })

const readOf = (session: KeptSession) => keepSession({ ...session, unread: 0, unreadMsgs: [] })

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
