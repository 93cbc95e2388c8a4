/*
 * Checks how mentions are located and removed in a draft, and what counts as its last character.
 */
import { expect, test } from 'vitest'
import { createMentionExt, deleteLast, dropMention, withMention } from './draft'

const abc = { account: '10002', appellation: 'abc' }

test('a person who is chosen twice has one mention with all positions', () => {
  const mentions = withMention(withMention([], abc), abc)
  const segments = [0, 8].map((start) => ({ start, end: start + 4, broken: false }))
  expect(createMentionExt('@abc hi @abc', mentions)).toEqual({ yxAitMsg: { 10002: { text: '@abc', segments } } })
  expect(createMentionExt('@ab hi', mentions)).toBeUndefined()
})

test.each([
  ['hi @abc you', 7, { text: 'hi  you', cursor: 3 }],
  ['hi @ab', 6, undefined],
])('deleting the end of a mention in "%s" removes all of it', (text, cursor, left) =>
  expect(dropMention(text, cursor, [abc])).toEqual(left),
)

// `[Nice]` is no token, so it loses only its bracket.
test.each([
  ['[Laugh]好[Laugh]', '[Laugh]好'],
  ['好👨‍👩‍👧', '好'],
  ['[Nice]', '[Nice'],
  ['', ''],
])('"%s" without its last character is "%s"', (text, left) => expect(deleteLast(text)).toBe(left))
