/*
 * Registers commands that let a given user act in chats without a connected client. The commands
 * turn numeric ids into account strings and call functions that also serve real connections, so
 * the other side gets ordinary pushes. Commands about an existing message pick the newest suitable
 * one in the chat, so the request needs no message id.
 */
import type { MessageAttach, MessageType, Scene } from '@/platform/im/protocol'
import { act } from '../answer'
import { answerVisitor } from './service'
import { post, recall, sendReceipt } from './messages'
import { chat, countsFor, messagesOf, nextTime, openSession } from './state'
import { addMembers, applyTeam } from './teams'

// Actions of other users in chats: `POST /sandbox/act {"as": 10002, "do": "write", "to": 10001, "text": "在吗？"}`.

interface Written {
  to: number | string
  text?: string
  scene?: Scene
  type?: MessageType
  attach?: MessageAttach
  ext?: object
  /** Sends this many numbered messages. */
  count?: number
}

act<Written>('write', ({ userId, data: { to, text = '', scene = 'p2p', type = 'text', attach, ext, count = 1 } }) => {
  const said = { scene, from: String(userId), to: String(to), type, attach, ext: ext && JSON.stringify(ext), fromClientType: 'Web' }
  // Goes straight to `post`, so the blacklist and mute checks of `send` don't apply. With `text`
  // "Hi" and `count` 2 the bodies are "Hi 1" and "Hi 2"; a single message gets no number.
  for (let n = 1; n <= count; n += 1) post({ ...said, body: count > 1 ? `${text} ${n}` : text })
})

const chatWith = (userId: number, other: number | string) => messagesOf(String(userId), `p2p-${other}`)

act<{ to: number }>('read chat', ({ userId, data: { to } }) => {
  const last = chatWith(userId, to).findLast((message) => countsFor(String(userId), message))
  if (last) sendReceipt(String(userId), last)
})

act<{ to: number }>('recall message', ({ userId, data: { to } }) => {
  // Skips recalled messages, so repeating the command takes back the one before.
  const last = chatWith(userId, to).findLast(({ from, recalled }) => from === String(userId) && !recalled)
  return last && recall(String(userId), last.idServer)
})

act<{ to: number; text?: string }>('answer as customer service', ({ data: { to, text = '您好，请问还有什么可以帮您？' } }) =>
  answerVisitor(String(to), text),
)

act<{ teamId: string }>('apply to group', ({ userId, data: { teamId } }) => applyTeam(String(userId), teamId))
act<{ teamId: string; to: number }>('invite to group', ({ userId, data: { teamId, to } }) =>
  addMembers(String(userId), { teamId, accounts: [String(to)] }),
)

/** Creates a large history for performance measurements: chats with `sessions` people, and `messages` messages in total. */
act<{ sessions: number; messages: number }>('add long chat history', ({ userId, data: { sessions, messages } }) => {
  const me = String(userId)
  for (let n = 0; n < messages; n += 1) {
    // With 10 `sessions`, message 12 belongs to the chat with 20002, and as 12 is divisible by 3,
    // the user is its sender.
    const other = String(20_000 + (n % sessions))
    chat.people.set(other, `藏友${other}`)
    post({
      scene: 'p2p',
      from: n % 3 ? other : me,
      to: n % 3 ? me : other,
      body: `第 ${n} 条消息`,
      fromClientType: 'Web',
      time: nextTime(),
    })
  }
  // Must follow the loop, because `post` raises the unread counts itself. The counts become 0 to
  // 6.
  for (let n = 0; n < sessions; n += 1) openSession(me, `p2p-${20_000 + n}`).unread = n % 7
})
