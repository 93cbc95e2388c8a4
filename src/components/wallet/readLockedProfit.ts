import { isRateLimited, isUnanswered, type LoadOptions } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { loadSignedInUser } from '@/services/signIn'
import { currentUserId } from '@/utils/account'

/**
 * Whether the user is a broker whose commission is locked until invoices arrive: that part of the balance can't be withdrawn.
 * Undefined when the request failed.
 */
export async function readLockedProfit(loadOptions?: LoadOptions): Promise<boolean | undefined> {
  // After an interrupted sign-in, the app doesn't know the user yet.
  if (!currentUserId()) await loadSignedInUser(loadOptions)
  if (!currentUserId()) return undefined
  const reply = await userApi.getOtherUserInfo(currentUserId(), loadOptions)
  if (isUnanswered(reply) || isRateLimited(reply)) return undefined
  return reply?.resultCode === 200 && Number(reply.data?.lockAgentProfit) === 1
}
