// The chat service of the sandbox. Other areas use it to post messages, create groups and change blacklists.
import type { SentMessage } from '@/platform/im/protocol'
import { act, onSocket, getOrCreate } from '../answer'
import { handleConnection } from './calls'
import { post } from './messages'
import { cardOf, chat, nextTime, sendPush } from './state'
import './actions'
import './seed'

export { changeTeam, createTeam, getMembers, getTeam, badgesOf } from './teams'

onSocket('/socket/chat', (socket, { url }) => {
  const connection = handleConnection(socket, url.origin)
  socket.on('message', (data) => connection.receive(String(data)))
  socket.on('close', connection.close)
})

interface CustomMessage {
  /** User in whose name the backend posts. */
  from: number | string
  /** User or group id. */
  to: number | string
  scene?: 'p2p' | 'team'
  msgType: number
  data: unknown
  /** Caption, worded from the sender's point of view. */
  pushContent?: string
}

/** Posts a custom message, such as a trade plan, into a chat. A later message can withdraw it by the returned `idServer`. */
export function postCustomMessage({ from, to, scene = 'p2p', msgType, data, pushContent = '' }: CustomMessage): SentMessage {
  return post({
    scene,
    from: String(from),
    to: String(to),
    type: 'custom',
    attach: { msgType, data },
    pushInfo: { needPush: true, needPushBadge: true, pushContent },
  })
}

export function setBlacklist(userId: number, otherId: number, black: boolean) {
  const [account, other] = [String(userId), String(otherId)]
  const blacklist = getOrCreate(chat.blacklists, account, () => new Set<string>())
  if (black) blacklist.add(other)
  else blacklist.delete(other)
  sendPush(account, 'black', { account: other, black })
}

/** Sends a user's new name and avatar to all clients. */
export function announcePerson(userId: number) {
  const card = cardOf(String(userId))
  if (card) for (const account of chat.pushLogs.keys()) sendPush(account, 'user', card)
}

/** Posts a custom message of any type in the user's name. */
act<Omit<CustomMessage, 'from'>>('post card', ({ userId, data }) => postCustomMessage({ ...data, from: userId }))

act<{ to: number; black?: boolean }>('blacklist', ({ userId, data: { to, black = true } }) => setBlacklist(userId, to, black))

/** Posts an automatic text, such as a greeting. */
export const postText = (from: number, to: number, body: string) => post({ scene: 'p2p', from: String(from), to: String(to), body })

interface Broadcast {
  title: string
  content?: string
  img?: string
  eventUrl?: string
  eventName?: string
}

/** Sends a message to all users, including those who sign in later. */
function broadcast(body: Broadcast) {
  const message = { id: crypto.randomUUID(), time: nextTime(), body: JSON.stringify(body) }
  chat.broadcasts.unshift(message)
  for (const account of chat.pushLogs.keys()) sendPush(account, 'broadcast', message)
}

act<Broadcast>('broadcast', ({ data }) => broadcast(data))
