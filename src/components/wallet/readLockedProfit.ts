import { isLimited, isUnanswered, type LoadOptions } from '@/serve/operation'
import { userApi } from '@/serve/user'
import { loadSignedInUser } from '@/services/signIn'
import { currentUserId } from '@/utils/account'

/** Whether the user is a broker whose commission waits for invoices: a part of the balance can't be taken out then. Nothing when nobody can say. */
export async function readLockedProfit(loadOptions?: LoadOptions): Promise<boolean | undefined> {
  // The app was closed in the middle of a sign-in: it does not know yet who this is.
  if (!currentUserId()) await loadSignedInUser(loadOptions)
  if (!currentUserId()) return undefined
  const reply = await userApi.getOtherUserInfo(currentUserId(), loadOptions)
  if (isUnanswered(reply) || isLimited(reply)) return undefined
  return reply?.resultCode === 200 && Number(reply.data?.lockAgentProfit) === 1
}
