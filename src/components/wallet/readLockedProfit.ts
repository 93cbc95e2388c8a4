import { userApi } from '@/serve/user'
import { openCaptcha } from '@/utils/captcha'
import { currentUserId } from '@/utils/account'
import { isUnanswered } from '@/serve/operation'

/** Whether the user is a broker whose commission waits for invoices: a part of the balance can't be taken out then. Nothing when nobody can say. */
export async function readLockedProfit(): Promise<boolean | undefined> {
  if (!currentUserId()) return false
  const reply = await userApi.getOtherUserInfo(currentUserId())
  if (reply?.resultCode === 429) openCaptcha()
  if (isUnanswered(reply) || reply?.resultCode === 429) return undefined
  return reply?.resultCode === 200 && Number(reply.data?.lockAgentProfit) === 1
}
