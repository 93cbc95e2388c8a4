import type { ApiResponse, Reply } from '@/serve/operation'
import { openCaptcha } from '@/utils/captcha'

/** The request client has dealt with it: it leads to the captcha or to the sign-in page. */
const refusal = { resultCode: 0, message: '', data: undefined as never }

/** Waits for a reply and never fails; nothing means that there was no reply. Too many requests lead to the captcha. */
export async function ask<T>(reply: Reply<T>): Promise<ApiResponse<T> | undefined> {
  const answer = await reply.catch(() => refusal)
  if (answer?.resultCode === 429) openCaptcha()
  return answer
}
