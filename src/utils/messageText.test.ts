/*
 * Checks the one-line summary for each kind of message, including the fallback label.
 */
import { expect, test } from 'vitest'
import { getMsgSummary } from './messageText'

// `geo` has no label of its own, and an empty text counts as missing, so both get the fallback.
test.each([
  ['text', '在吗', '在吗'],
  ['text', '', '[未知消息体]'],
  ['image', '', '[收到一张图片]'],
  ['audio', '', '[音频消息]'],
  ['file', '', '[文件消息]'],
  ['g2', '', '[通话请求]'],
  ['geo', '', '[未知消息体]'],
] as const)('a message of type %s with the text "%s" reads "%s"', (type, body, text) => expect(getMsgSummary({ type, body })).toBe(text))

test('a recalled message says who recalled it and hides its text', () => {
  const recalled = { type: 'custom', body: '', attach: { type: 'beReCallMsg' } } as const
  // `flow` alone decides between the two wordings.
  expect([getMsgSummary({ ...recalled, flow: 'out' }), getMsgSummary({ ...recalled, flow: 'in' })]).toEqual([
    '你撤回了一条消息',
    '此消息已撤回',
  ])
})
