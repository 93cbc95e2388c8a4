/*
 * Cuts a message into typed pieces by running `split` once per pattern over a growing list. A
 * piece that has been recognised is not cut again, so earlier patterns win: emojis, then links,
 * then mentions. Empty pieces are removed at the end.
 */
import { plainName, readExtension } from '@/platform/im'
import { addressPattern } from '@/platform/outside'
import { EMOJI_PATTERN } from '../emoji'

interface TextPart {
  kind: 'text' | 'emoji' | 'link' | 'mention'
  value: string
}

/**
 * `pattern` needs the `g` flag, or `matchAll` throws. With the emoji pattern, 'a[Laugh]' gives
 * 'a', the emoji and an empty text.
 */
function split(parts: TextPart[], pattern: RegExp, kind: TextPart['kind']): TextPart[] {
  return parts.flatMap((part) => {
    if (part.kind !== 'text') return [part]
    const cut: TextPart[] = []
    let end = 0
    for (const { 0: value, index } of part.value.matchAll(pattern)) {
      cut.push({ kind: 'text', value: part.value.slice(end, index) }, { kind, value })
      end = index + value.length
    }
    return [...cut, { kind: 'text', value: part.value.slice(end) }]
  })
}

const escapePattern = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** Splits a text into plain text, emojis, links and mentions. */
export function readTextParts(body = '', ext?: string): TextPart[] {
  // `plainName` removes direction marks, which could make one link look like another.
  let parts = split([{ kind: 'text', value: plainName(body) }], EMOJI_PATTERN, 'emoji')
  parts = split(parts, addressPattern, 'link')
  for (const { text } of Object.values(readExtension({ ext }).yxAitMsg ?? {}))
    if (text) parts = split(parts, new RegExp(escapePattern(text), 'gi'), 'mention')
  return parts.filter(({ value }) => value !== '')
}
