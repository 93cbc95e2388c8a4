import { answer, fail, state } from './answer'

// Where payments end that the wallet does not make: at the payment app that the phone plays, or on the bank's page.

const bills = state(() => new Map<string, () => void>())

/** The address to pay an order at; `settle` runs once, when that has happened. `redirectUrl`: where the bank then leads. */
export function openBill(origin: string, orderNo: string, settle: () => void, redirectUrl = ''): string {
  bills.set(orderNo, settle)
  return `${origin}/sandbox/pay?order=${orderNo}${redirectUrl && `&back=${encodeURIComponent(redirectUrl)}`}`
}

answer({ method: 'POST', path: '/sandbox/pay' }, ({ params: { order = '' } }) => {
  const settle = bills.get(order) ?? fail(500, '订单不存在')
  // Paying again changes nothing.
  bills.set(order, () => {})
  settle()
})
