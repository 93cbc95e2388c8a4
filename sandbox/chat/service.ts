/*
 * Keeps one customer service thread per account, with the messages of both sides and the number of
 * unread answers. A visitor's question is stored at once and a fixed answer follows through
 * `later`; answers and reading both push the new count to the account.
 */
import type { Calls, ServiceMessage } from '@/platform/im/protocol'
import { later, getOrCreate } from '../answer'
import { chat, nextTime, sendPush } from './state'

const answerText = '您好，您的问题已收到，客服会尽快回复您。人工客服时间：9:00–21:00。'

const threadOf = (account: string) => getOrCreate(chat.service, account, () => ({ messages: [], unread: 0 }))

function addMessage(account: string, said: Omit<ServiceMessage, 'time'>): ServiceMessage {
  const message = { time: nextTime(), ...said }
  threadOf(account).messages.push(message)
  return message
}

/** Sends a message from customer service. */
export function answerVisitor(account: string, text: string) {
  const message = addMessage(account, { id: crypto.randomUUID(), byVisitor: false, text })
  const thread = threadOf(account)
  thread.unread += 1
  sendPush(account, 'service', { message, unread: thread.unread })
}

export function askService(account: string, { id, text, product }: Calls['askService'][0]): ServiceMessage {
  // A repeated call with the same id gets the stored message back, so a resend adds neither a
  // second question nor a second answer.
  const known = threadOf(account).messages.find((message) => message.id === id)
  if (known) return known
  const message = addMessage(account, { id, byVisitor: true, text, product })
  // A message with only a product gets no automatic answer.
  if (text) later(300, () => answerVisitor(account, answerText))
  return message
}

export const getServiceHistory = (account: string) => threadOf(account).messages.slice(-100)

export function readService(account: string) {
  const thread = threadOf(account)
  if (thread.unread === 0) return
  thread.unread = 0
  sendPush(account, 'service', { unread: 0 })
}
