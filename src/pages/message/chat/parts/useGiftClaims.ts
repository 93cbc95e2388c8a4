import { computed, reactive, ref } from 'vue'
import { isUnanswered } from '@/serve/operation'
import { GiftStatus, orderApi } from '@/serve/order'
import { checkOutcome } from '@/services/outcome'
import { currentUserId } from '@/utils/account'
import type { CardEntry } from '@/utils/cardData'

type ClaimState = 'running' | 'claimed' | 'failed' | 'unknown'
const titles: Record<ClaimState, string> = { running: '领取中...', claimed: '领取成功', failed: '领取失败', unknown: '领取结果待确认' }

/** By user id and order number. Shared by all chats, so that a gift keeps its state. */
const claims = reactive(new Map<string, ClaimState>())
const keyOf = (orderNo = '') => `${currentUserId()} ${orderNo}`

/** Whether the card is in the user's warehouse; undefined when the request fails. */
async function isTaken(authenticNumber: string | undefined): Promise<boolean | undefined> {
  const reply = await orderApi.giftCardList({ pageNumber: 1, page: 1, pageSize: 50, isReceive: 1 })
  if (reply?.resultCode !== 200) return undefined
  // The same card can be given several times: the newest gift counts.
  return reply.data?.list?.find((gift) => String(gift.authenticNumber) === authenticNumber)?.orderStatus === GiftStatus.accepted
}

/** Claims gifts from other people. Each gift is claimed only once, despite repeated taps. */
export function useGiftClaims() {
  const gift = ref<CardEntry>()
  const shown = ref(false)
  const state = computed(() => claims.get(keyOf(gift.value?.orderNo)) ?? 'failed')

  async function claim(given: CardEntry) {
    gift.value = given
    shown.value = true
    const { orderNo, authenticNumber } = given
    const key = keyOf(orderNo)
    const known = claims.get(key)
    if (!orderNo || known === 'running' || known === 'claimed') return
    claims.set(key, 'running')
    const lookUp = () => checkOutcome('领取', () => isTaken(authenticNumber))
    let taken = known === 'unknown' ? await lookUp() : false
    if (taken === false) {
      const reply = await orderApi.receiveFromCard({ orderNo })
      taken = isUnanswered(reply) ? await lookUp() : reply?.resultCode === 200
    }
    claims.set(key, taken === undefined ? 'unknown' : taken ? 'claimed' : 'failed')
  }

  return reactive({ gift, shown, isClaimed: computed(() => state.value === 'claimed'), title: computed(() => titles[state.value]), claim })
}
