/*
 * Checks which payment state follows from an order's status, sell type and own part.
 */
import { expect, test } from 'vitest'
import type { OrderStatus } from '@/serve/order'
import { paymentState } from './paymentState'

// Status 5 is closed although 2 and 41 are paid: a higher number alone doesn't mean paid.
test.each<[OrderStatus, 0 | 2, boolean, string]>([
  [1, 2, true, 'open'],
  [1, 0, false, 'open'],
  [1, 0, true, 'paid'],
  [2, 2, false, 'paid'],
  [41, 2, false, 'paid'],
  [5, 2, false, 'closed'],
  [-1, 2, false, 'closed'],
])('status %i, sell type %i, own part paid %s: %s', (status, sellType, isMyStatus, state) => {
  expect(paymentState({ status, sellType, isMyStatus })).toBe(state)
})
