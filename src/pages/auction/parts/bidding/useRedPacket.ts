import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import type { LiveAuction } from '@/components/auction/useLiveAuction'
import { auctionApi } from '@/serve/auction'
import { useUserStore } from '@/store/user'
import { centsToYuan } from '@/utils/money'

const animationMs = 1500

/** An auction's red packet, which is drawn after a bid. */
export function useRedPacket(live: LiveAuction) {
  const store = useUserStore()
  /** In yuan; undefined before the draw. */
  const drawn = ref<string>()
  /** The amount shown during the draw's animation, and its scale. */
  const rolling = ref('')
  const scale = ref(1)
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(
    () => live.detail?.redpackAmount,
    (amount) => {
      if (amount !== undefined) drawn.value = centsToYuan(amount)
    },
    { immediate: true },
  )

  /** Empty: no red packet. "?": not drawn yet. Otherwise the amount in yuan. */
  const bag = computed(() => (store.showRedPack && !live.clock.isOver && live.detail?.auctionActivity?.length ? (drawn.value ?? '?') : ''))

  function roll(amount: string) {
    const largest = (live.detail?.auctionActivity?.[0]?.limitBig ?? 10_000) / 100
    const start = performance.now()
    const step = () => {
      const progress = (performance.now() - start) / animationMs
      if (progress < 1) {
        rolling.value = String(Math.round(Math.random() * largest))
        scale.value = 1 + 0.1 * Math.sin(4 * Math.PI * progress)
        timer = setTimeout(step, 300 * progress ** 2)
        return
      }
      rolling.value = amount
      drawn.value = amount
      scale.value = 1.5
      timer = setTimeout(() => {
        scale.value = 1
        rolling.value = ''
      }, 300)
    }
    step()
  }

  /** Called after each accepted bid. */
  async function draw() {
    const auctionItemId = live.detail?.auctionItemId
    if (!auctionItemId || !store.showRedPack || rolling.value || (bag.value !== '?' && !store.canGetRedPackAgain)) return
    const reply = await auctionApi.getAuctionRedpack({ auctionItemId })
    if (reply?.resultCode === 200 && reply.data?.amount !== undefined) roll(centsToYuan(reply.data.amount))
  }

  onScopeDispose(() => clearTimeout(timer))

  return reactive({ bag, rolling, scale, draw })
}
