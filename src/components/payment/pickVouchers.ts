import { hasSurplus, isStillValid, type ChosenVoucher } from '@/components/order/vouchers'
import { confirm } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import type { OrderInfo } from '@/serve/order'

/** Ids to send with an order. */
export const voucherIds = (chosen: readonly ChosenVoucher[]) =>
  chosen
    .filter(({ couponId, amount, expireDate }) => couponId && amount && isStillValid(expireDate))
    .map(({ couponId }) => Number(couponId))

interface VoucherChoice {
  order: OrderInfo
  chosen: readonly ChosenVoucher[]
  /** Ids that other orders of the same payment have taken. */
  taken?: readonly number[]
  /** With them there is no price: one may have been used elsewhere. It is offered no more, and could not be unticked. */
  refused: boolean
  /** Fen that vouchers can still cover. */
  payable: number
  choose: (vouchers: readonly ChosenVoucher[]) => unknown
}

/** Lets the user choose vouchers for an order, and asks when there are more than it needs. */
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
