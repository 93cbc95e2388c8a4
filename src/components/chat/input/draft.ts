import { EMOJI_ICON_MAP } from '../emoji'

export interface MentionTarget {
  account: string
  appellation: string
}

/** Adds a mention, in place of an earlier one of the same person. */
export const withMention = (mentions: readonly MentionTarget[], target: MentionTarget) => [
  ...mentions.filter(({ account }) => account !== target.account),
  target,
]

/** Finds the mentions in a text, by account, with their positions. Returns undefined when none is left. */
export function createMentionExt(text: string, mentions: readonly MentionTarget[]) {
  const found: Record<string, { text: string; segments: { start: number; end: number; broken: false }[] }> = {}
  for (const { account, appellation } of mentions) {
    const mention = `@${appellation}`
    const segments: (typeof found)[string]['segments'] = []
    for (let start = text.indexOf(mention); start >= 0; start = text.indexOf(mention, start + 1))
      segments.push({ start, end: start + mention.length, broken: false })
    if (segments.length > 0) found[account] = { text: mention, segments }
  }
  return Object.keys(found).length > 0 ? { yxAitMsg: found } : undefined
}

/**
 * Removes a whole mention after the user has deleted the space behind it. `cursor`: its position after the deletion. Returns undefined when
 * no mention ends there.
 */
export function dropMention(
  text: string,
  cursor: number,
  mentions: readonly MentionTarget[],
): { text: string; cursor: number } | undefined {
  const before = text.slice(0, cursor)
  const gone = mentions.map(({ appellation }) => `@${appellation.trim()}`).find((mention) => before.endsWith(mention))
  return gone === undefined ? undefined : { text: before.slice(0, -gone.length) + text.slice(cursor), cursor: cursor - gone.length }
}

/** Deletes the last character: an emoji token, or all code points of a combined character. */
export function deleteLast(text: string): string {
  const token = Object.keys(EMOJI_ICON_MAP).find((key) => text.endsWith(key))
  if (token) return text.slice(0, -token.length)
  const last = [...new Intl.Segmenter().segment(text)].at(-1)
  return text.slice(0, last?.index ?? 0)
}
