/*
 * Holds what the payer can choose for one order and passes changes on to the fees, the backend and
 * the kept choices. start sets the first values when an order is shown; later changes come through
 * the delivery rows, the address picker and the voucher picker. Official auctions get their
 * delivery from useOfficialDelivery and all others from plainDelivery, a difference that the
 * returned delivery and paidDelivery hide. Delivery of those other orders and vouchers are kept on
 * each change, so that start can restore them.
 */
import { computed, ref, shallowRef } from 'vue'
import { deliveryOptions } from '@/components/order/deliveryChoice'
import { isAuction, isExchange, isOffer, isOfficial, readAddress, readCoupons, readOrderData } from '@/components/order/readOrder'
import { storedVouchers, type ChosenVoucher } from '@/components/order/vouchers'
import type { DeliveryRow } from '@/components/payment/DeliveryCard.vue'
import { redPacketTotal } from '@/components/payment/payLines'
import { pickVouchers, voucherIds } from '@/components/payment/pickVouchers'
import type { Fees } from '@/components/payment/useFees'
import { useOfficialDelivery } from '@/components/payment/useOfficialDelivery'
import type { OrderRecord } from '@/components/payment/useOrderRecord'
import { usePayAddress } from '@/components/payment/usePayAddress'
import { usePayChoices } from '@/components/payment/usePayChoices'
import { usePage } from '@/platform/pages'
import { DeliveryType, orderApi, type OrderInfo } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { ownPay } from './orderLines'

interface Options {
  fees: Fees
  /**
   * A function, so that the side is read when the vouchers are opened and not during setup, when
   * the order may not be loaded yet.
   */
  isBuyer: () => boolean
  /** Reloads the order and its fees. */
  refresh: () => Promise<void>
}

/** The payer's choices for an order: delivery, address and vouchers. */
export function useOrderChoices({ orderNo, order }: OrderRecord, { fees, isBuyer, refresh }: Options) {
  const page = usePage<'/pages/order/creatOrder/index'>()
  const choices = usePayChoices()

  // Delivery

  const isOfficialAuction = computed(() => order.value !== undefined && isAuction(order.value) && isOfficial(order.value))
  const official = useOfficialDelivery(() => (order.value ? [order.value] : []), fees)
  /** The delivery of all orders except the platform's own auctions. */
  const plainDelivery = ref<DeliveryType>(DeliveryType.mail)

  // There are no rows before the order is loaded, for an official auction with a subType, or when
  // the order has no delivery options.
  const deliveryRows = computed((): readonly DeliveryRow[] => {
    if (!order.value) return []
    if (isOfficialAuction.value) return order.value.subType ? [] : official.rows.value
    const options = deliveryOptions(order.value)
    const choose = (code: DeliveryType) => {
      plainDelivery.value = code
      choices.keep({ delivery: code })
    }
    return options.length > 0 ? [{ label: '发货方式', options, chosen: plainDelivery.value, choose }] : []
  })

  // Address

  const address = usePayAddress({
    // A planned order has no number until just before its payment, so the query says isPrePay
    // instead. As a function, it picks up the number once there is one.
    query: () => (orderNo.value ? { orderNo: orderNo.value } : { isPrePay: true }),
    picked: saveAddress,
  })

  /** For a won auction, the backend stores the selected address in the order. */
  async function saveAddress({ addressId }: ShippingAddress) {
    if (!order.value || !isAuction(order.value)) return
    const reply = await orderApi.postChgAddressCard({ addressId, orderNo: orderNo.value })
    // Only a success reloads the order. After a 500 the user can edit the address; other replies
    // change nothing here.
    if (reply?.resultCode === 200) await refresh()
    else if (reply?.resultCode === 500) await completeAddress(reply.message)
  }

  /** Offers to edit an address that the backend has refused. Until then, the page shows the order's own address. */
  async function completeAddress(message?: string) {
    if (await address.complete(message)) await takeOrderAddress()
  }

  // An exchange skips the buyer's address in the order and takes the default, as does an order
  // without a readable address.
  async function takeOrderAddress() {
    const orderAddress = order.value && !isExchange(order.value) ? readAddress(readOrderData(order.value).buyerAddressJson) : undefined
    if (orderAddress) address.address.value = orderAddress
    else await address.takeDefault()
  }

  // Vouchers

  const vouchers = shallowRef<readonly ChosenVoucher[]>([])

  // Vouchers are kept under their order number, so those of one order are not restored for
  // another.
  function takeVouchers(chosen: readonly ChosenVoucher[]) {
    vouchers.value = chosen
    choices.keep({ vouchers: { [orderNo.value]: chosen } })
  }

  // The payable amount is the payer's share less the red packets, but at least 0: 6000 fen with
  // packets of 5100 leaves 900, with 7000 it leaves 0. Until fee details exist, the packets are
  // read from the order.
  const chooseVouchers = () =>
    order.value &&
    pickVouchers(page, {
      order: order.value,
      chosen: vouchers.value,
      refused: fees.state === 'failed',
      payable: Math.max(
        0,
        ownPay(order.value, isBuyer()) -
          redPacketTotal(fees.detail ? fees.detail.coupon : readCoupons(readOrderData(order.value).buyerCoupons)),
      ),
      choose(chosen) {
        // The vouchers must be set before the fees are computed, because the fee request reads
        // their ids.
        takeVouchers(chosen)
        return fees.compute()
      },
    })

  return {
    isOfficialAuction,
    delivery: computed(() => (isOfficialAuction.value ? official.code.value : plainDelivery.value)),
    /** The delivery to send with the payment. */
    paidDelivery: computed(() => (isOfficialAuction.value ? official.paidCode.value : plainDelivery.value)),
    deliveryRows,
    address,
    completeAddress,
    voucherIds: () => voucherIds(vouchers.value),
    dropVouchers: () => takeVouchers([]),
    chooseVouchers,
    /** Restores the choices from before a reload, or else takes those of the order. Resolves when fees and address are loaded. */
    async start(record: OrderInfo) {
      const codes = deliveryOptions(record).map(([code]) => code)
      const savedChoices = choices.kept()
      // The kept code comes before the order's own, but either counts only if the order offers it.
      // With options 0 and 1, a kept 7 and an order code of 1, the result is 1. If neither fits,
      // the first option is used, and without options the order's own code.
      const wanted = [savedChoices.delivery, record.diliveryType].find((code) => code !== undefined && codes.includes(code))
      plainDelivery.value = wanted ?? codes[0] ?? record.diliveryType
      // An empty kept list is a choice too: the stored vouchers are used only if nothing was kept
      // for this order.
      if (!isOffer(record)) vouchers.value = savedChoices.vouchers?.[orderNo.value] ?? storedVouchers(record)
      const { addressId } = page.query
      // This comes after delivery and vouchers are set, because the fee request can send both. A
      // planned order without a number computes nothing here: its fees come with the plan, and
      // loading them can itself show a changed order, which calls start again.
      await Promise.all([orderNo.value && fees.compute(), addressId ? address.take(addressId) : takeOrderAddress()])
    },
  }
}
