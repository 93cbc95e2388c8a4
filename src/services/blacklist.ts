import { toast } from '@/platform/dialogs'
import { userApi } from '@/serve/user'
import { createPlainSwitch } from './createSwitch'

const block = createPlainSwitch((toUserId, black) => userApi.blackTargetUser({ black, toUserId }))

/** Nothing more is heard of somebody, or it is again. The chat's blacklist follows. */
export async function switchBlacklist(userId: number, black: boolean) {
  const state = await block(userId, black)
  if (state) toast(state.isOn ? '已加入黑名单' : '已移除黑名单', { icon: 'success' })
}
