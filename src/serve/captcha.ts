import { post, type CallOptions } from './operation'

export interface CaptchaChallenge {
  /** Source of the picture, shown as it is. */
  captcha: string
  captchaId: string
}

export interface CaptchaAnswer {
  captchaId: string
  /** As typed. */
  captchaValue: string
}

/** The captcha is open already. */
const own: CallOptions = { ownCaptcha: true }

export const captchaApi = {
  // After too many requests
  getRateLimitCaptcha: post<void, CaptchaChallenge>('/api/getRateLimitCaptcha', own),
  verificationCode: post<CaptchaAnswer>('/api/verifyRateLimit', own),

  // After too many steps of a sign-in; tied to its phone number, which may be empty
  getSmsLimitCaptcha: post<{ phone: string }, CaptchaChallenge>('/api/getSmsLimitCaptcha', own),
  verifySmsLimit: post<CaptchaAnswer & { phone: string }>('/api/verifySmsLimit', own),
}
