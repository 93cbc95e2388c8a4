import { computed, reactive, ref } from 'vue'
import type { GiftCardInfo } from '@/components/chat/card/serverCard'
import { orderApi } from '@/serve/order'
import { readJson } from '@/utils/query'

type ClaimState = 'running' | 'claimed' | 'failed'
const titles: Record<ClaimState, string> = { running: '领取中...', claimed: '领取成功', failed: '领取失败' }

/** By order number: what became of a gift is known in the next chat, too. */
const claims = reactive(new Map<string, ClaimState>())

/** Takes gifts that others sent. Each is claimed once, whatever is tapped meanwhile. */
export function useGiftClaims() {
  const gift = ref<GiftCardInfo>()
  const shown = ref(false)
  const state = computed(() => claims.get(gift.value?.orderNo ?? '') ?? 'failed')

  async function claim(text: string) {
    const given = readJson<GiftCardInfo | null>(text)
    if (!given) return
    gift.value = given
    shown.value = true
    const { orderNo } = given
    const known = orderNo && claims.get(orderNo)
    if (!orderNo || known === 'running' || known === 'claimed') return
    claims.set(orderNo, 'running')
    const reply = await orderApi.receiveFromCard({ orderNo })
    claims.set(orderNo, reply?.resultCode === 200 ? 'claimed' : 'failed')
  }

  return reactive({ gift, shown, isClaimed: computed(() => state.value === 'claimed'), title: computed(() => titles[state.value]), claim })
}
