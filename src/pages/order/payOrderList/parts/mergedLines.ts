import { addDecimal } from '@/utils/money'
import type { AmountLine } from '@/components/order/orderAmounts'
import { deduction, deductionLines, inYuan, voucherTotal } from '@/components/payment/payLines'
import { DeliveryType, type FeeDetail } from '@/serve/order'

const prepaid: readonly DeliveryType[] = [DeliveryType.prepaidLand, DeliveryType.prepaidAir]

/** Returns one line for each warehouse if the fees are listed separately, else one line for all. */
function postage({ shipFee = 0, shipFeeDetail }: FeeDetail): AmountLine[] {
  const parcels = shipFeeDetail ?? []
  const total = parcels.reduce((sum, { shipFeeFen }) => addDecimal(sum, shipFeeFen), 0)
  if (total > 0)
    return parcels.map(({ wareconfigName = '', shipFeeFen }) => ({ label: `${wareconfigName}-邮费`, amount: inYuan(shipFeeFen) }))
  return shipFee > 0 ? [{ label: '邮费', amount: inYuan(shipFee) }] : []
}

/** The lines of the common bill for several orders. */
export function mergedLines(
  fees: FeeDetail | undefined,
  delivery: DeliveryType,
  { withVouchers }: { withVouchers: boolean },
): AmountLine[] {
  if (!fees) return []
  const vouchers = withVouchers ? voucherTotal(Object.values(fees.couponUseInfo ?? {}).flat()) : 0
  return [
    ...(prepaid.includes(delivery) ? postage(fees) : []),
    ...deductionLines(fees),
    ...(vouchers > 0 ? [deduction('总抵扣', vouchers)] : []),
  ]
}
