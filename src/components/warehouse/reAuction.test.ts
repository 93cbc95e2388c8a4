/*
 * Checks that the cancel request is sent once after a yes and not at all after a no.
 */
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { answer } from '@/test-answers'
import { createReAuctionCancel } from './reAuction'

test.each([
  [false, 0],
  [true, 1],
])('cancels an auction order only after confirmation: %s', async (isWanted, times) => {
  const sent = answer(orderApi.removeReAuction)
  // Awaited only after the answer below, since it can't finish while the question is open.
  const cancelling = createReAuctionCancel(vi.fn())('SP1')
  dialogs.questions[0]?.answer(isWanted)
  await cancelling
  expect(sent).toHaveLength(times)
})
