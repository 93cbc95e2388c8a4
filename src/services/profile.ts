import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { userApi, type ProfileUpdate } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { loadSignedInUser } from './signIn'

/** Reads how the user is known to others now. False when that failed, which the user has been told. */
export async function loadProfile(): Promise<boolean> {
  const code = await loadSignedInUser()
  if (code === undefined) toast('网络异常，请重试')
  return code === 200
}

/** Whether there is a password for gifts: none is known until it was read, as another phone may have set it. Nothing when that failed. */
export async function hasGiftPassword(): Promise<boolean | undefined> {
  const isSet = () => Boolean(useUserStore().userConfig.isSettingGiftPwd)
  return isSet() || ((await loadProfile()) ? isSet() : undefined)
}

/** Changes something that others see of the user. The app's own pages show it from then on, too. */
export async function changeProfile(userParam: ProfileUpdate['userParam']) {
  const reply = await userApi.userInfoUpdateProfile({ userParam })
  if (reply?.resultCode !== 200) return reply
  // The page waits for this too.
  showLoading()
  await loadSignedInUser().finally(hideLoading)
  return reply
}
