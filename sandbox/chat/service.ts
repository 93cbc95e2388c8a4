import type { Calls, ServiceMessage } from '@/platform/im/protocol'
import { later, getOrCreate } from '../answer'
import { chat, nextTime, sendPush } from './state'

const answerText = '您好，您的问题已收到，客服会尽快回复您。人工客服时间：9:00–21:00。'

const deskOf = (account: string) => getOrCreate(chat.service, account, () => ({ messages: [], unread: 0 }))

function say(account: string, said: Omit<ServiceMessage, 'time'>): ServiceMessage {
  const message = { time: nextTime(), ...said }
  deskOf(account).messages.push(message)
  return message
}

/** Sends a message from customer service. */
export function answerVisitor(account: string, text: string) {
  const message = say(account, { id: crypto.randomUUID(), byVisitor: false, text })
  const desk = deskOf(account)
  desk.unread += 1
  sendPush(account, 'service', { message, unread: desk.unread })
}

export function askService(account: string, { id, text, product }: Calls['askService'][0]): ServiceMessage {
  const known = deskOf(account).messages.find((message) => message.id === id)
  if (known) return known
  const message = say(account, { id, byVisitor: true, text, product })
  if (text) later(300, () => answerVisitor(account, answerText))
  return message
}

export const getServiceHistory = (account: string) => deskOf(account).messages.slice(-100)

export function readService(account: string) {
  const desk = deskOf(account)
  if (desk.unread === 0) return
  desk.unread = 0
  sendPush(account, 'service', { unread: 0 })
}
