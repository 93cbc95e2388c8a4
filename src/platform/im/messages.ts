import { parseSessionId, type MessageAttach, type Scene, type SentMessage, type SentSession, type StickTop } from './protocol'

export type MessageStatus = 'sending' | 'sent' | 'sendFailed' | 'refused' | 'receipt'

/** A message as its reader sees it. Never changed in place: a new state is a new record. */
export interface IMMessage extends SentMessage {
  sessionId: string
  /** The other side's account, or the team id. */
  target: string
  flow: 'in' | 'out'
  status: MessageStatus
  /** The notice of a recall stands where its message stood, whatever its own time. */
  place?: number
}

export interface IMSession {
  id: string
  scene: Scene
  to: string
  unread: number
  /** Of them, the latest that mention somebody. The others would only weigh. */
  unreadMsgs: IMMessage[]
  lastMsg?: IMMessage
  updateTime: number
  stickTopInfo?: StickTop
  /** The other side doesn't disturb. */
  isMute?: boolean
  teamId?: string
  name?: string
  avatar?: string
}

const isStuck = ({ stickTopInfo }: Pick<IMSession, 'stickTopInfo'>) => Number(stickTopInfo?.isStickOnTop ?? false)
export const timeOfSession = ({ lastMsg, updateTime }: Pick<IMSession, 'lastMsg' | 'updateTime'>) => lastMsg?.time || updateTime
type Placed = Pick<IMSession, 'lastMsg' | 'updateTime' | 'stickTopInfo'>
/** Stuck ones first, then the newest. */
export const compareSessions = (a: Placed, b: Placed) => isStuck(b) - isStuck(a) || timeOfSession(b) - timeOfSession(a)

/** Its extension says whom. */
export const isMention = ({ ext }: Pick<SentMessage, 'ext'>) => ext?.includes('"yxAitMsg"') === true

export const sessionIdOf = (message: Pick<SentMessage, 'scene' | 'from' | 'to'>, me: string) =>
  message.scene === 'team' ? `team-${message.to}` : `p2p-${message.from === me ? message.to : message.from}`

/** The backend speaks for the platform. The service itself marks its messages: no client can. */
export const isByPlatform = ({ fromClientType }: Pick<SentMessage, 'fromClientType'>) => fromClientType === 'Server'

/** It only changes other cards: there is nothing to read, and so no news in its chat. */
export const isControl = (message: Pick<SentMessage, 'type' | 'attach' | 'fromClientType'>) => message.type === 'custom' && isByPlatform(message) && Number(message.attach?.msgType) === -1

export function readMessage(sent: SentMessage, me: string): IMMessage {
  const sessionId = sessionIdOf(sent, me)
  const message: IMMessage = { ...sent, sessionId, target: parseSessionId(sessionId).to, flow: sent.from === me ? 'out' : 'in', status: 'sent' }
  if (sent.recalled) return { ...message, type: 'custom', body: '', attach: { type: 'beReCallMsg' } }
  // Codes, captions and notices of a recall that come from another client are made up: nobody further on has to ask who wrote them.
  return sent.type === 'custom' && !isByPlatform(sent) ? { ...message, attach: undefined, pushInfo: undefined } : message
}

export function readSession({ id, unread, unreadMsgs, lastMsg, updateTime, stickTopInfo, isMute }: SentSession, me: string): IMSession {
  const { scene, to } = parseSessionId(id)
  return {
    id,
    scene,
    to,
    unread,
    unreadMsgs: unreadMsgs.map((message) => readMessage(message, me)),
    lastMsg: lastMsg && readMessage(lastMsg, me),
    updateTime,
    stickTopInfo,
    isMute,
    teamId: scene === 'team' ? to : undefined,
  }
}

/** What only this device knows about a message does not travel. */
export function cleanAttach(attach: MessageAttach | undefined): MessageAttach | undefined {
  if (!attach) return undefined
  const { canRecall: _recall, previewImg: _preview, ...rest } = attach
  return Object.keys(rest).length > 0 ? rest : undefined
}
