import { EMOJI_ICON_MAP } from '../emoji'

export interface MentionTarget {
  account: string
  appellation: string
}

/** The latest choice of a person takes the place of an earlier one. */
export const withMention = (mentions: readonly MentionTarget[], target: MentionTarget) => [
  ...mentions.filter(({ account }) => account !== target.account),
  target,
]

/** Whom a text mentions, and where; nothing when their names are gone from it. */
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

/** The blank behind a mention was deleted: it goes as a whole. `cursor`: where the deletion ended. */
export function dropMention(
  text: string,
  cursor: number,
  mentions: readonly MentionTarget[],
): { text: string; cursor: number } | undefined {
  const before = text.slice(0, cursor)
  const gone = mentions.map(({ appellation }) => `@${appellation.trim()}`).find((mention) => before.endsWith(mention))
  return gone === undefined ? undefined : { text: before.slice(0, -gone.length) + text.slice(cursor), cursor: cursor - gone.length }
}

/** An emoji's token goes as a whole, and so does a character that is written with several signs. */
export function deleteLast(text: string): string {
  const token = Object.keys(EMOJI_ICON_MAP).find((key) => text.endsWith(key))
  if (token) return text.slice(0, -token.length)
  const last = [...new Intl.Segmenter().segment(text)].at(-1)
  return text.slice(0, last?.index ?? 0)
}
