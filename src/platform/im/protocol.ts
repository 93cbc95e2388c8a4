// What the chat service and its clients say to each other, as JSON over one socket. The sandbox's server speaks it too.

import { asFlag, asUnknown, asListOf, asNumber, asOneOf, asRecord, asText, or, type Read, type Reader } from '../records'

export const asScene = asOneOf('p2p', 'team')
export type Scene = Read<typeof asScene>

const asVerifyMode = asOneOf('needVerify', 'noVerify')
type VerifyMode = Read<typeof asVerifyMode>
const asRightMode = asOneOf('manager', 'all')
type RightMode = Read<typeof asRightMode>

/** What members write of their team. */
export const asTeamChange = asRecord({
  name: asText,
  avatar: asText,
  intro: asText,
  announcement: asText,
  joinMode: asVerifyMode,
  beInviteMode: asVerifyMode,
  inviteMode: asRightMode,
  updateTeamMode: asRightMode,
  updateExtMode: asRightMode,
  mute: asFlag,
  /** JSON text. */
  ext: asText,
  /** Only in notifications, where it stands for `mute`. */
  muteType: asOneOf('none', 'normal'),
})
export type TeamChange = Read<typeof asTeamChange>

/** Which fields are there depends on the message's type. */
const asAttach = asRecord({
  /** Custom messages of the backend: the code, and the record that belongs to it. */
  msgType: asNumber,
  data: asUnknown,
  /** Event of a team notification, kind of a notice that exists only on the device, or kind of a call. */
  type: asText,
  /** Pictures, videos, files. */
  url: asText,
  name: asText,
  size: asNumber,
  ext: asText,
  w: asNumber,
  h: asNumber,
  /** Length of a video or a voice message, in ms. */
  dur: asNumber,
  title: asText,
  lat: asNumber,
  lng: asNumber,
  /** Outcome of a call. */
  status: asNumber,
  /** Team notifications: what changed, and for whom. */
  team: asTeamChange,
  users: asListOf(asRecord({ account: or(asText, ''), nick: or(asText, '') })),
  accounts: asListOf(asText),
  account: asText,
  mute: asFlag,
})

/** Only on the device: no other client fills these in. */
interface OwnAttach {
  /** Of what is not sent yet. */
  previewImg?: string
  /** Sent from here less than two minutes ago. */
  canRecall?: boolean
  /** The text of a message that was taken back, and whether it may still be edited. */
  oldBody?: string
  canEdit?: boolean
}

export type MessageAttach = Read<typeof asAttach> & OwnAttach

export interface PushInfo {
  needPush?: boolean
  needPushBadge?: boolean
  needPushNick?: boolean
  pushPayload?: string
  pushContent?: string
  needForcePush?: boolean
  forcePushIDsList?: string
  forcePushContent?: string
}

/** The rest is for phones that push. */
const asPushInfo: Reader<PushInfo> = asRecord({ pushContent: asText })

export const messageFields = {
  idClient: or(asText, ''),
  idServer: or(asText, ''),
  scene: or(asScene, 'p2p'),
  from: or(asText, ''),
  fromNick: or(asText, ''),
  /** "Server" for what the backend posts. */
  fromClientType: or(asText, ''),
  /** The other side's account, or the team id. */
  to: or(asText, ''),
  /** In ms; no two messages of the service share one. */
  time: or(asNumber, 0),
  type: or(asOneOf('text', 'image', 'video', 'audio', 'file', 'geo', 'tip', 'custom', 'notification', 'g2', 'robot', 'unknown'), 'unknown'),
  body: or(asText, ''),
  attach: asAttach as Reader<MessageAttach>,
  /** JSON text: mentions, and the message that this one answers. */
  ext: asText,
  pushInfo: asPushInfo,
  /** Taken back by its sender; what it said is gone. */
  recalled: asFlag,
}

/** A message as it travels: the same for everybody who gets it. */
export const asSentMessage = asRecord(messageFields)
export type SentMessage = Read<typeof asSentMessage>
export type MessageType = SentMessage['type']

/** As the service hands it on: other people's clients have filled it in, and `readMessage` reads it. */
export type Unread<Message> = { readonly [Name in keyof Message]?: unknown }

export type Draft = Pick<SentMessage, 'idClient' | 'scene' | 'to' | 'type' | 'body' | 'attach' | 'ext' | 'pushInfo'>

export interface StickTop {
  id: string
  isStickOnTop: boolean
  updateTime: number
}

export interface SentSession {
  /** "p2p-" and the other side's account, or "team-" and the team id. */
  id: string
  unread: number
  /** Only those that mention somebody. */
  unreadMsgs: Unread<SentMessage>[]
  lastMsg?: Unread<SentMessage>
  updateTime: number
  stickTopInfo?: StickTop
  isMute?: boolean
}

export interface UserCard {
  account: string
  nick: string
  avatar: string
  /** JSON text with the person's badges. */
  ext?: string
}

export interface TeamRecord {
  teamId: string
  name: string
  avatar: string
  intro: string
  announcement: string
  owner: string
  memberNum: number
  /** How many members it takes. */
  level: number
  joinMode: VerifyMode
  beInviteMode: VerifyMode
  inviteMode: RightMode
  updateTeamMode: RightMode
  updateExtMode: RightMode
  mute: boolean
  muteType?: 'none' | 'normal'
  /** JSON text, written by members. */
  ext?: string
  /** JSON text, written by the backend only. */
  serverExt?: string
  createTime: number
  updateTime: number
}

export interface TeamMember {
  account: string
  teamId: string
  type: 'owner' | 'manager' | 'normal'
  joinTime: number
  mute: boolean
  nickInTeam: string
  /** 0, or above when its messages don't disturb. */
  bitConfigMask: number
}

/** An application to join a team, an invitation to one, or the answer to either. */
export const asTeamNotice = asRecord(
  {
    type: asOneOf('applyTeam', 'teamInvite', 'rejectTeamApply', 'rejectTeamInvite'),
    state: asOneOf('none', 'pass', 'decline', 'deleted'),
    from: asText,
    /** The team id. */
    to: asText,
    time: or(asNumber, 0),
    idServer: or(asText, ''),
    attach: or(
      asRecord({
        toTeam: asRecord({ teamId: asText, name: asText, avatar: asText }),
        fromUser: asRecord({ account: asText, nick: asText, avatar: asText }),
      }),
      {},
    ),
  },
  'type',
  'state',
  'from',
  'to',
)
export type TeamNotice = Read<typeof asTeamNotice>

/** The other side has read everything up to `msgReceiptTime`. */
export interface ReadReceipt {
  sessionId: string
  idClient: string
  msgReceiptTime: number
}

export interface BroadcastMessage {
  id: string
  time: number
  /** JSON text. */
  body: string
}

export interface Friend {
  account: string
  alias?: string
}

export interface ServiceProduct {
  title?: string
  picture?: string
  desc?: string
  note?: string
  show?: number
  cardType?: number
  goodsId?: string | number
  orderId?: string | number
  url?: string
}

export interface ServiceMessage {
  id: string
  time: number
  byVisitor: boolean
  text?: string
  product?: ServiceProduct
}

/** Everything an account starts with. */
export interface Snapshot {
  me: UserCard
  users: UserCard[]
  sessions: SentSession[]
  /** Ids of those that the account has deleted, and nobody has written to since. */
  deleted: string[]
  /** Its own, and those it was taken out of whose chats are still there. */
  teams: TeamRecord[]
  /** The account's own records in its teams. */
  members: TeamMember[]
  notices: Unread<TeamNotice>[]
  blacklist: string[]
  friends: Friend[]
  broadcasts: BroadcastMessage[]
  receipts: ReadReceipt[]
  serviceUnread: number
}

/** What the server tells by itself. */
export interface Pushes {
  /** With the session's unread count after it. */
  message: { message: Unread<SentMessage>; unread: number }
  /** `time`: when it was taken back. */
  recall: { message: Unread<SentMessage>; time: number }
  receipt: ReadReceipt
  session: { session: SentSession }
  sessionGone: { id: string }
  /** The account's own copy of a chat is gone. */
  historyGone: { sessionId: string }
  team: { team: TeamRecord }
  teamGone: { teamId: string; dismissed: boolean }
  /** `left`: who is gone left by themselves. */
  members: { teamId: string; members: TeamMember[]; gone: string[]; left?: boolean }
  notice: Unread<TeamNotice>
  broadcast: BroadcastMessage
  black: { account: string; black: boolean }
  user: UserCard
  service: { message?: ServiceMessage; unread: number }
}

/** Numbered for each account, so that a returning client gets what it missed, each once. */
export type Push = { [Name in keyof Pushes]: { n: number; push: Name; data: Pushes[Name] } }[keyof Pushes]

/** How far a client has heard the server. `era` changes when the server starts over. */
export interface Heard {
  era: string
  n: number
}

export interface SignedIn extends Heard {
  /** The server's clock. */
  now: number
  /** Either all, or what came after `heard`. */
  snapshot?: Snapshot
  missed?: Push[]
}

export interface HistoryQuery {
  sessionId: string
  /** Only older ones; 0 or nothing is now. */
  endTime?: number
  /** Server id of the oldest message at hand. */
  lastMsgId?: string
  limit?: number
}

export interface SearchQuery {
  keyword: string
  limit: number
  /** Only older ones; 0 is now. */
  toTime: number
  /** Within these chats; nothing searches all of them. */
  sessionIds?: string[]
}

interface InTeam {
  teamId: string
}

/** What clients ask: sent and result. */
export interface Calls {
  signIn: [{ account: string; token: string; heard?: Heard }, SignedIn]
  /** Customer service is there for people without an account too. */
  visit: [{ visitor: string }, void]
  ping: [void, void]
  sendMessage: [Draft, Unread<SentMessage>]
  recallMessage: [{ idServer: string }, { time: number }]
  /** Everything up to this message was read. */
  sendReceipt: [{ idClient: string }, void]
  getHistory: [HistoryQuery, Unread<SentMessage>[]]
  getMessages: [{ idServers: string[] }, Unread<SentMessage>[]]
  clearHistory: [{ sessionId: string }, void]
  search: [SearchQuery, Unread<SentMessage>[]]
  /** `until`: the time of the newest message that was at hand, where it is known; later ones stay unread. */
  readSessions: [{ ids: string[]; until?: Record<string, number> }, void]
  stickSession: [{ id: string; stick: boolean }, SentSession]
  deleteSession: [{ id: string }, void]
  getUsers: [{ accounts: string[] }, UserCard[]]
  getTeam: [InTeam, TeamRecord]
  updateTeam: [InTeam & { change: TeamChange }, TeamRecord]
  applyTeam: [InTeam, void]
  leaveTeam: [InTeam, void]
  dismissTeam: [InTeam, void]
  /** `from`: who applied, or who invited. */
  answerNotice: [InTeam & { type: 'applyTeam' | 'teamInvite'; from: string; accept: boolean }, void]
  getMembers: [InTeam & { accounts?: string[] }, TeamMember[]]
  addMembers: [InTeam & { accounts: string[] }, void]
  removeMembers: [InTeam & { accounts: string[] }, void]
  setManagers: [InTeam & { accounts: string[]; manager: boolean }, void]
  muteMember: [InTeam & { account: string; mute: boolean }, void]
  updateMyMember: [InTeam & { nickInTeam?: string; bitConfigMask?: number }, TeamMember]
  /** A place for one file: `key` goes with it to `address`, and `url` is where it can be read. */
  prepareUpload: [{ name: string }, { address: string; key: string; url: string }]
  /** `id`: of the message to be; a second try with it is the same message. */
  askService: [{ id: string; text?: string; product?: ServiceProduct }, ServiceMessage]
  getServiceHistory: [void, ServiceMessage[]]
  readService: [void, void]
}

export type CallName = keyof Calls
export type Sent<Name extends CallName> = Calls[Name][0]
export type Result<Name extends CallName> = Calls[Name][1]

export interface CallFrame<Name extends CallName = CallName> {
  /** Its own among all calls of all clients: one that comes again gets the same reply, and does nothing twice. */
  id: string
  call: Name
  data: Sent<Name>
}

export interface ReplyFrame {
  id: string
  data?: unknown
  error?: { code: number; message: string }
}

export const codes = {
  wrongToken: 302,
  notFound: 404,
  timeout: 408,
  notConnected: 415,
  tooLate: 508,
  teamFull: 801,
  noRight: 802,
  blacklisted: 7101,
} as const

/** How long a message can be taken back, in ms. */
export const recallTime = 120_000

export class ChatError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** There was no answer: nobody knows what became of the call. */
export const isLost = (error: unknown): error is ChatError =>
  error instanceof ChatError && (error.code === codes.notConnected || error.code === codes.timeout)

/** An id without a hyphen names no chat: it has no `to`, and the empty one no `scene` either. */
export function parseSessionId(id: string): { scene: Scene; to: string } {
  const [scene = '', ...to] = id.split('-')
  return { scene: scene as Scene, to: to.join('-') }
}
