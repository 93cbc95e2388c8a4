/*
 * Checks how a chat's trade plan copes with responses that arrive after the plan has moved on.
 * `prepare` stores user 5 as the current user and starts `useTradePlan` for a chat with user 6;
 * the tests then swap the backend's answers between calls to play the other side's steps. The
 * mocked page records what is opened and tells whether the chat is on top.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { orderApi, type NegociationInfo } from '@/serve/order'
import { answer } from '@/test-answers'
import { emptyPlan } from './tradePlan'
import { useTradePlan } from './useTradePlan'

/**
 * Vitest moves `vi.mock` above the imports, so the values that its factory uses must be hoisted as
 * well.
 */
const { open, onTop } = vi.hoisted(() => ({ open: vi.fn(), onTop: { value: true } }))
vi.mock('@/platform/pages', async (original) => ({ ...(await original<object>()), usePage: () => ({ open, onUnload: () => {}, onTop }) }))

const [me, peer] = [5, 6]
const plan = { ...emptyPlan(), negociationId: 7, status: 1, buyerId: me, sellerId: peer, bidUserId: peer, buyerPay: 1234 }

function prepare() {
  setStorage('token', 'token')
  // `useTradePlan` reads the user id once, when it is called, so the id has to be stored before.
  setStorage('userId', me)
  const scope = effectScope()
  const trade = scope.run(() => useTradePlan(String(peer)))
  if (!trade) throw new Error('no trade')
  return { trade, scope }
}

test('a late response to the own proposal does not replace a newer plan of the other side', async () => {
  const { trade, scope } = prepare()
  const replies: ((info: NegociationInfo) => void)[] = []
  answer(orderApi.postNegociation, () => new Promise<NegociationInfo>((resolve) => void replies.push(resolve)))
  // Id 0 means no plan, so `buyAtOnce` proposes without asking first.
  answer(orderApi.getCardBargainDetail, emptyPlan())
  void trade.buyAtOnce([], true)
  await vi.waitFor(() => expect(replies).toHaveLength(1))
  const asked = answer(orderApi.getCardBargainDetail, { ...plan, buyerPay: 9900 })
  await trade.refresh()
  // The refresh has raised `planVersion` since the proposal, so this reply only triggers another
  // load, the second in `asked`.
  for (const reply of replies) reply({ ...plan, bidUserId: me })
  await vi.waitFor(() => expect(asked).toHaveLength(2))
  expect([trade.plan?.buyerPay, trade.state]).toEqual([99, 'pay'])
  scope.stop()
})

test('accepting a plan opens the payment, even when the chat drops the plan before the response', async () => {
  const { trade, scope } = prepare()
  answer(orderApi.getCardBargainDetail, plan)
  await trade.refresh()
  answer(orderApi.submitOrder, async () => {
    // Status 2 is no longer a proposal, so this refresh clears the plan. The payment still opens
    // because `done` gets the accepted plan with its 12.34 yuan.
    answer(orderApi.getCardBargainDetail, { ...plan, status: 2 })
    await trade.refresh()
    return { orderNo: 'CK1' }
  })
  await trade.act()
  expect(open).toHaveBeenCalledWith('/pages/order/creatOrder/index', { orderNo: 'CK1' })
  scope.stop()
})

test('a user who has left the chat is told about the unpaid order', async () => {
  const { trade, scope } = prepare()
  answer(orderApi.getCardBargainDetail, plan)
  await trade.refresh()
  answer(orderApi.submitOrder, () => {
    onTop.value = false
    return { orderNo: 'CK1' }
  })
  open.mockClear()
  await trade.act()
  // Restored before the check, so that a failure here doesn't affect later tests.
  onTop.value = true
  expect([open.mock.calls, dialogs.questions.map(({ content }) => content)]).toEqual([[], ['订单 CK1 已生成，请及时支付']])
  dialogs.questions[0]?.answer(false)
  scope.stop()
})

test.each([
  ['is partly paid', 3, true],
  ['is sold', 5, false],
])('after the editor made an order that %s (status %i), the bar keeps the plan: %s', async (_, status, stays) => {
  const { trade, scope } = prepare()
  answer(orderApi.getCardBargainDetail, plan)
  await trade.refresh()
  answer(orderApi.getCardBargainDetail, { ...plan, status, orderNo: 'CK1' })
  // `paying` keeps a plan up to status 4, so 3 stays and 5 is dropped. Status 3 is past the
  // proposal, so it can't be withdrawn either.
  await trade.refresh({ paying: true })
  expect([trade.plan !== undefined, trade.canWithdraw]).toEqual([stays, false])
  scope.stop()
})
