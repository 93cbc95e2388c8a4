/*
 * Checks how the text of an address proposal is parsed: without an address id the whole proposal
 * is dropped and undefined comes back.
 */
import { expect, test } from 'vitest'
import { readProposal } from './addressChange'

test.each([
  ['{"addressId":"5","diliveryType":2}', { addressId: 5, diliveryType: 2 }],
  // 0, by mail, is the default.
  ['{"addressId":5}', { addressId: 5, diliveryType: 0 }],
  ['{"diliveryType":2}', undefined],
])('the proposal %s is read as %o', (text, proposal) => expect(readProposal(text)).toEqual(proposal))
