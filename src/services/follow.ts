import { userApi, type FollowState } from '@/serve/user'
import { createSwitch } from './createSwitch'

/** Follows somebody, or no longer. */
export const switchFollow = createSwitch<FollowState>({
  send: (followingUserID) => userApi.follow({ followingUserID }),
  async read(userId) {
    const reply = await userApi.getOtherUserInfo(userId)
    const { isFollow = false, follows = 0 } = reply?.data ?? {}
    return reply && { ...reply, data: { isFollow, follows } }
  },
})
