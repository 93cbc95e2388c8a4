import { emit } from '@/platform/events'
import type { ApiResponse } from '@/serve/operation'
import { userApi, type FollowState } from '@/serve/user'
import { createSwitch } from './createSwitch'

/** Normalises the response: the backend may send 1 for true, and omits 0 and false. */
const asState = (reply: ApiResponse<Partial<FollowState>> | undefined) =>
  reply && { ...reply, data: reply.data && { isFollow: Boolean(reply.data.isFollow), follows: Number(reply.data.follows ?? 0) } }

const follow = createSwitch<FollowState>({
  send: async (followingUserID) => asState(await userApi.follow({ followingUserID })),
  read: async (userId) => asState(await userApi.getOtherUserInfo(userId)),
  isOn: ({ isFollow }) => isFollow,
})

/** Follows or unfollows a user. The `follow` event updates lists on the pages below. */
export async function switchFollow(userId: number, on: boolean): Promise<FollowState | undefined> {
  const state = await follow(userId, on)
  if (state) emit('follow', { userId, ...state })
  return state
}
