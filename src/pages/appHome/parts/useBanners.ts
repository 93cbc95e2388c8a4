import { ref, shallowRef } from 'vue'
import { homeApi, type SystemBanner } from '@/serve/home'

let asked: ReturnType<typeof homeApi.getBanner> | undefined

/** While the app is still put together: the first banner is the largest thing on its first page. */
export const askForBanners = () => void (asked = homeApi.getBanner())

export function useBanners() {
  const banners = shallowRef<SystemBanner[]>([])
  /** False until the backend has answered. */
  const answered = ref(false)

  async function load() {
    const reply = await (asked ?? homeApi.getBanner())
    asked = undefined
    if (reply?.resultCode !== 200) return
    banners.value = reply.data?.systemBanner ?? banners.value
    answered.value = true
  }

  return { banners, answered, load }
}
