import { toast } from '@/platform/dialogs'
import { dropFiles } from '@/platform/keptFiles'
import type { Moves } from '@/platform/pages'
import { removeStorage } from '@/platform/storage'
import { isUnanswered } from '@/serve/operation'
import { userApi, userLogout } from '@/serve/user'
import { signInKeys } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { resetAccount } from './account'
// Hears of the reset, and ends the chats.
import './chat'

/** Leaves the app to the next person. With the code that came by SMS, the account itself ends. */
export const signOut = createSingleFlight(async (page: Moves, smsCode?: string) => {
  const reply = await (smsCode === undefined ? userLogout() : userApi.cancelUser({ smsCode }))
  if (isUnanswered(reply)) {
    toast('网络异常，请重试')
    // It may have happened all the same: then the backend refuses this, which ends the sign-in here too.
    await userApi.getUserInfo()
  }
  if (reply?.resultCode !== 200) return
  for (const key of signInKeys) removeStorage(key)
  resetAccount()
  void dropFiles(() => true)
  toast(smsCode === undefined ? reply.message : '注销成功', { icon: 'success' })
  await page.relaunch(smsCode === undefined ? '/pages/appHome/index' : '/pages/login/index')
})
