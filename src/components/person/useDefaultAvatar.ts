import { ref } from 'vue'
import { usePage } from '@/platform/pages'
import { currentUserId } from '@/utils/account'

/** One of six default pictures. The same person always gets the same one. */
export const getDefaultAvatar = (userId: unknown) => `/static/image/avater${(Math.abs(Math.trunc(Number(userId))) % 6 || 0) + 1}.png`

/** `defaultAvater` is the signed-in user's picture, updated when another account signs in. */
export function useDefaultAvatar() {
  const defaultAvater = ref(getDefaultAvatar(currentUserId()))
  usePage().onShow(() => (defaultAvater.value = getDefaultAvatar(currentUserId())))
  return { defaultAvater, getImg: getDefaultAvatar }
}
