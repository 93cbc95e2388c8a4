import { inject, provide, type InjectionKey } from 'vue'
import type { IMMessage, Scene } from '@/platform/im'
import type { Quote } from './useMessages'

/** Data and actions that a chat provides to its rows. */
export interface Chat {
  scene: Scene
  /** The other side's account, or the team id. */
  to: string
  quoteOf(message: IMMessage): Quote
  readMarkOf(message: IMMessage): string
  /** `box`: the position of the message on the screen. */
  openMenu(message: IMMessage, box: DOMRect): void
  editAgain(message: IMMessage): void
  /** Shows a text message full screen. */
  enlarge(message: IMMessage): void
}

const readOnly = { quoteOf: () => undefined, readMarkOf: () => '', openMenu() {}, editAgain() {}, enlarge() {} }

const chatKey: InjectionKey<Chat> = Symbol('chat')
/** A chat without the optional functions is read-only. */
export const provideChat = (chat: Pick<Chat, 'scene' | 'to'> & Partial<Chat>) => provide(chatKey, { ...readOnly, ...chat })

export function useChat(): Chat {
  const chat = inject(chatKey)
  if (!chat) throw new Error('useChat() outside a chat')
  return chat
}
