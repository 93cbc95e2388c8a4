/*
 * Checks the guess by length and first digit: nine digits mean PSA only after a leading 1.
 */
import { expect, test } from 'vitest'
import { guessGrader } from './graders'

test.each([
  ['', undefined],
  ['1234567', undefined],
  ['12345678', 'PSA'],
  ['123456789', 'PSA'],
  ['223456789', 'BGS'],
  ['0012345678', 'BGS'],
])('"%s" looks like a number of %s', (number, grader) => expect(guessGrader(number)).toBe(grader))
