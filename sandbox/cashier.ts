import { answer, fail, state } from './answer'

// Payments outside the wallet, in a simulated payment app or on a bank's page.

const bills = state(() => new Map<string, () => void>())

/** Returns the URL to pay an order. `settle` runs once, after the payment. `redirectUrl`: where the bank's page leads afterwards. */
export function openBill(origin: string, orderNo: string, settle: () => void, redirectUrl = ''): string {
  bills.set(orderNo, settle)
  return `${origin}/sandbox/pay?order=${orderNo}${redirectUrl && `&back=${encodeURIComponent(redirectUrl)}`}`
}

answer({ method: 'POST', path: '/sandbox/pay' }, ({ params: { order = '' } }) => {
  const settle = bills.get(order) ?? fail(500, '订单不存在')
  // A second payment has no effect.
  bills.set(order, () => {})
  settle()
})
