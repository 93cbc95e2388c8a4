import type { startChoice } from '@/components/order/deliveryChoice'
import type { ChosenVoucher } from '@/components/order/vouchers'
import { usePage } from '@/platform/pages'
import type { DeliveryType, PayChannel } from '@/serve/order'

interface PayChoices {
  channel?: PayChannel
  /** Of the platform's own auctions. */
  official?: typeof startChoice
  /** Of all other orders. */
  delivery?: DeliveryType
  /** By order number. */
  vouchers?: Readonly<Record<string, readonly ChosenVoucher[]>>
}

/** Keeps what the payer has chosen on the page: a bank's page takes the app's place, and the app starts anew after it. */
export function usePayChoices() {
  const page = usePage()
  const kept = () => (page.query.choices ?? {}) as PayChoices
  return { kept, keep: (choices: PayChoices) => page.keep({ choices: { ...kept(), ...choices } }) }
}
