import { computed, ref, watch } from 'vue'
import {
  deliveryCode,
  isShippedFree,
  paidDelivery,
  payerOptions,
  speedOptions,
  startChoice,
  type Payer,
  type Speed,
} from '@/components/order/deliveryChoice'
import { confirm } from '@/platform/dialogs'
import type { OrderInfo } from '@/serve/order'
import { useUserStore } from '@/store/user'
import type { DeliveryRow } from './DeliveryCard.vue'
import type { Fees } from './useFees'
import { usePayChoices } from './usePayChoices'

/** The choice of delivery for the platform's own auctions. Each choice has its own fees. */
export function useOfficialDelivery(orders: () => readonly OrderInfo[], fees: Fees) {
  const user = useUserStore()
  const choices = usePayChoices()
  const choice = ref({ ...startChoice, ...choices.kept().official })

  const total = computed(() => orders().reduce((sum, { buyerPay }) => sum + Number(buyerPay), 0))
  /**
   * Whether shipping is free. After the user has chosen "包邮" or "到付", the answer no longer depends on the fees: the next ones can
   * have another threshold, or fail to load.
   */
  const isFree = computed<boolean>((before = false) => {
    const { payer } = choice.value
    if (payer === 'free' || payer === 'receiver') return payer === 'free'
    if (!fees.detail) return before
    return isShippedFree(total.value, fees.detail, user.appKVConfig.min_no_ship_fee_order_amount)
  })

  // Without one of the orders, shipping may no longer be free: let the fees decide again. Synchronous, because they are requested next.
  watch(
    total,
    (now, before) => {
      if (choice.value.payer !== 'free' || now >= before) return
      choice.value.payer = startChoice.payer
      choices.keep({ official: { ...choice.value } })
    },
    { flush: 'sync' },
  )

  async function choosePayer(payer: Payer) {
    const strict = orders().filter(({ warehouse }) => warehouse?.defaultFlag === 0)
    const names = [...new Set(strict.map(({ warehouse }) => warehouse?.warehouseName))]
    if (payer === 'stored' && names.length > 0) {
      void confirm({ title: '温馨提示', content: `很抱歉，由于订单包含${names.join(',')}卡片，暂不支持寄存中转仓`, showCancel: false })
      return
    }
    choice.value.payer = payer
    choices.keep({ official: { ...choice.value } })
    await fees.compute()
  }

  async function chooseSpeed(speed: Speed) {
    choice.value.speed = speed
    choices.keep({ official: { ...choice.value } })
    await fees.compute()
  }

  return {
    /** The delivery type for requesting fees. */
    code: computed(() => deliveryCode(choice.value)),
    /** The delivery type for the payment. */
    paidCode: computed(() => (fees.detail ? paidDelivery(choice.value, fees.detail) : deliveryCode(choice.value))),
    rows: computed((): DeliveryRow[] => {
      const { payer, speed } = choice.value
      const first = {
        label: '发货方式',
        options: payerOptions(isFree.value),
        chosen: isFree.value && payer === 'sender' ? 'free' : payer,
        choose: choosePayer,
      }
      const second = { label: '快递邮寄方式', options: speedOptions, chosen: speed, choose: chooseSpeed }
      return isFree.value || payer === 'stored' ? [first] : [first, second]
    }),
  }
}
