import { expect, test } from 'vitest'
import { footOf, summarize, labelsOf } from './quotes'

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
