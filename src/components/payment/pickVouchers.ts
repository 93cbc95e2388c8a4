import { hasSurplus, isStillValid, type ChosenVoucher } from '@/components/order/vouchers'
import { confirm } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import type { OrderInfo } from '@/serve/order'

/** The ids of valid vouchers, for the payment request. */
export const voucherIds = (chosen: readonly ChosenVoucher[]) =>
  chosen
    .filter(({ couponId, amount, expireDate }) => couponId && amount && isStillValid(expireDate))
    .map(({ couponId }) => Number(couponId))

interface VoucherChoice {
  order: OrderInfo
  chosen: readonly ChosenVoucher[]
  /** Voucher ids used by other orders of the same payment. */
  taken?: readonly number[]
  /**
   * The fees could not be calculated with the chosen vouchers. Start with an empty selection: a used voucher is no longer listed, so
   * the user couldn't deselect it.
   */
  refused: boolean
  /** The amount that vouchers can cover, in fen. */
  payable: number
  choose: (vouchers: readonly ChosenVoucher[]) => unknown
}

/** Opens the selection of vouchers for an order. Asks for confirmation when some are superfluous. */
export const pickVouchers = (page: Moves, { order, chosen, taken, refused, payable, choose }: VoucherChoice) =>
  page.open(
    '/pages/my/discountCoupon/index',
    {
      orderSellType: order.sellType,
      orderPay: order.buyerPay,
      orderNo: order.orderNo,
      orderId: order.orderId,
      selCoupons: refused ? [] : chosen,
      cannotSelCouponsIds: taken,
    },
    {
      events: {
        async selCoupons(vouchers) {
          const byWorth = [...vouchers].sort((a, b) => b.amount - a.amount)
          const isKept = !hasSurplus(byWorth, payable) || (await confirm({ content: '确定使用多余的红包吗？', cancelText: '重新选择' }))
          await choose(isKept ? byWorth : [])
        },
      },
    },
  )
