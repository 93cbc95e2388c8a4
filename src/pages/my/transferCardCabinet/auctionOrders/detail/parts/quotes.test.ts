/*
 * Covers the labels and buttons for each order status, the summary of selected cards, and the
 * check for changed quotes before acceptance. The last test runs the whole `useReAuctionOrder`
 * against a list of two pages whose data changes between loading and agreeing.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { orderApi, type ReAuctionCard } from '@/serve/order'
import { answer } from '@/test-answers'
import { footOf, summarize, labelsOf } from './quotes'
import { useReAuctionOrder } from './useReAuctionOrder'

vi.mock('@/platform/pages', async (load) => ({ ...(await load<object>()), usePage: () => ({ onTop: { value: true } }) }))

// The last two columns are the foot without and with card selection in progress; only status 1
// tells them apart. Status 9 stands for an unknown one, which must give an empty title instead of
// an error.
test.each([
  [0, '等待审核', undefined, 'reviewed', 'reviewed'],
  [1, '等待确认预付报价', '总报价', 'quoted', 'choosing'],
  [2, '已取消', undefined, 'none', 'none'],
  [3, '等待打款', '打款金额', 'service', 'service'],
  [4, '已打款', '打款金额', 'service', 'service'],
  [9, '', undefined, 'none', 'none'],
])('an order with status %i shows "%s"', (status, title, total, foot, footWhileChoosing) => {
  expect([labelsOf(status).title, labelsOf(status).total, footOf(status, false), footOf(status, true)]).toEqual([
    title,
    total,
    foot,
    footWhileChoosing,
  ])
})

test('summarize adds up prices exactly, and returns ids as numbers', () => {
  const cards = [
    { authenticNumber: '90610001', title: '', tsPrice: 100.1 },
    { authenticNumber: 90610002, title: '', tsPrice: '50.2' },
  ]
  expect(summarize(cards)).toEqual({ count: 2, total: '150.30', authenticNumber: [90610001, 90610002] })
})

test('a quote changed on a later page of the order is shown before it can be accepted', async () => {
  const cards = Array.from({ length: 12 }, (_, id): ReAuctionCard => ({ authenticNumber: id + 1, title: '', tsPrice: 100 }))
  // Page 1 holds cards 1 to 10 and page 2 holds 11 and 12.
  answer(orderApi.wareReAuctionDetail, ({ pageNumber }) => ({ list: cards.slice(pageNumber * 10 - 10, pageNumber * 10) }))
  const submitted = answer(orderApi.wareReAuctionSubmit)
  const order = effectScope().run(() => useReAuctionOrder('SP1'))
  await vi.waitFor(() => expect(order?.list.state).toBe('idle'))
  await order?.list.loadMore()
  order?.selection.toggleAll()
  order?.list.setVisibleRange?.(0, 3)
  // Card 12 drops from 100 to 1, so the total goes from 1,200 to 11 × 100 + 1 = 1,101 and nothing
  // may be submitted.
  cards[11] = { authenticNumber: 12, title: '', tsPrice: 1 }
  await order?.agree()
  expect([order?.summary.total, submitted]).toEqual(['1,101.00', []])
})
