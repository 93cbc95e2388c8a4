import { toast } from '@/platform/dialogs'
import { dropFiles } from '@/platform/keptFiles'
import type { Moves } from '@/platform/pages'
import { removeStorage } from '@/platform/storage'
import { isUnanswered } from '@/serve/operation'
import { userApi, userLogout } from '@/serve/user'
import { signInKeys } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { resetAccount } from './account'
// Listens to `accountReset` and stops the chats.
import './chat'

/** Signs out. With an SMS code, deletes the account. */
export const signOut = createSingleFlight(async (page: Moves, smsCode?: string) => {
  const reply = await (smsCode === undefined ? userLogout() : userApi.cancelUser({ smsCode }))
  if (isUnanswered(reply)) {
    toast('网络异常，请重试')
    // If the sign-out has succeeded, the backend rejects this request, and the request client then signs out on this phone too.
    await userApi.getUserInfo()
  }
  if (reply?.resultCode !== 200) return
  for (const key of signInKeys) removeStorage(key)
  resetAccount()
  void dropFiles(() => true)
  toast(smsCode === undefined ? reply.message : '注销成功', { icon: 'success' })
  await page.relaunch(smsCode === undefined ? '/pages/appHome/index' : '/pages/login/index')
})
