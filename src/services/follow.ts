import { emit } from '@/platform/events'
import type { ApiResponse } from '@/serve/operation'
import { userApi, type FollowState } from '@/serve/user'
import { createSwitch } from './createSwitch'

/** Backends send 1 for true, and leave out what is 0 or false. */
const asState = (reply: ApiResponse<Partial<FollowState>> | undefined) =>
  reply && { ...reply, data: reply.data && { isFollow: Boolean(reply.data.isFollow), follows: Number(reply.data.follows ?? 0) } }

const follow = createSwitch<FollowState>({
  send: async (followingUserID) => asState(await userApi.follow({ followingUserID })),
  read: async (userId) => asState(await userApi.getOtherUserInfo(userId)),
  isOn: ({ isFollow }) => isFollow,
})

/** Follows somebody, or no longer. Lists under the page hear of it. */
export async function switchFollow(userId: number, on: boolean): Promise<FollowState | undefined> {
  const state = await follow(userId, on)
  if (state) emit('follow', { userId, ...state })
  return state
}
