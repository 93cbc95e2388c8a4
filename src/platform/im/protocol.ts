// Protocol between chat server and clients: JSON over one socket. Also used by the sandbox's server.

import { asFlag, asUnknown, asListOf, asNumber, asOneOf, asRecord, asText, or, type Read, type Reader } from '../records'

export const asScene = asOneOf('p2p', 'team')
export type Scene = Read<typeof asScene>

const asVerifyMode = asOneOf('needVerify', 'noVerify')
type VerifyMode = Read<typeof asVerifyMode>
const asRightMode = asOneOf('manager', 'all')
type RightMode = Read<typeof asRightMode>

/** Team fields that members can edit. */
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
  /** Replaces `mute` in notifications. */
  muteType: asOneOf('none', 'normal'),
})
export type TeamChange = Read<typeof asTeamChange>

/** The fields depend on the message's type. */
const asAttach = asRecord({
  /** Custom messages of the backend: code and data. */
  msgType: asNumber,
  data: asUnknown,
  /** Event of a team notification, type of a local notice, or type of a call. */
  type: asText,
  /** Pictures, videos, files. */
  url: asText,
  name: asText,
  size: asNumber,
  ext: asText,
  w: asNumber,
  h: asNumber,
  /** Duration of a video or voice message in ms. */
  dur: asNumber,
  title: asText,
  lat: asNumber,
  lng: asNumber,
  /** Result code of a call. */
  status: asNumber,
  /** Team notifications: the changes and the affected accounts. */
  team: asTeamChange,
  users: asListOf(asRecord({ account: or(asText, ''), nick: or(asText, '') })),
  accounts: asListOf(asText),
  account: asText,
  mute: asFlag,
})

/** Local fields. Never accepted from other clients. */
interface OwnAttach {
  /** Local preview of a file that is not sent yet. */
  previewImg?: string
  /** Sent from this device less than two minutes ago. */
  canRecall?: boolean
  /** Text of a recalled message, and whether it can still be edited. */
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

/** Other fields are only used by push services. */
const asPushInfo: Reader<PushInfo> = asRecord({ pushContent: asText })

export const messageFields = {
  idClient: or(asText, ''),
  idServer: or(asText, ''),
  scene: or(asScene, 'p2p'),
  from: or(asText, ''),
  fromNick: or(asText, ''),
  /** "Server" for messages from the backend. */
  fromClientType: or(asText, ''),
  /** The other side's account, or the team id. */
  to: or(asText, ''),
  /** In ms. Unique among all messages of the server. */
  time: or(asNumber, 0),
  type: or(asOneOf('text', 'image', 'video', 'audio', 'file', 'geo', 'tip', 'custom', 'notification', 'g2', 'robot', 'unknown'), 'unknown'),
  body: or(asText, ''),
  attach: asAttach as Reader<MessageAttach>,
  /** JSON text with mentions and the message replied to. */
  ext: asText,
  pushInfo: asPushInfo,
  /** Recalled by its sender. The content is removed. */
  recalled: asFlag,
}

/** A message as sent over the network, the same for all recipients. */
export const asSentMessage = asRecord(messageFields)
export type SentMessage = Read<typeof asSentMessage>
export type MessageType = SentMessage['type']

/** Unchecked data from other clients. `readMessage` validates it. */
export type Unchecked<Message> = { readonly [Name in keyof Message]?: unknown }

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
  /** Only messages that mention somebody. */
  unreadMsgs: Unchecked<SentMessage>[]
  lastMsg?: Unchecked<SentMessage>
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
  /** Maximum number of members. */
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
  /** Above 0 when notifications are off. */
  bitConfigMask: number
}

/** A request to join a team, an invitation, or the answer to either. */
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

/** Complete state of an account, sent at the first sign-in. */
export interface Snapshot {
  me: UserCard
  users: UserCard[]
  sessions: SentSession[]
  /** Ids of deleted chats without new messages since. */
  deleted: string[]
  /** The account's teams, and former teams whose chats still exist. */
  teams: TeamRecord[]
  /** The account's own membership records. */
  members: TeamMember[]
  notices: Unchecked<TeamNotice>[]
  blacklist: string[]
  friends: Friend[]
  broadcasts: BroadcastMessage[]
  receipts: ReadReceipt[]
  serviceUnread: number
}

/** Messages that the server sends by itself. */
export interface Pushes {
  /** `unread` is the chat's new unread count. */
  message: { message: Unchecked<SentMessage>; unread: number }
  /** `time` is the time of the recall. */
  recall: { message: Unchecked<SentMessage>; time: number }
  receipt: ReadReceipt
  session: { session: SentSession }
  sessionGone: { id: string }
  /** The chat's messages were deleted for this account. */
  historyGone: { sessionId: string }
  team: { team: TeamRecord }
  teamGone: { teamId: string; dismissed: boolean }
  /** `gone` lists removed accounts. `left` is true when they left by themselves. */
  members: { teamId: string; members: TeamMember[]; gone: string[]; left?: boolean }
  notice: Unchecked<TeamNotice>
  broadcast: BroadcastMessage
  black: { account: string; black: boolean }
  user: UserCard
  service: { message?: ServiceMessage; unread: number }
}

/** Pushes are numbered per account, so that a returning client receives exactly those it has missed. */
export type Push = { [Name in keyof Pushes]: { n: number; push: Name; data: Pushes[Name] } }[keyof Pushes]

/** The last push that a client has received. `era` changes when the server restarts. */
export interface PushPosition {
  era: string
  n: number
}

export interface SignedIn extends PushPosition {
  /** Server time in ms. */
  now: number
  /** Either the complete state, or the pushes since `heard`. */
  snapshot?: Snapshot
  missed?: Push[]
}

export interface HistoryQuery {
  sessionId: string
  /** Only messages before this time. 0 or missing means now. */
  endTime?: number
  /** Server id of the oldest loaded message. */
  lastMsgId?: string
  limit?: number
}

export interface SearchQuery {
  keyword: string
  limit: number
  /** Only messages before this time. 0 means now. */
  toTime: number
  /** Chats to search. Missing means all. */
  sessionIds?: string[]
}

interface InTeam {
  teamId: string
}

/** Calls by clients: request data and result. */
export interface Calls {
  signIn: [{ account: string; token: string; heard?: PushPosition }, SignedIn]
  /** Opens customer service for visitors without an account. */
  visit: [{ visitor: string }, void]
  ping: [void, void]
  sendMessage: [Draft, Unchecked<SentMessage>]
  recallMessage: [{ idServer: string }, { time: number }]
  /** Marks all messages up to this one as read. */
  sendReceipt: [{ idClient: string }, void]
  getHistory: [HistoryQuery, Unchecked<SentMessage>[]]
  getMessages: [{ idServers: string[] }, Unchecked<SentMessage>[]]
  clearHistory: [{ sessionId: string }, void]
  search: [SearchQuery, Unchecked<SentMessage>[]]
  /** `until` is the time of the newest message loaded in each chat. Later messages stay unread. */
  readSessions: [{ ids: string[]; until?: Record<string, number> }, void]
  stickSession: [{ id: string; stick: boolean }, SentSession]
  deleteSession: [{ id: string }, void]
  getUsers: [{ accounts: string[] }, UserCard[]]
  getTeam: [InTeam, TeamRecord]
  updateTeam: [InTeam & { change: TeamChange }, TeamRecord]
  applyTeam: [InTeam, void]
  leaveTeam: [InTeam, void]
  dismissTeam: [InTeam, void]
  /** `from` is the account that applied or invited. */
  answerNotice: [InTeam & { type: 'applyTeam' | 'teamInvite'; from: string; accept: boolean }, void]
  getMembers: [InTeam & { accounts?: string[] }, TeamMember[]]
  addMembers: [InTeam & { accounts: string[] }, void]
  removeMembers: [InTeam & { accounts: string[] }, void]
  setManagers: [InTeam & { accounts: string[]; manager: boolean }, void]
  muteMember: [InTeam & { account: string; mute: boolean }, void]
  updateMyMember: [InTeam & { nickInTeam?: string; bitConfigMask?: number }, TeamMember]
  /** Prepares the upload of one file: post it with `key` to `address`. It can then be read at `url`. */
  prepareUpload: [{ name: string }, { address: string; key: string; url: string }]
  /** `id` identifies the message, so that a repeated call doesn't send it twice. */
  askService: [{ id: string; text?: string; product?: ServiceProduct }, ServiceMessage]
  getServiceHistory: [void, ServiceMessage[]]
  readService: [void, void]
}

export type CallName = keyof Calls
export type Sent<Name extends CallName> = Calls[Name][0]
export type Result<Name extends CallName> = Calls[Name][1]

export interface CallFrame<Name extends CallName = CallName> {
  /** Unique among all calls. A repeated call gets the first response and has no further effect. */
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

/** Time limit for recalling a message, in ms. */
export const recallTime = 120_000

export class ChatError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** True when there was no response, so the call may or may not have had an effect. */
export const hasNoResponse = (error: unknown): error is ChatError =>
  error instanceof ChatError && (error.code === codes.notConnected || error.code === codes.timeout)

/** Splits an id like "team-5". Without a hyphen `to` is empty; for an empty id `scene` is too. */
export function parseSessionId(id: string): { scene: Scene; to: string } {
  const [scene = '', ...to] = id.split('-')
  return { scene: scene as Scene, to: to.join('-') }
}
