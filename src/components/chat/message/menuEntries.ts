/*
 * Decides what a long press offers from the message's type, direction and attachment alone. Each
 * entry has its own condition in one table, and the table's order is the menu's order.
 */
import type { IMMessage } from '@/platform/im'
import { MessageCode } from '@/utils/cardData'

export type MenuEntry = 'revoke' | 'copy' | 'reply' | 'recall' | 'addToCabinet'

/**
 * `custom` is absent, so such a message gets neither `reply` nor `recall`.
 */
const plain = new Set<IMMessage['type']>(['text', 'image', 'file', 'audio', 'video', 'g2'])

/** Menu entries for a message after a long press. */
export function menuEntries({ type, flow, attach }: Pick<IMMessage, 'type' | 'flow' | 'attach'>): MenuEntry[] {
  const isOwn = flow === 'out'
  const isPlain = plain.has(type)
  // A missing `msgType` becomes NaN, which equals no code, so `revoke` isn't offered then.
  const all: [entry: MenuEntry, isOffered: boolean][] = [
    ['revoke', !isPlain && isOwn && Number(attach?.msgType) === MessageCode.gift],
    ['copy', type === 'text'],
    ['reply', isPlain && !isOwn],
    ['recall', isPlain && Boolean(attach?.canRecall)],
    ['addToCabinet', isOwn && type === 'image'],
  ]
  return all.flatMap(([entry, isOffered]) => (isOffered ? [entry] : []))
}
