/*
 * Checks that accepting a shown plan creates an order only while the backend still holds the same
 * terms. Each test prepares the answers to the load and the order request, then calls `agree`; the
 * mocks in `told` record the outcome.
 */
import { expect, test, vi } from 'vitest'
import { orderApi } from '@/serve/order'
import { answer, fail, noReply } from '@/test-answers'
import { createAgreement } from './planRequests'
import { emptyPlan, readPlan } from './tradePlan'

/**
 * Stands for a backend record, so 1234 is fen; `readPlan` makes it 12.34 yuan.
 */
const info = { ...emptyPlan(), negociationId: 7, status: 1, buyerPay: 1234 }
const prepare = () => {
  const told = { done: vi.fn(), onUntradable: vi.fn(), changed: vi.fn() }
  return { told, agree: createAgreement({ peer: () => 6, ...told }) }
}

test('a plan that has changed since it was shown is not accepted', async () => {
  const { told, agree } = prepare()
  const shown = readPlan(info)
  const sent = answer(orderApi.submitOrder, { orderNo: 'CK1' })
  // 9900 fen is read as 99 yuan instead of the 12.34 shown, so `changed` gets the new plan and no
  // order is sent.
  answer(orderApi.getCardBargainDetail, { ...info, buyerPay: 9900 })
  if (shown) await agree(shown)
  expect(sent).toEqual([])
  expect(told.changed).toHaveBeenCalledWith(expect.objectContaining({ buyerPay: 99 }))
  answer(orderApi.getCardBargainDetail, info)
  if (shown) await agree(shown)
  expect(sent).toEqual([{ negociationId: 7 }])
  expect(told.done).toHaveBeenCalledWith('CK1', shown)
})

test.each([
  ['withdrawn', fail(500, '没有交易方案')],
  ['not loaded', noReply],
])('a plan that is %s is not accepted', async (_, reply) => {
  const { told, agree } = prepare()
  const sent = answer(orderApi.submitOrder, { orderNo: 'CK1' })
  // A refusal is read as no plan, a missing reply as unknown. Neither may lead to an order.
  answer(orderApi.getCardBargainDetail, reply)
  const shown = readPlan(info)
  if (shown) await agree(shown)
  expect([sent, told.done.mock.calls]).toEqual([[], []])
})

test('the ids of cards that can no longer be traded are read from the response', async () => {
  const { told, agree } = prepare()
  answer(orderApi.getCardBargainDetail, info)
  answer(orderApi.submitOrder, fail(801, '101,102'))
  const shown = readPlan(info)
  if (shown) await agree(shown)
  expect(told.onUntradable).toHaveBeenCalledWith(['101', '102'])
})
