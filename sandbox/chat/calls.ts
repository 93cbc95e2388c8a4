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
  const mine = [...chat.teams.values()].filter(({ members }) => members.has(account))
  const known = ids.map((id) => chat.teams.get(id.replace('team-', ''))).filter((team) => team !== undefined)
  const others = ids.filter((id) => id.startsWith('p2p-')).map((id) => id.slice('p2p-'.length))
  return {
    me: cardOf(account) ?? { account, nick: account, avatar: '' },
    users: others.map(cardOf).filter((card) => card !== undefined),
    sessions: ids.map((id) => describeSession(account, id)),
    deleted: [...(chat.deleted.get(account) ?? [])],
    teams: [...new Set([...mine, ...known])].map(({ record }) => record),
    members: mine.map(({ members }) => members.get(account)).filter((member) => member !== undefined),
    notices: chat.notices.get(account) ?? [],
    blacklist: [...(chat.blacklists.get(account) ?? [])],
    friends: chat.friends.get(account) ?? [],
    broadcasts: chat.broadcasts,
    receipts: [...(chat.receipts.get(account)?.values() ?? [])],
    serviceUnread: chat.service.get(account)?.unread ?? 0,
  }
}

function welcome(account: string, heard: Calls['signIn'][0]['heard']): SignedIn {
  const { n, pushes } = getOrCreate(chat.pushLogs, account, () => ({ n: 0, pushes: [] }))
  const state = { era: chat.era, n, now: now() }
  const knows = heard?.era === chat.era && heard.n <= n && heard.n >= (pushes[0]?.n ?? n + 1) - 1
  return knows ? { ...state, missed: pushes.filter((push) => push.n > heard.n) } : { ...state, snapshot: describeAll(account) }
}

interface Line {
  account: string
  origin: string
}

type Answers = { [Name in CallName]: (line: Line, data: Calls[Name][0]) => Calls[Name][1] }
type Open = 'signIn' | 'visit' | 'ping'

const serviceCalls = new Set<CallName>(['askService', 'getServiceHistory', 'readService'])

const answers: Omit<Answers, Open> = {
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
    getOrCreate(chat.deleted, account, () => new Set()).add(id)
    sendPush(account, 'sessionGone', { id })
  },
  getUsers: (_line, { accounts }) => accounts.map(cardOf).filter((card) => card !== undefined),
  getTeam: (_line, { teamId }) => teams.getTeam(teamId),
  updateTeam: ({ account }, data) => teams.updateTeam(account, data),
  applyTeam: ({ account }, { teamId }) => teams.applyTeam(account, teamId),
  leaveTeam: ({ account }, { teamId }) => teams.leaveTeam(account, teamId),
  dismissTeam: ({ account }, { teamId }) => teams.dismissTeam(account, teamId),
  answerNotice: ({ account }, data) => teams.answerNotice(account, data),
  getMembers: (_line, { teamId, accounts }) => teams.getMembers(teamId, accounts),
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

const isAnswered = (name: CallName): name is keyof typeof answers => Object.hasOwn(answers, name)

/** Handles the connection of one client. Call `receive` with every message, and `close` at the end. */
export function openLine(peer: Peer, origin: string) {
  const line: Line = { account: '', origin }

  function close() {
    peers.get(line.account)?.delete(peer)
    line.account = ''
  }

  function listen(account: string) {
    close()
    line.account = account
    getOrCreate(peers, account, () => new Set()).add(peer)
  }

  function work({ call, data }: CallFrame): unknown {
    if (call === 'ping') return undefined
    if (call === 'signIn') {
      const { account, token, heard } = data as Calls['signIn'][0]
      if (!account || userOfToken(token) !== Number(account)) throw new ChatError(codes.wrongToken, '登录已失效')
      listen(account)
      return welcome(account, heard)
    }
    if (call === 'visit') {
      const visitor = `visitor ${(data as Calls['visit'][0]).visitor}`
      listen(visitor)
      getOrCreate(chat.pushLogs, visitor, () => ({ n: 0, pushes: [] }))
      return undefined
    }
    const mayAsk = line.account && (serviceCalls.has(call) || !line.account.startsWith('visitor '))
    if (!mayAsk || !isAnswered(call)) throw new ChatError(codes.noRight, '没有权限')
    return (answers[call] as (line: Line, data: unknown) => unknown)(line, data)
  }

  function answer(frame: CallFrame): ReplyFrame {
    try {
      return { id: frame.id, data: work(frame) }
    } catch (error) {
      if (!(error instanceof ChatError)) console.error(error)
      return {
        id: frame.id,
        error: error instanceof ChatError ? { code: error.code, message: error.message } : { code: 500, message: '服务异常' },
      }
    }
  }

  /** Returns the stored response for a repeated call. Clients repeat calls whose response was lost. */
  function answerOnce(frame: CallFrame): ReplyFrame {
    if (!line.account || !isAnswered(frame.call)) return answer(frame)
    const replies = getOrCreate(chat.replies, line.account, () => new Map<string, ReplyFrame>())
    const reply = getOrCreate(replies, frame.id, () => answer(frame))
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
        return
      }
      peer.send(JSON.stringify(answerOnce(frame)))
    },
  }
}
