/*
 * Serves the chat protocol on one connection. A text frame is parsed, checked for a stored reply,
 * executed with the rights of the connection's account, and answered with a frame of the same id
 * that holds either data or an error. A client first has to sign in or register as a visitor,
 * which binds the connection to an account; other calls except the ping are refused before that.
 * The bound account lives in the connection, while push logs and replies are kept per account and
 * so survive a reconnect.
 */
import {
  ChatError,
  codes,
  type CallFrame,
  type CallName,
  type Calls,
  type ReplyFrame,
  type SignedIn,
  type Snapshot,
} from '@/platform/im/protocol'
import { userOfToken } from '../accounts'
import { now, getOrCreate } from '../answer'
import { prepareUpload } from './files'
import { clearHistory, getHistory, getMessages, readSessions, recall, search, send, sendReceipt } from './messages'
import { askService, getServiceHistory, readService } from './service'
import { cardOf, chat, describeSession, openSession, peers, sessionsOf, sendPush, type Peer } from './state'
import * as teams from './teams'

function describeAll(account: string): Snapshot {
  const ids = [...sessionsOf(account).keys()]
  const ownTeams = [...chat.teams.values()].filter(({ members }) => members.has(account))
  // Adds groups that the user no longer belongs to but still has a chat with, so that such a chat
  // can show its group. Ids of other chats find no group and drop out.
  const chatTeams = ids.map((id) => chat.teams.get(id.replace('team-', ''))).filter((team) => team !== undefined)
  const partners = ids.filter((id) => id.startsWith('p2p-')).map((id) => id.slice('p2p-'.length))
  return {
    me: cardOf(account) ?? { account, nick: account, avatar: '' },
    users: partners.map(cardOf).filter((card) => card !== undefined),
    sessions: ids.map((id) => describeSession(account, id)),
    deleted: [...(chat.deleted.get(account) ?? [])],
    teams: [...new Set([...ownTeams, ...chatTeams])].map(({ record }) => record),
    members: ownTeams.map(({ members }) => members.get(account)).filter((member) => member !== undefined),
    notices: chat.notices.get(account) ?? [],
    blacklist: [...(chat.blacklists.get(account) ?? [])],
    friends: chat.friends.get(account) ?? [],
    broadcasts: chat.broadcasts,
    receipts: [...(chat.receipts.get(account)?.values() ?? [])],
    serviceUnread: chat.service.get(account)?.unread ?? 0,
  }
}

/** Returns the pushes that the client has missed, or the complete state if the log no longer contains them all. */
function describeSignIn(account: string, heard: Calls['signIn'][0]['heard']): SignedIn {
  // Creating the log also makes the account known to `broadcast` and `announcePerson`, which go
  // through the keys of `pushLogs`.
  const { n, pushes } = getOrCreate(chat.pushLogs, account, () => ({ n: 0, pushes: [] }))
  const position = { era: chat.era, n, now: now() }
  // Resuming needs the same era and no gap between `heard.n` and the oldest logged push. If the
  // log holds pushes 5 to 9, a client that heard 4 gets all five, while one that heard 3 gets a
  // snapshot. With an empty log only `heard.n` equal to `n` can resume.
  const canResume = heard?.era === chat.era && heard.n <= n && heard.n >= (pushes[0]?.n ?? n + 1) - 1
  return canResume ? { ...position, missed: pushes.filter((push) => push.n > heard.n) } : { ...position, snapshot: describeAll(account) }
}

/**
 * One object per connection, passed to every handler. Its account changes with sign-in and
 * closing, so handlers should read it at the time of the call.
 */
interface Caller {
  /** Empty before the sign-in. */
  account: string
  origin: string
}

/**
 * Ties each call name to its data and result. A name added to the protocol fails type checking
 * until it has an entry in `handlers` or is listed in `OpenCall`.
 */
type Handlers = { [Name in CallName]: (caller: Caller, data: Calls[Name][0]) => Calls[Name][1] }
/** Calls that need no account. `execute` handles them itself. */
type OpenCall = 'signIn' | 'visit' | 'ping'

/** The only other calls that visitors without an account may make. */
const serviceCalls = new Set<CallName>(['askService', 'getServiceHistory', 'readService'])

/**
 * The acting account comes from the connection, not from the data of the call.
 */
const handlers: Omit<Handlers, OpenCall> = {
  sendMessage: ({ account }, draft) => send(account, draft),
  recallMessage: ({ account }, { idServer }) => recall(account, idServer),
  sendReceipt: ({ account }, data) => sendReceipt(account, data),
  getHistory: ({ account }, query) => getHistory(account, query),
  getMessages: ({ account }, { idServers }) => getMessages(account, idServers),
  clearHistory: ({ account }, { sessionId }) => clearHistory(account, sessionId),
  search: ({ account }, query) => search(account, query),
  readSessions: ({ account }, data) => readSessions(account, data),
  stickSession({ account }, { id, stick }) {
    openSession(account, id).stickTop = { id, isStickOnTop: stick, updateTime: now() }
    const session = describeSession(account, id)
    sendPush(account, 'session', { session })
    return session
  },
  deleteSession({ account }, { id }) {
    sessionsOf(account).delete(id)
    // Remembers the id because the snapshot lists deleted chats separately. The messages
    // themselves stay stored.
    getOrCreate(chat.deleted, account, () => new Set()).add(id)
    sendPush(account, 'sessionGone', { id })
  },
  // Unknown accounts are left out, so the result can be shorter than the request and positions
  // don't have to match.
  getUsers: (_caller, { accounts }) => accounts.map(cardOf).filter((card) => card !== undefined),
  getTeam: (_caller, { teamId }) => teams.getTeam(teamId),
  updateTeam: ({ account }, data) => teams.updateTeam(account, data),
  applyTeam: ({ account }, { teamId }) => teams.applyTeam(account, teamId),
  leaveTeam: ({ account }, { teamId }) => teams.leaveTeam(account, teamId),
  dismissTeam: ({ account }, { teamId }) => teams.dismissTeam(account, teamId),
  answerNotice: ({ account }, data) => teams.answerNotice(account, data),
  getMembers: (_caller, { teamId, accounts }) => teams.getMembers(teamId, accounts),
  addMembers: ({ account }, data) => teams.addMembers(account, data),
  removeMembers: ({ account }, data) => teams.removeMembers(account, data),
  setManagers: ({ account }, data) => teams.setManagers(account, data),
  muteMember: ({ account }, data) => teams.muteMember(account, data),
  updateMyMember: ({ account }, data) => teams.updateMyMember(account, data),
  prepareUpload: ({ origin }, data) => prepareUpload(origin, data),
  askService: ({ account }, data) => askService(account, data),
  getServiceHistory: ({ account }) => getServiceHistory(account),
  readService: ({ account }) => readService(account),
}

const maxStoredReplies = 100

const hasHandler = (name: CallName): name is keyof typeof handlers => Object.hasOwn(handlers, name)

/** Handles the connection of one client. Call `receive` with every message, and `close` at the end. */
export function handleConnection(peer: Peer, origin: string) {
  const caller: Caller = { account: '', origin }

  function close() {
    peers.get(caller.account)?.delete(peer)
    caller.account = ''
  }

  function register(account: string) {
    // Leaves the previous account first, so that a connection which signs in again is listed under
    // one account only.
    close()
    caller.account = account
    getOrCreate(peers, account, () => new Set()).add(peer)
  }

  function execute({ call, data }: CallFrame): unknown {
    if (call === 'ping') return undefined
    if (call === 'signIn') {
      const { account, token, heard } = data as Calls['signIn'][0]
      // An empty account is refused before the comparison, since `Number('')` is 0. A visitor's
      // account becomes NaN, which equals nothing, so no sign-in can take a name with the visitor
      // prefix.
      if (!account || userOfToken(token) !== Number(account)) throw new ChatError(codes.wrongToken, '登录已失效')
      register(account)
      return describeSignIn(account, heard)
    }
    if (call === 'visit') {
      const visitor = `visitor ${(data as Calls['visit'][0]).visitor}`
      register(visitor)
      getOrCreate(chat.pushLogs, visitor, () => ({ n: 0, pushes: [] }))
      return undefined
    }
    // Visitors are recognised by the prefix that `visit` puts before their id, including the
    // space. They pass for the service calls only; users with an account pass for all.
    const isAllowed = caller.account && (serviceCalls.has(call) || !caller.account.startsWith('visitor '))
    if (!isAllowed || !hasHandler(call)) throw new ChatError(codes.noRight, '没有权限')
    // The cast is needed because TypeScript can't relate the handler chosen by `call` to the type
    // of `data`. Nothing checks the data at this point.
    return (handlers[call] as (caller: Caller, data: unknown) => unknown)(caller, data)
  }

  function answer(frame: CallFrame): ReplyFrame {
    try {
      return { id: frame.id, data: execute(frame) }
    } catch (error) {
      // A `ChatError` is an expected refusal and goes to the client with its code. Other errors
      // are logged here and reach the client as a general 500.
      if (!(error instanceof ChatError)) console.error(error)
      return {
        id: frame.id,
        error: error instanceof ChatError ? { code: error.code, message: error.message } : { code: 500, message: '服务异常' },
      }
    }
  }

  /** Returns the stored response for a repeated call. Clients repeat calls whose response was lost. */
  function answerOnce(frame: CallFrame): ReplyFrame {
    // Sign-in, visit and ping run anew each time, as a stored sign-in would return an outdated
    // state.
    if (!caller.account || !hasHandler(frame.call)) return answer(frame)
    const replies = getOrCreate(chat.replies, caller.account, () => new Map<string, ReplyFrame>())
    // Errors are stored like results, so a repeated call fails the same way. Ids must be unique
    // per account, even across connections: a new call with a stored id would get the old reply
    // and not run.
    const reply = getOrCreate(replies, frame.id, () => answer(frame))
    // A Map keeps insertion order, so the first key is the oldest reply. Storing the 101st reply
    // removes the first.
    const [oldest] = replies.keys()
    if (replies.size > maxStoredReplies && oldest) replies.delete(oldest)
    return reply
  }

  return {
    close,
    receive(text: string) {
      let frame: CallFrame
      try {
        frame = JSON.parse(text) as CallFrame
      } catch {
        // Without a parsed frame there is no id to answer to.
        return
      }
      peer.send(JSON.stringify(answerOnce(frame)))
    },
  }
}
