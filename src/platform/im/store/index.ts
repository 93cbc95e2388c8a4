/*
 * Combines the message log, people, teams, chat list and sending of one account into a single
 * store, and keeps it current from the client's events. A snapshot fills the parts, pushes then
 * change them one by one, and `onReady` resumes waiting sends and reports what was missed. Most
 * changes are stored first and then emitted through the client, so listeners already find the new
 * state. After a reconnect, loaded chats are fetched again, since the snapshot does not fill gaps
 * in their messages.
 */
import type { ChatClient, Listener } from '../client'
import { isByPlatform, isControl, type IMMessage } from '../messages'
import { plainName } from '../names'
import { asTeamNotice, parseSessionId, type Push, type Snapshot } from '../protocol'
import { readMessage, readSession } from '../reading'
import { asListOf } from '../../records'
import { createChatLog } from './chatLog'
import { createMessages, type SendHook } from './messages'
import { createPeople } from './people'
import { createSessions } from './sessions'
import { createTeams } from './teams'

export interface StoreOptions {
  /** Called before each message is sent. The message it resolves with is sent instead. */
  sendMsgBefore?: SendHook
}

interface AppellationQuery {
  account: string
  teamId?: string
  ignoreAlias?: boolean
  nickFromMsg?: string
}

/** The reactive chats of one account. */
export function createStore(client: ChatClient, { sendMsgBefore }: StoreOptions = {}) {
  const me = client.options.account
  const log = createChatLog()
  const people = createPeople(client)
  const teams = createTeams(client, people)
  // The lookup runs at each call, so the chat list sees the current team and not the one known at
  // creation.
  const sessions = createSessions(client, (teamId) => teams.teams.get(teamId))
  const messages = createMessages(client, log, sessions, sendMsgBefore)
  /** Messages received after a reconnect that were missed while offline, by chat. */
  let offline = new Map<string, IMMessage[]>()

  /** Loaded chats with possible gaps, because the server could not list all missed messages. They are loaded again. */
  const outdated = new Set<string>()
  let hasStarted = false

  function start({
    me: card,
    users,
    sessions: all,
    teams: known,
    members,
    notices: told,
    blacklist,
    friends,
    broadcasts,
    receipts,
    deleted,
  }: Snapshot) {
    // At the first start no loaded chat can have gaps.
    if (hasStarted) for (const sessionId of [...log.sessionIds(), sessions.selected.value]) if (sessionId) outdated.add(sessionId)
    hasStarted = true
    const notices = asListOf(asTeamNotice)(told) ?? []
    // People, teams and chats are filled in this order before any event goes out. Unsent messages
    // come last, because they are compared with the last message of each chat that `fill` has just
    // set.
    people.start({ users: [...users, card], blacklist, friends })
    teams.start({ known, members, notices })
    sessions.fill(all.map((session) => readSession(session, me)))
    messages.addUnsentToChats()

    for (const id of deleted) client.emit('deleteSession', { id })
    client.emit('myTeamMembers', members)
    if (broadcasts.length > 0) client.emit('broadcastMsgs', broadcasts)
    if (receipts.length > 0) client.emit('msgReceipts', receipts)
    // Includes answered notices, which may have been answered on another device.
    for (const notice of notices) client.emit('sysMsg', notice)
  }

  // Replaces a loaded chat with fresh history and reports the messages that were missed. The old
  // list stays visible until all pages are there, and a failure leaves both the list and the
  // `outdated` mark untouched.
  async function reloadChat(sessionId: string) {
    const shown = log.list(sessionId)
    const latest: IMMessage[] = []
    try {
      // Loads pages until they hold more messages than were shown, or the history ends. With 150
      // shown, two full pages give 200 and end the loop; with none shown, one page is enough.
      for (let full = true; full && latest.length <= shown.length;) {
        // Pages run from newest to oldest, so the last message loaded so far marks where the next
        // page continues.
        const page = await client.ask('getHistory', { sessionId, lastMsgId: latest.at(-1)?.idServer, limit: 100 })
        latest.push(...page.map((message) => readMessage(message, me)))
        full = page.length === 100
      }
    } catch {
      return // Retried after the next reconnect.
    }
    outdated.delete(sessionId)
    // Taken from the list as it was before loading. A sent message in this set that the fresh
    // pages lack is dropped below, whereas one that arrived during loading is kept.
    const known = new Set(shown.flatMap(({ idClient, status }) => (status === 'sent' ? [idClient] : [])))
    const until = latest[0]?.time ?? 0
    // Keeps messages that arrived meanwhile, and all unsent ones.
    const newer = log.list(sessionId).filter(({ idClient, status, time }) => status !== 'sent' || (time > until && !known.has(idClient)))
    // `put` only adds or replaces, so without this step messages that are gone from the server
    // would stay in the chat.
    log.forget(sessionId)
    log.put(sessionId, [...latest.reverse(), ...newer])
    // Missed messages that came as pushes are already in `shown` and raise this time, so they are
    // not reported twice. If nothing sent was shown, Infinity makes sure that old history does not
    // count as missed.
    const newest = shown.reduce((time, message) => (message.status === 'sent' ? Math.max(time, message.time) : time), 0) || Infinity
    // With `newest` at 1000 and `until` at 1500, a message at 1200 is reported. One at 1600
    // arrived by push during loading and is announced there.
    const missed = log.list(sessionId).filter((message) => message.time > newest && message.time <= until && isNews(message))
    if (missed.length > 0) client.emit('syncOfflineMsgs', { sessionId, ...parseSessionId(sessionId), msgs: missed })
  }

  /** Loads the members of a chat, whose names its page shows. */
  function loadParticipants(sessionId: string) {
    const { scene, to } = parseSessionId(sessionId)
    // An empty `to`, as when no chat is selected, skips the request for a person.
    const party = scene === 'team' ? teams.teamMemberStore.getTeamMemberActive(to) : to && people.userStore.getUserActive(to)
    // Names are optional here, so a failed request is ignored instead of becoming an unhandled
    // rejection.
    if (party) party.catch(() => undefined)
  }

  /** Cards that the backend posts in the user's name also count as new. */
  const isNews = (message: IMMessage) => message.flow === 'in' || isByPlatform(message)

  // Stores a pushed message, updates its chat and announces it if it is news. `missed` marks
  // messages from the time offline, which are collected until `onReady`.
  function takeMessage({ data: { message: sent, unread } }: Extract<Push, { push: 'message' }>, missed: boolean) {
    const message = readMessage(sent, me)
    // Has to be read before `merge`, which stores the message as sent. A message that was already
    // loaded that way is not announced again.
    const isNew = log.find(message.idClient)?.status !== 'sent'
    messages.merge(message.sessionId, [message])
    // Control messages are passed on at once and never reach the chat list, so they change neither
    // its last message nor its unread count.
    if (isControl(message)) return client.emit('msg', message)
    const session = sessions.addMessage(message, unread)
    if (message.scene === 'p2p') loadParticipants(message.sessionId)
    // Such a notification carries only the changed fields of the team, so they are laid over the
    // known ones. A team that isn't loaded is left out.
    if (message.type === 'notification' && message.attach?.team) {
      const team = teams.teams.get(message.to)
      if (team) teams.saveTeam({ ...team, ...message.attach.team })
    }
    if (isNew && isNews(message)) {
      if (missed) offline.set(message.sessionId, [...(offline.get(message.sessionId) ?? []), message])
      else client.emit('msg', message)
    }
    client.emit('updateSession', session)
  }

  function takeRecall({ data: { message: sent } }: Extract<Push, { push: 'recall' }>) {
    const notice = readMessage(sent, me)
    // The recall was started here, and `reCallMsgActive` puts the notice in place itself.
    if (messages.isRecalling(notice.idClient)) return
    // If the message isn't loaded, nothing is added to the log, but the chat list may still show
    // it as the last message and is updated below.
    messages.merge(notice.sessionId, log.find(notice.idClient) ? [notice] : [])
    const session = sessions.changeLast(notice.idClient, notice)
    if (session) client.emit('updateSession', session)
  }

  function handlePush(push: Push, missed: boolean) {
    switch (push.push) {
      case 'message':
        return takeMessage(push, missed)
      case 'recall':
        return takeRecall(push)
      case 'receipt':
        return client.emit('msgReceipts', [push.data])
      case 'session':
        return client.emit('updateSession', sessions.put(readSession(push.data.session, me)))
      case 'sessionGone':
        // Only failed messages are given up. Those still being sent stay stored.
        messages.forgetFailed(push.data.id)
        sessions.remove(push.data.id)
        return client.emit('deleteSession', push.data)
      case 'historyGone':
        // The chat itself stays in the list. If a message still being sent fails later, `deliver`
        // no longer finds it in the log and deletes its stored copy.
        messages.forgetFailed(push.data.sessionId)
        return log.forget(push.data.sessionId)
      case 'team':
        return sessions.teamChanged(teams.saveTeam(push.data.team))
      case 'teamGone': {
        const { teamId, dismissed } = push.data
        // Removes only the user from the members. The event follows only if the whole team was
        // dismissed.
        teams.changeMembers(teamId, [], [me])
        return dismissed ? client.emit('dismissTeam', { teamId }) : undefined
      }
      case 'members': {
        const { teamId, members, gone, left } = push.data
        teams.changeMembers(teamId, members, gone)
        const mine = members.filter(({ account }) => account === me)
        // The user's own membership is announced separately, and only if it is part of this
        // change.
        if (mine.length > 0) client.emit('myTeamMembers', mine)
        return gone.length > 0 && !left ? client.emit('removeTeamMembers', { team: { teamId }, accounts: gone }) : undefined
      }
      case 'notice': {
        const notice = asTeamNotice(push.data)
        if (!notice) return
        teams.putNotice(notice)
        return client.emit('sysMsg', notice)
      }
      case 'broadcast':
        return client.emit('broadcastMsgs', [push.data])
      case 'black':
        if (push.data.black) people.blacklist.add(push.data.account)
        else people.blacklist.delete(push.data.account)
        return
      case 'user':
        return people.saveProfiles([push.data])
      // Nothing to store here. The service screen listens for these pushes itself while it is
      // open.
      case 'service':
    }
  }

  const listener: Listener = {
    onSnapshot: start,
    onPush: handlePush,
    // Runs once the connection can take requests again. Waiting reads and sends go first, then
    // reloads start without being awaited, so the collected messages below are reported before any
    // reload finishes.
    onReady() {
      sessions.repeatReads()
      messages.resume()
      loadParticipants(sessions.selected.value)
      for (const sessionId of outdated) void reloadChat(sessionId)
      for (const [sessionId, msgs] of offline) {
        // Three missed messages of one chat arrive as one event with three entries. Chats that
        // have left the list meanwhile are skipped, and their collected messages are discarded
        // with the map.
        const session = sessions.sessions.get(sessionId)
        if (session) client.emit('syncOfflineMsgs', { sessionId, scene: session.scene, to: session.to, msgs })
      }
      offline = new Map()
    },
  }
  const stopListening = client.listen(listener)

  return {
    uiStore: {
      /** "p2p-" plus an account, or "team-" plus a team id. Empty when no chat is selected. */
      get selectedSession() {
        // Getters read the current value at each access, which lets Vue track it. A plain property
        // would keep the value from creation.
        return sessions.selected.value
      },
      /** Marks the chat's messages as read from now on, while the app is in the foreground. A page that gets covered has to select "". */
      async selectSession(id: string) {
        await sessions.select(id)
        loadParticipants(id)
      },
      /** Pinned chats first, then the newest. */
      get sessionList() {
        return sessions.ordered.value
      },
      get p2pSessionList() {
        return sessions.p2p.value
      },
      get teamList() {
        return teams.teamList.value
      },
      get applyMsgList() {
        return teams.notices.value
      },
      get friendsWithoutBlacklist() {
        return people.friendsWithoutBlacklist.value
      },
      /** Display name of a person: the user's own alias, the nickname in the team, or the general nickname. */
      getAppellation({ account, teamId, ignoreAlias = false, nickFromMsg }: AppellationQuery): string {
        const alias = ignoreAlias ? undefined : people.friends.get(account)?.alias
        const inTeam = teamId ? teams.members.get(teamId)?.find((member) => member.account === account)?.nickInTeam : undefined
        // Empty names are passed over like missing ones: with an empty alias, no team nickname and
        // the nickname "Ann", the result is "Ann". The account is the last resort, so there is a
        // name even before any profile is loaded.
        return plainName(alias || inTeam || people.users.get(account)?.nick || nickFromMsg || account)
      },
    },
    connectStore: {
      get connectState() {
        return client.connectState.value
      },
    },
    userStore: people.userStore,
    relationStore: people.relationStore,
    friendStore: people.friendStore,
    msgStore: messages.msgStore,
    sessionStore: {
      sessions: sessions.sessions,
      async deleteSessionActive(id: string) {
        // The server goes first. If it refuses, the error reaches the caller and the chat stays in
        // the list.
        await client.session.deleteSession({ id })
        sessions.remove(id)
      },
      addStickTopSessionActive: async (id: string) => sessions.put(await client.session.addStickTopSession({ id })),
      deleteStickTopSessionActive: async (id: string) => sessions.put(await client.session.deleteStickTopSession({ id })),
    },
    teamStore: teams.teamStore,
    teamMemberStore: teams.teamMemberStore,
    sysMsgStore: teams.sysMsgStore,

    /** Stops all timers and clears all data. */
    destroy() {
      // Stops first, so that no push refills the parts being cleared.
      stopListening()
      // Also marks sending as closed and wakes waiting attempts, which then end with their error.
      // Without that mark, a failed send would take the emptied log for a cleared chat and delete
      // the stored message, which is meant to be sent after the next start.
      messages.clear()
      log.clear()
      sessions.clear()
      teams.clear()
      people.clear()
    },
  }
}

export type ChatStore = ReturnType<typeof createStore>
