import { computed, shallowReactive, shallowRef } from 'vue'
import { isAppInFront, onAppShow } from '../../system'
import type { ChatClient } from '../client'
import { compareSessions, isMention, timeOfSession, type IMMessage, type IMSession } from '../messages'
import { parseSessionId, type TeamRecord } from '../protocol'
import { insertionIndex } from './order'

const maxUnreadMentions = 100

export function createSessions(client: ChatClient, findTeam: (teamId: string) => TeamRecord | undefined) {
  const sessions = shallowReactive(new Map<string, IMSession>())
  const ordered = shallowRef<readonly IMSession[]>([])
  const selected = shallowRef('')
  /**
   * Reads that the server hasn't confirmed yet, by chat. Messages up to `until` are read; `idClient` is the message
   * for the read receipt.
   */
  const unconfirmedReads = new Map<string, { until: number; idClient?: string }>()

  const named = (session: IMSession): IMSession => {
    const team = session.scene === 'team' ? findTeam(session.to) : undefined
    return team ? { ...session, name: team.name, avatar: team.avatar } : session
  }

  /** Marks new messages of the selected chat as read, but only while the app is in the foreground. */
  function markReadIfSelected(session: IMSession): IMSession {
    if (session.unread === 0 || session.id !== selected.value || !isAppInFront()) return session
    reportRead(session)
    return { ...session, unread: 0, unreadMsgs: [] }
  }

  function reportRead(session: IMSession) {
    const { lastMsg } = session
    const isTheirs = session.scene === 'p2p' && lastMsg?.flow === 'in'
    unconfirmedReads.set(session.id, { until: timeOfSession(session), idClient: isTheirs ? lastMsg.idClient : undefined })
    void sendReads([session.id])
  }

  async function sendReads(ids: string[]) {
    const reads = ids.map((id) => [id, unconfirmedReads.get(id)] as const)
    const until = Object.fromEntries(reads.map(([id, read]) => [id, read?.until ?? 0]))
    const receipts = reads.flatMap(([, read]) => (read?.idClient ? [client.ask('sendReceipt', { idClient: read.idClient })] : []))
    try {
      await Promise.all([client.ask('readSessions', { ids, until }), ...receipts])
      for (const [id, read] of reads) if (unconfirmedReads.get(id) === read) unconfirmedReads.delete(id)
    } catch {
      // Repeated after the next sign-in.
    }
  }

  function remove(id: string) {
    if (sessions.delete(id)) ordered.value = ordered.value.filter((session) => session.id !== id)
  }

  function put(given: IMSession): IMSession {
    const session = named(markReadIfSelected(given))
    const list = sessions.has(session.id) ? ordered.value.filter(({ id }) => id !== session.id) : [...ordered.value]
    list.splice(insertionIndex(list, session, compareSessions), 0, session)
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
      for (const session of all) sessions.set(session.id, named(markReadIfSelected(session)))
      ordered.value = [...sessions.values()].sort(compareSessions)
    },

    /** Updates a chat after a new message. `unread` is the server's unread count; omitted for the user's own messages. */
    addMessage(message: IMMessage, unread?: number): IMSession {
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
      const unreadMsgs = isUnread ? [...known.unreadMsgs, message].slice(-maxUnreadMentions) : unread === 0 ? [] : known.unreadMsgs
      const updateTime = Math.max(known.updateTime, message.time)
      return put({ ...known, unreadMsgs, updateTime, lastMsg: isNewest ? message : known.lastMsg, unread: unread ?? known.unread })
    },

    /** Updates the chat's last message after a change of its state, or replaces it by a notice. */
    changeLast(idClient: string, message: IMMessage) {
      const session = sessions.get(message.sessionId)
      return session?.lastMsg?.idClient === idClient ? put({ ...session, lastMsg: message }) : undefined
    },

    teamChanged(team: TeamRecord) {
      const session = sessions.get(`team-${team.teamId}`)
      if (session && (session.name !== team.name || session.avatar !== team.avatar)) put(session)
    },

    /** Selects a chat; an empty id selects none. The unread count becomes 0 at once, and the server is told when connected. */
    async select(id: string) {
      selected.value = id
      readSelected()
    },

    repeatReads() {
      if (unconfirmedReads.size > 0) void sendReads([...unconfirmedReads.keys()])
    },

    clear() {
      stopWatching()
      sessions.clear()
      unconfirmedReads.clear()
      ordered.value = []
      selected.value = ''
    },
  }
}

export type Sessions = ReturnType<typeof createSessions>
