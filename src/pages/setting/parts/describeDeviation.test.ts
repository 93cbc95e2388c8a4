/*
 * Checks that the sign and fractions of a second are dropped, and that zero minutes stay after
 * hours.
 */
import { expect, test } from 'vitest'
import { describeDeviation } from './describeDeviation'

test.each([
  [0, '偏差0秒'],
  [-61_900, '偏差1分1秒'],
  [3_600_000, '偏差1时0分0秒'],
])('a clock that is %i ms off', (ms, words) => expect(describeDeviation(ms)).toBe(words))
