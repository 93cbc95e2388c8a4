export interface SmsCodeRequest {
  phone: string
  /** Calling code without "+". */
  areaCode?: string
}

export interface PhoneLoginForm extends SmsCodeRequest {
  smsCode: string
  /** Id of this device for push messages; empty when unavailable. */
  clientId: string
}

export interface WechatLoginRequest {
  /** The authorisation code from WeChat. */
  code: string
  channel: 'wechat'
  appId: string
}

export interface AppleLoginRequest {
  authorizationCode: string
  email: string
  /** JSON text with the parts of the name; "{}" when there are none. */
  fullName: string
  identityToken: string
  openId: string
  realUserStatus: number
}

export interface BindPhoneRequest {
  phone: string
  smsCode: string
  clientId: string
  /** `openid` from `OauthResult`. */
  openId?: string
  oauthChannel: 'wechat' | 'apple'
}

export interface LoginResult {
  token: string
  /** Only after a sign-in by phone. */
  refreshToken?: string
  /** 1, as number or text: the user has to choose a nickname first. */
  changeNameCount?: number | string
}

/** Without a `token`, no phone number is bound yet: pass the whole record to the phone-binding page. */
export interface OauthResult extends Partial<LoginResult> {
  openid?: string
}

export interface TokenPair {
  token: string
  refreshToken: string
}

export interface IMTokenInfo {
  /** The chat account: the user's id as text. */
  accid: string
  token: string
}

export interface IMTokenReply {
  /** 200 when the user has a chat account. */
  code: number
  info?: IMTokenInfo
}

/**
 * Purpose of an SMS code, in this order: deleting the account, opening the wallet and managing Alipay accounts,
 * changing the bank card, withdrawing, setting the password for gifts.
 */
export type SmsCodeType = 'cancel' | 'openWalletSms' | 'chgBankCard' | 'withdraw' | 'wareGitPassword'
