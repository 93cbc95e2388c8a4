/*
 * Loads the banners on request; a failed load leaves the previous ones in place.
 */
import { ref, shallowRef } from 'vue'
import { homeApi, type SystemBanner } from '@/serve/home'

export function useBanners() {
  const banners = shallowRef<SystemBanner[]>([])
  /** False until the backend has answered. */
  const answered = ref(false)

  async function load() {
    const reply = await homeApi.getBanner()
    if (reply?.resultCode !== 200) return
    // A successful reply without a list keeps the old banners, but still counts as answered.
    banners.value = reply.data?.systemBanner ?? banners.value
    answered.value = true
  }

  return { banners, answered, load }
}
