/*
 * Feeds `useOwnAccount` different replies to the deposit request and compares the amount as a user
 * would read it. A successful reply without amounts counts as zero, whereas a failed request
 * leaves the deposit undefined.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { setStorage } from '@/platform/storage'
import { auctionApi, type MarginBalance } from '@/serve/auction'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { formatThousands } from '@/utils/money'
import { useOwnAccount } from './useOwnAccount'

vi.mock('@/platform/pages', () => ({ usePage: () => ({ onTop: { value: true } }) }))

// The amounts are in cents: 123,456 + 78 = 123,534, which is 1,235.34 yuan.
test.each<[string, Answer<MarginBalance>, string | undefined]>([
  ['both deposits', { marginBalance: 123_456, marginOffer: 78 }, '1,235.34'],
  ['no deposit', {}, '0.00'],
  ['a refusal', fail(500), undefined],
  ['no response', noReply, undefined],
])('for %s the deposit is shown as %s', async (_, reply, shown) => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  const requests = answer(auctionApi.getMarginBalance, reply)
  const scope = effectScope()
  const account = scope.run(useOwnAccount)
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  // The request is recorded before its reply is processed, so pending promises get a turn first.
  await new Promise((resolve) => void setTimeout(resolve))
  const deposit = account?.deposit.value
  expect(deposit && formatThousands(deposit)).toBe(shown)
  scope.stop()
})
