import { post, type CallOptions } from './operation'

export interface CaptchaChallenge {
  captcha: string
  captchaId: string
}

export interface CaptchaAnswer {
  captchaId: string
  captchaValue: string
}

/** These requests come from the captcha page itself, so code 429 must not open another one. */
const options: CallOptions = { ownCaptcha: true }

export const captchaApi = {
  // Lifts the limit on requests
  getRateLimitCaptcha: post<void, CaptchaChallenge>('/api/getRateLimitCaptcha', options),
  verificationCode: post<CaptchaAnswer>('/api/verifyRateLimit', options),

  // Lifts the limit on SMS codes for a phone number, which may be empty
  getSmsLimitCaptcha: post<{ phone: string }, CaptchaChallenge>('/api/getSmsLimitCaptcha', options),
  verifySmsLimit: post<CaptchaAnswer & { phone: string }>('/api/verifySmsLimit', options),
}
