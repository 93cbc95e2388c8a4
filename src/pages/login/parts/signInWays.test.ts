/*
 * Checks that versions are compared as numbers, as 9.3.5 would rank above 13 as text, and that
 * outside the sandbox a missing platform gets no offer.
 */
import { expect, test } from 'vitest'
import { hasAppleSignIn } from './signInWays'

test.each([
  ['ios', '12.4.9', false],
  ['ios', '13', true],
  ['ios', '9.3.5', false],
  ['ios', '17.0.1', true],
  ['android', '14', false],
  [undefined, undefined, false],
])('sign-in with Apple is offered on %s %s: %s', (platform, osVersion, offered) => {
  expect(hasAppleSignIn({ platform, osVersion }, false)).toBe(offered)
})
