import { hideLoading, showLoading } from '@/platform/dialogs'
import { userApi, type ProfileUpdate } from '@/serve/user'
import { loadSignedInUser } from './signIn'

/** Changes something that others see of the user. The app's own pages show it from then on, too. */
export async function changeProfile(userParam: ProfileUpdate['userParam']) {
  const reply = await userApi.userInfoUpdateProfile({ userParam })
  if (reply?.resultCode !== 200) return reply
  // The page waits for this too.
  showLoading()
  await loadSignedInUser().finally(hideLoading)
  return reply
}
