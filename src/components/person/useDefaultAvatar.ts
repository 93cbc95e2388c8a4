import { ref } from 'vue'
import { usePage } from '@/platform/pages'
import { currentUserId } from '@/utils/account'

/** One of six pictures for people without their own, always the same for the same person. */
export const getDefaultAvatar = (userId: unknown) => `/static/image/avater${(Math.abs(Math.trunc(Number(userId))) % 6 || 0) + 1}.png`

/** `defaultAvater` is the signed-in user's, also after another one has signed in. */
export function useDefaultAvatar() {
  const defaultAvater = ref(getDefaultAvatar(currentUserId()))
  usePage().onShow(() => (defaultAvater.value = getDefaultAvatar(currentUserId())))
  return { defaultAvater, getImg: getDefaultAvatar }
}
