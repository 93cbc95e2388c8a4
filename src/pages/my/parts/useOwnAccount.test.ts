import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { auctionApi, type MarginBalance } from '@/serve/auction'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { formatThousands } from '@/utils/money'
import { useOwnAccount } from './useOwnAccount'

test.each<[string, Answer<MarginBalance>, string | undefined]>([
  ['both deposits', { marginBalance: 123_456, marginOffer: 78 }, '1,235.34'],
  ['nothing paid in', {}, '0.00'],
  ['a refusal', fail(500), undefined],
  ['no reply', noReply, undefined],
])('of %s the tab shows %s', async (_, reply, shown) => {
  setActivePinia(createPinia())
  setStorage('token', 'token')
  const asked = answer(auctionApi.getMarginBalance, reply)
  const { deposit, load } = useOwnAccount()
  load()
  await vi.waitFor(() => expect(asked).toHaveLength(1))
  await new Promise((resolve) => void setTimeout(resolve))
  expect(deposit.value && formatThousands(deposit.value)).toBe(shown)
})
