/*
 * Checks how `readTextParts` cuts a body: which pieces come out, in what order and of what kind.
 */
import { expect, test } from 'vitest'
import { readTextParts } from './textParts'

const mention = (text: string) => JSON.stringify({ yxAitMsg: { 10002: { text, segments: [] } } })

// Columns: body, extension, expected parts. The cases include a link that ends before a Chinese
// comma, an emoji name whose case matters, a mention found in either case, a direction mark that
// vanishes, and an extension that isn't JSON and adds no mentions.
test.each([
  [
    '好[Laugh]https://a.cn/x 看',
    undefined,
    [
      ['text', '好'],
      ['emoji', '[Laugh]'],
      ['link', 'https://a.cn/x'],
      ['text', ' 看'],
    ],
  ],
  [
    '看https://a.cn/x，很好',
    undefined,
    [
      ['text', '看'],
      ['link', 'https://a.cn/x'],
      ['text', '，很好'],
    ],
  ],
  [
    '[nice] [Nice]]',
    undefined,
    [
      ['text', '[nice] '],
      ['emoji', '[Nice]]'],
    ],
  ],
  [
    'hi @Abc(1) @abc(1)',
    mention('@abc(1)'),
    [
      ['text', 'hi '],
      ['mention', '@Abc(1)'],
      ['text', ' '],
      ['mention', '@abc(1)'],
    ],
  ],
  ['\u202Ehttps://a.cn/moc.b//:sptth', undefined, [['link', 'https://a.cn/moc.b//:sptth']]],
  ['javascript:alert(1)', 'no json', [['text', 'javascript:alert(1)']]],
])('the parts of "%s"', (body, ext, parts) => expect(readTextParts(body, ext).map(({ kind, value }) => [kind, value])).toEqual(parts))
