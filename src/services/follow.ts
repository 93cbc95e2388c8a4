import { emit } from '@/platform/events'
import { userApi, type FollowState } from '@/serve/user'
import { createSwitch } from './createSwitch'

const follow = createSwitch<FollowState>({
  send: (followingUserID) => userApi.follow({ followingUserID }),
  async read(userId) {
    const reply = await userApi.getOtherUserInfo(userId)
    const person = reply?.data
    return reply && { ...reply, data: person && { isFollow: person.isFollow ?? false, follows: person.follows ?? 0 } }
  },
  isOn: ({ isFollow }) => isFollow,
})

/** Follows somebody, or no longer. Lists under the page hear of it. */
export async function switchFollow(userId: number, on: boolean): Promise<FollowState | undefined> {
  const state = await follow(userId, on)
  if (state) emit('follow', { userId, ...state })
  return state
}
