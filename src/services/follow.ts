import { toast } from '@/platform/dialogs'
import { userApi, type FollowState } from '@/serve/user'

const running = new Set<number>()
/** Whether the last switch took place is not known. */
const unclear = new Set<number>()

async function read(userId: number): Promise<FollowState | undefined> {
  const reply = await userApi.getOtherUserInfo(userId)
  if (reply?.resultCode !== 200) return undefined
  const { isFollow = false, follows = 0 } = reply.data ?? {}
  return { isFollow, follows }
}

/**
 * Follows somebody, or no longer. Resolves with how it stands then; with nothing when the backend refused, or nobody can say.
 * One request both follows and unfollows: sent once more after no reply, it would take itself back. So that is looked up instead.
 */
export async function switchFollow(userId: number): Promise<FollowState | undefined> {
  if (running.has(userId)) return undefined
  running.add(userId)
  try {
    if (!unclear.has(userId)) {
      const reply = await userApi.follow({ followingUserID: userId })
      if (reply?.data || (reply && reply.resultCode !== 200)) return reply.data
      unclear.add(userId)
    }
    const state = await read(userId)
    if (state) unclear.delete(userId)
    else toast('网络异常，请重试')
    return state
  } finally {
    running.delete(userId)
  }
}
