/*
 * Compares the pictures that `marksOf` returns, in order, for numeric, boolean and absent flags.
 */
import { expect, test } from 'vitest'
import type { ListedPerson } from '@/serve/user'
import { marksOf, type BrokerMark } from './marks'

// In the first row both flags are set, but only the shop's badge appears.
test.each<[ListedPerson, BrokerMark, string[]]>([
  [{ agentLevel: 2, shopVflag: 1, blueVflag: 1 }, 'sign', ['manager', 'y-v']],
  [{ agentLevel: 2, blueVflag: true }, 'level', ['agent-2', 'b-v']],
  [{ agentLevel: 5 }, 'hiddenLevel', ['agentBlack-5']],
  [{ agentLevel: 0, shopVflag: 0, blueVflag: 1 }, 'level', ['b-v']],
  [{ shopVflag: false }, 'sign', []],
])('%j with broker badge "%s" shows %j', (person, by, pictures) => {
  expect(marksOf(person, by).map(({ picture }) => picture)).toEqual(pictures)
})
