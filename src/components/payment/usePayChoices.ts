import type { startChoice } from '@/components/order/deliveryChoice'
import type { ChosenVoucher } from '@/components/order/vouchers'
import { usePage } from '@/platform/pages'
import type { DeliveryType, PayChannel } from '@/serve/order'

interface PayChoices {
  channel?: PayChannel
  /** For the platform's own auctions. */
  official?: typeof startChoice
  /** For all other orders. */
  delivery?: DeliveryType
  /** By order number. */
  vouchers?: Readonly<Record<string, readonly ChosenVoucher[]>>
}

/** Keeps the payer's choices in the page's query. A bank's page replaces the app, which restarts afterwards. */
export function usePayChoices() {
  const page = usePage()
  const kept = () => (page.query.choices ?? {}) as PayChoices
  return { kept, keep: (choices: PayChoices) => page.keep({ choices: { ...kept(), ...choices } }) }
}
