import { settings } from '@/settings'
import { tellAll } from '../listeners'
import { asListOf } from '../records'
import { createConnection } from './connection'
import type { IMMessage, IMSession } from './messages'
import type { BroadcastMessage, PushPosition, Push, ReadReceipt, Scene, Snapshot, TeamMember, TeamNotice, UserCard } from './protocol'
import { asUserCard, readMessage, readSession } from './reading'

export interface ChatEvents {
  /** Every new message. */
  msg: IMMessage
  /** Messages that arrived in a chat while offline. */
  syncOfflineMsgs: { sessionId: string; scene: Scene; to: string; msgs: IMMessage[] }
  sysMsg: TeamNotice
  updateSession: IMSession
  /** The chat was deleted, here or on another device of the account. */
  deleteSession: { id: string }
  myTeamMembers: TeamMember[]
  broadcastMsgs: BroadcastMessage[]
  msgReceipts: ReadReceipt[]
  dismissTeam: { teamId: string }
  removeTeamMembers: { team: { teamId: string }; accounts: string[] }
}

export interface ClientOptions {
  account: string
  token: string
  appkey?: string
  onWrongToken?(): void
}

/** Used by the store, which handles incoming data before any event is sent. */
export interface Listener {
  onSnapshot(snapshot: Snapshot): void
  onPush(push: Push, missed: boolean): void
  /** Called after each sign-in, when all missed data has been handled. */
  onReady(): void
}

type Handler<Name extends keyof ChatEvents> = (data: ChatEvents[Name]) => void
type Handlers = { [Name in keyof ChatEvents]?: Set<Handler<Name>> }

export function createClient(options: ClientOptions) {
  const { account } = options
  let { token, onWrongToken } = options
  const handlers: Handlers = {}
  const listeners = new Set<Listener>()
  let heard: PushPosition | undefined
  let clockOffset = 0

  const connection = createConnection({
    url: settings.chatSocket,
    onWrongToken: () => onWrongToken?.(),
    async handshake(ask) {
      const { era, n, now, snapshot, missed = [] } = await ask('signIn', { account, token, heard })
      clockOffset = now - Date.now()
      heard = { era, n }
      if (snapshot) for (const listener of listeners) listener.onSnapshot(snapshot)
      for (const push of missed) for (const listener of listeners) listener.onPush(push, true)
      for (const listener of listeners) listener.onReady()
    },
    onPush(push) {
      if (heard && push.n <= heard.n) return
      if (heard) heard.n = push.n
      for (const listener of listeners) listener.onPush(push, false)
    },
  })
  const { ask } = connection

  return {
    options: { appkey: '', ...options },
    version: '1.0.0',
    connectState: connection.state,
    ask,
    listen(listener: Listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    emit<Name extends keyof ChatEvents>(name: Name, data: ChatEvents[Name]) {
      const called: Set<Handler<Name>> | undefined = handlers[name]
      tellAll(called ?? [], data)
    },
    /** Sets a new token for the next sign-in. */
    updateToken(next: Pick<ClientOptions, 'token' | 'onWrongToken'>) {
      ;({ token, onWrongToken } = next)
    },
    /** Current time of the server, in ms. */
    now: () => Date.now() + clockOffset,

    connect: connection.connect,
    disconnect: connection.disconnect,

    /** Returns a function that removes the handler. */
    on<Name extends keyof ChatEvents>(name: Name, handler: Handler<Name>): () => void {
      const known: Set<Handler<Name>> = (handlers[name] as Set<Handler<Name>> | undefined) ?? new Set()
      Object.assign(handlers, { [name]: known.add(handler) })
      return () => void known.delete(handler)
    },
    /** Without `handler`, removes all handlers of the event. */
    off<Name extends keyof ChatEvents>(name: Name, handler?: Handler<Name>) {
      const known: Set<Handler<Name>> | undefined = handlers[name]
      if (handler) known?.delete(handler)
      else known?.clear()
    },

    /** Does nothing: browsers don't support the push services of phone makers. */
    getNIM: () => ({ offlinePush }),

    session: {
      resetMultiSessionUnreadCount: ({ ids }: { ids: string[] }) => ask('readSessions', { ids }),
      addStickTopSession: async ({ id }: { id: string }) => readSession(await ask('stickSession', { id, stick: true }), account),
      deleteStickTopSession: async ({ id }: { id: string }) => readSession(await ask('stickSession', { id, stick: false }), account),
      deleteSession: ({ id }: { id: string; isSyncToServer?: boolean }) => ask('deleteSession', { id }),
    },
    msgLog: {
      clearHistoryMsgsFromServer: ({ scene, to }: { scene: Scene; to: string; isSyncSelf?: boolean }) =>
        ask('clearHistory', { sessionId: `${scene}-${to}` }),
      /** Searches the given chats. Newest first. */
      async ftsCloudMsgLogs({ p2pSessionList = [], teamSessionList = [], ...query }: SearchIn) {
        const sessionIds = [...p2pSessionList.map((to) => `p2p-${to}`), ...teamSessionList.map((to) => `team-${to}`)]
        return (await ask('search', { ...query, sessionIds })).map((message) => readMessage(message, account))
      },
      /**
       * Searches all chats. Newest first. For the next page, callers pass the time of the last match plus 1, so 1 ms
       * is subtracted to exclude that match.
       */
      async ftsCloudMsgLogsAggWithSession({ sessionLimit, toTime, keyword }: { sessionLimit: number; toTime: number; keyword: string }) {
        const found = await ask('search', { keyword, limit: sessionLimit, toTime: toTime && toTime - 1 })
        return found.map((message) => readMessage(message, account))
      },
    },
    user: {
      getUsersNameCardFromServer: async ({ accounts }: { accounts: string[] }): Promise<UserCard[]> =>
        asListOf(asUserCard)(await ask('getUsers', { accounts: accounts.map(String) })) ?? [],
    },
    team: {
      /** Members among the given accounts. */
      getTeamMembers: ({ teamId, accounts }: { teamId: string; accounts: string[] }) =>
        ask('getMembers', { teamId: String(teamId), accounts }),
      addTeamManagers: ({ teamId, accounts }: { teamId: string; accounts: string[] }) =>
        ask('setManagers', { teamId, accounts, manager: true }),
      removeTeamManagers: ({ teamId, accounts }: { teamId: string; accounts: string[] }) =>
        ask('setManagers', { teamId, accounts, manager: false }),
      muteTeamMember: ({ teamId, account: muted, mute }: { teamId: string; account: string; mute: boolean }) =>
        ask('muteMember', { teamId, account: muted, mute }),
    },
  }
}

interface SearchIn {
  keyword: string
  limit: number
  toTime: number
  p2pSessionList?: string[]
  teamSessionList?: string[]
}

const offlinePush = {
  setOfflinePushConfig(_config: { plugin?: unknown; authConfig: object }) {},
  updateAppBackground(_state: { isBackground: boolean }) {},
}

export type ChatClient = ReturnType<typeof createClient>
