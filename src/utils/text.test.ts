/*
 * Compares both masking functions with fixed results. The table calls them while it is built, so a
 * call that throws stops the file and not just its row.
 */
import { expect, test } from 'vitest'
import { maskPhone, maskPrivacy } from './text'

test.each([
  [maskPrivacy('张三', 1), '张*'],
  [maskPrivacy('欧阳小明', 1), '欧*小明'],
  [maskPrivacy('13812345678', 2), '138****5678'],
  [maskPrivacy('abcdef@mail.com'), 'ab****ef@mail.com'],
  [maskPrivacy('abcd@mail.com'), 'abcd@mail.com'],
  [maskPhone('13812345678'), '138****5678'],
  [maskPhone('123456'), '123456'],
  [maskPhone(13812345678), '138****5678'],
  [maskPhone('wechat_user'), ''],
])('%#: %s', (found, expected) => {
  expect(found).toBe(expected)
})
