import { inject, provide, type InjectionKey } from 'vue'
import type { IMMessage, Scene } from '@/platform/im'
import type { Quote } from './useMessages'

/** What the rows of a chat ask of it. */
export interface Chat {
  scene: Scene
  /** The other side's account, or the team id. */
  to: string
  quoteOf(message: IMMessage): Quote
  markOf(message: IMMessage): string
  /** What can be done with a message; `box` is where it is drawn. */
  openMenu(message: IMMessage, box: DOMRect): void
  editAgain(message: IMMessage): void
  /** A text alone on the screen. */
  enlarge(message: IMMessage): void
}

const onlyRead = { quoteOf: () => undefined, markOf: () => '', openMenu() {}, editAgain() {}, enlarge() {} }

const chatKey: InjectionKey<Chat> = Symbol('chat')
/** Without its deeds it can only be read. */
export const provideChat = (chat: Pick<Chat, 'scene' | 'to'> & Partial<Chat>) => provide(chatKey, { ...onlyRead, ...chat })

export function useChat(): Chat {
  const chat = inject(chatKey)
  if (!chat) throw new Error('useChat() outside a chat')
  return chat
}
