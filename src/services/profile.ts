import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { userApi, type ProfileUpdate } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { loadSignedInUser } from './signIn'

/** Reloads the user's own profile. Returns false after a failure, and shows a toast. */
export async function loadProfile(): Promise<boolean> {
  const code = await loadSignedInUser()
  if (code === undefined) toast('网络异常，请重试')
  return code === 200
}

/**
 * Whether the user has set a password for gifts. Another phone may have set it, so a missing one is checked at the backend.
 * Returns undefined after a failure.
 */
export async function hasGiftPassword(): Promise<boolean | undefined> {
  const isSet = () => Boolean(useUserStore().userConfig.isSettingGiftPwd)
  return isSet() || ((await loadProfile()) ? isSet() : undefined)
}

/** Saves changes to the user's public profile, then reloads the signed-in user's record. */
export async function changeProfile(userParam: ProfileUpdate['userParam']) {
  const reply = await userApi.userInfoUpdateProfile({ userParam })
  if (reply?.resultCode !== 200) return reply
  // The request client hides its indicator after each request, but the page still waits for this one.
  showLoading()
  await loadSignedInUser().finally(hideLoading)
  return reply
}
