/*
 * Checks the masking at its limits: names of three, two and no characters, four characters without
 * a domain, and empty text.
 */
import { expect, test } from 'vitest'
import { hideLogonId } from './hideLogonId'

test.each([
  ['13800000001', '138****01'],
  ['ab@mail.com', 'a***@mail.com'],
  ['abc@mail.com', 'ab***@mail.com'],
  ['@mail.com', '@mail.com'],
  ['1234', '****'],
  ['', ''],
])('"%s" shows as "%s"', (logonId, shown) => {
  expect(hideLogonId(logonId)).toBe(shown)
})
