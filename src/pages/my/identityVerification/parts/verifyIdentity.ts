import { checkFace, faceCheckInfo, PhoneError } from '@/platform/phone'
import { isUnanswered } from '@/serve/operation'
import { verified } from '@/serve/records/user'
import { userApi, type CertifyStart } from '@/serve/user'

/** `unknown`: no response. `unable`: the phone has no face recognition. Undefined: refused, and the user has seen the reason. */
export type VerificationOutcome = 'verified' | 'failed' | 'unknown' | 'unable' | undefined

async function readResult(): Promise<VerificationOutcome> {
  const reply = await userApi.getCertifyResult(undefined, { hideLoading: false })
  if (isUnanswered(reply)) return 'unknown'
  if (reply?.resultCode !== 200) return undefined
  return reply.data?.code === verified ? 'verified' : 'failed'
}

/** `isRetry`: first reads the result of the previous check, which may have succeeded although its response was lost. */
export async function verifyIdentity(person: Omit<CertifyStart, 'metaInfo'>, isRetry: boolean): Promise<VerificationOutcome> {
  if (isRetry && (await readResult()) === 'verified') return 'verified'
  const start = await userApi.getCertifyId({ ...person, metaInfo: faceCheckInfo() })
  if (isUnanswered(start)) return 'unknown'
  if (start?.resultCode !== 200 || !start.data) return undefined
  try {
    await checkFace(start.data)
  } catch (error) {
    if (error instanceof PhoneError) return 'unable'
    throw error
  }
  return readResult()
}
