/*
 * Checks the emoji tokens, their icon names and the pattern that finds them in a text.
 */
import { expect, test } from 'vitest'
import { EMOJI_ICON_MAP, EMOJI_PATTERN, emojiCharacters } from './emoji'

test('every token has an icon name and an emoji; the icon names skip three numbers', () => {
  expect(Object.keys(EMOJI_ICON_MAP)).toHaveLength(67)
  // `[Unhappy]` is the 38th token but has icon 39, because 38 is skipped.
  const named = ['[Laugh]', '[Angry]', '[Unhappy]', '[Nice]]', '[Cloud]', '[Ambulance]', '[Poop]'].map((token) => EMOJI_ICON_MAP[token])
  expect(named).toEqual([1, 37, 39, 45, 66, 68, 70].map((number) => `icon-a-${number}`))
  expect(Object.values(EMOJI_ICON_MAP).filter((name) => !emojiCharacters[name])).toEqual([])
})

// Tokens are case-sensitive, and `[Nice]]` needs both closing brackets.
test.each([
  ['好[Cry][Cry]', ['[Cry]', '[Cry]']],
  ['[cry] [Nice] [Thumbs Up]', []],
  ['[Nice]][NoListen][No]', ['[Nice]]', '[NoListen]', '[No]']],
])('in "%s" the tokens are %j', (text, tokens) => expect(text.match(EMOJI_PATTERN) ?? []).toEqual(tokens))
