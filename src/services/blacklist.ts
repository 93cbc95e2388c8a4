import { toast } from '@/platform/dialogs'
import { userApi } from '@/serve/user'
import { createPlainSwitch } from './createSwitch'

const block = createPlainSwitch((toUserId, black) => userApi.blackTargetUser({ black, toUserId }))

/** Blocks or unblocks a user. The backend updates the chat service's blacklist too. */
export async function switchBlacklist(userId: number, black: boolean) {
  const state = await block(userId, black)
  if (state) toast(state.isOn ? '已加入黑名单' : '已移除黑名单', { icon: 'success' })
}
