/*
 * Checks that `useGiftClaims` asks the backend once for each order number, and that a claim
 * without a response is settled by looking at the gift list.
 */
import { expect, test } from 'vitest'
import { orderApi } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { useGiftClaims } from './useGiftClaims'

test('each gift is claimed once', async () => {
  const asked: string[] = []
  answer(orderApi.receiveFromCard, ({ orderNo }: { orderNo: string }) => void asked.push(orderNo))
  const gifts = useGiftClaims()
  const first = gifts.claim({ orderNo: '1' })
  // Repeats the claim while the first is still running; the later repeat comes after it has
  // finished. Neither may add a second '1' to `asked`.
  const again = gifts.claim({ orderNo: '1' })
  const second = gifts.claim({ orderNo: '2' })
  expect(gifts.title).toBe('领取中...')
  await Promise.all([first, again, second])
  await gifts.claim({ orderNo: '1' })
  expect([gifts.title, gifts.isClaimed, asked]).toEqual(['领取成功', true, ['1', '2']])
})

test('after a lost response, a gift found in the warehouse counts as claimed', async () => {
  answer(orderApi.receiveFromCard, noReply)
  answer(orderApi.giftCardList, { list: [{ authenticNumber: 7001, title: '', orderStatus: 1 }] })
  const gifts = useGiftClaims()
  // The text '7001' must match the number 7001 in the list.
  await gifts.claim({ orderNo: '3', authenticNumber: '7001' })
  expect(gifts.title).toBe('领取成功')
})
