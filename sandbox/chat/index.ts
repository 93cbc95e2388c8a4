// The chat service of the sandbox. Areas of the backend post into its chats, found groups and keep blacklists here.
import type { SentMessage } from '@/platform/im/protocol'
import { act, onSocket, take } from '../answer'
import { openLine } from './calls'
import { post } from './messages'
import { cardOf, chat, nextTime, tell } from './state'
import './deeds'
import './seed'

export { changeTeam, createTeam, getMembers, getTeam, marksOf } from './teams'

onSocket('/socket/chat', (socket, { url }) => {
  const line = openLine(socket, url.origin)
  socket.on('message', (data) => line.receive(String(data)))
  socket.on('close', line.close)
})

interface CustomMessage {
  /** On whose behalf the backend posts. */
  from: number | string
  /** The other side, or the team. */
  to: number | string
  scene?: 'p2p' | 'team'
  msgType: number
  data: unknown
  /** The caption, worded for the sender's side. */
  pushContent?: string
}

/** Its `idServer` is what a later message names to take the card back. */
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
  const blacklist = take(chat.blacklists, account, () => new Set<string>())
  if (black) blacklist.add(other)
  else blacklist.delete(other)
  tell(account, 'black', { account: other, black })
}

/** Everybody hears how a person is called and looks from now on. */
export function announcePerson(userId: number) {
  const card = cardOf(String(userId))
  if (card) for (const account of chat.told.keys()) tell(account, 'user', card)
}

/** Any card of the backend, on the user's behalf. */
act<Omit<CustomMessage, 'from'>>('post card', ({ userId, data }) => postCustomMessage({ ...data, from: userId }))

act<{ to: number; black?: boolean }>('blacklist', ({ userId, data: { to, black = true } }) => setBlacklist(userId, to, black))

/** What somebody writes without a phone in their hand: a greeting, an automatic reply. */
export const postText = (from: number, to: number, body: string) => post({ scene: 'p2p', from: String(from), to: String(to), body })

interface Broadcast {
  title: string
  content?: string
  img?: string
  eventUrl?: string
  eventName?: string
}

/** To everybody, also to those who sign in later. */
function broadcast(body: Broadcast) {
  const message = { id: crypto.randomUUID(), time: nextTime(), body: JSON.stringify(body) }
  chat.broadcasts.unshift(message)
  for (const account of chat.told.keys()) tell(account, 'broadcast', message)
}

act<Broadcast>('broadcast', ({ data }) => broadcast(data))
