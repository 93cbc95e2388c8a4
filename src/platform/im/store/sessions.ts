import { computed, shallowReactive, shallowRef } from 'vue'
import { isAppInFront, onAppShow } from '../../system'
import type { ChatClient } from '../client'
import { compareSessions, isMention, timeOfSession, type IMMessage, type IMSession } from '../messages'
import { parseSessionId, type TeamRecord } from '../protocol'
import { placeFor } from './order'

const keptUnread = 100

export function createSessions(client: ChatClient, findTeam: (teamId: string) => TeamRecord | undefined) {
  const sessions = shallowReactive(new Map<string, IMSession>())
  const ordered = shallowRef<readonly IMSession[]>([])
  const selected = shallowRef('')
  /** Read here, but the server doesn't know it yet: up to a time, and what the other side is told of. */
  const unsaid = new Map<string, { until: number; idClient?: string }>()

  const named = (session: IMSession): IMSession => {
    const team = session.scene === 'team' ? findTeam(session.to) : undefined
    return team ? { ...session, name: team.name, avatar: team.avatar } : session
  }

  /** The selected session has no unread messages, whatever the server still counts; but nobody reads behind another app. */
  function seen(session: IMSession): IMSession {
    if (session.unread === 0 || session.id !== selected.value || !isAppInFront()) return session
    tellRead(session)
    return { ...session, unread: 0, unreadMsgs: [] }
  }

  function tellRead(session: IMSession) {
    const { lastMsg } = session
    const isTheirs = session.scene === 'p2p' && lastMsg?.flow === 'in'
    unsaid.set(session.id, { until: timeOfSession(session), idClient: isTheirs ? lastMsg.idClient : undefined })
    void sendReads([session.id])
  }

  async function sendReads(ids: string[]) {
    const said = ids.map((id) => [id, unsaid.get(id)] as const)
    const until = Object.fromEntries(said.map(([id, read]) => [id, read?.until ?? 0]))
    const receipts = said.flatMap(([, read]) => (read?.idClient ? [client.ask('sendReceipt', { idClient: read.idClient })] : []))
    try {
      await Promise.all([client.ask('readSessions', { ids, until }), ...receipts])
      for (const [id, read] of said) if (unsaid.get(id) === read) unsaid.delete(id)
    } catch {
      // Said again once the connection is back.
    }
  }

  function remove(id: string) {
    if (sessions.delete(id)) ordered.value = ordered.value.filter((session) => session.id !== id)
  }

  function put(given: IMSession): IMSession {
    const session = named(seen(given))
    const list = sessions.has(session.id) ? ordered.value.filter(({ id }) => id !== session.id) : [...ordered.value]
    list.splice(placeFor(list, session, compareSessions), 0, session)
    sessions.set(session.id, session)
    ordered.value = list
    return session
  }

  function readSelected() {
    const session = sessions.get(selected.value)
    if (session && session.unread > 0) put(session)
  }
  const stopWatching = onAppShow(readSelected)

  return {
    sessions,
    ordered,
    selected,
    p2p: computed(() => ordered.value.filter(({ scene }) => scene === 'p2p')),
    put,
    remove,

    fill(all: IMSession[]) {
      sessions.clear()
      for (const session of all) sessions.set(session.id, named(seen(session)))
      ordered.value = [...sessions.values()].sort(compareSessions)
    },

    /** A message is the newest of its chat. `unread`: what the server counts, nothing for the user's own. */
    follow(message: IMMessage, unread?: number): IMSession {
      const known = sessions.get(message.sessionId) ?? {
        id: message.sessionId,
        ...parseSessionId(message.sessionId),
        ...(message.scene === 'team' && { teamId: message.to }),
        unread: 0,
        unreadMsgs: [],
        updateTime: 0,
      }
      const isNewest = !known.lastMsg || known.lastMsg.idClient === message.idClient || known.lastMsg.time <= message.time
      const isUnread = Boolean(unread) && message.flow === 'in' && isMention(message)
      const unreadMsgs = isUnread ? [...known.unreadMsgs, message].slice(-keptUnread) : unread === 0 ? [] : known.unreadMsgs
      const updateTime = Math.max(known.updateTime, message.time)
      return put({ ...known, unreadMsgs, updateTime, lastMsg: isNewest ? message : known.lastMsg, unread: unread ?? known.unread })
    },

    /** The last message has a new state, or a notice took its place. */
    changeLast(idClient: string, message: IMMessage) {
      const session = sessions.get(message.sessionId)
      return session?.lastMsg?.idClient === idClient ? put({ ...session, lastMsg: message }) : undefined
    },

    teamChanged(team: TeamRecord) {
      const session = sessions.get(`team-${team.teamId}`)
      if (session && (session.name !== team.name || session.avatar !== team.avatar)) put(session)
    },

    /** The empty id selects none. The count is 0 at once; the server learns of it as soon as it can be reached. */
    async select(id: string) {
      selected.value = id
      readSelected()
    },

    catchUp() {
      if (unsaid.size > 0) void sendReads([...unsaid.keys()])
    },

    clear() {
      stopWatching()
      sessions.clear()
      unsaid.clear()
      ordered.value = []
      selected.value = ''
    },
  }
}

export type Sessions = ReturnType<typeof createSessions>
