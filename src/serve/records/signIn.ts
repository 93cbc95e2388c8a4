export interface SmsCodeRequest {
  phone: string
  /** Calling code without "+". */
  areaCode?: string
}

export interface PhoneLoginForm extends SmsCodeRequest {
  smsCode: string
  /** Where push messages for this phone go; empty when it can't be read. */
  clientId: string
}

export interface WechatLoginRequest {
  /** What WeChat gave for the user's consent. */
  code: string
  channel: 'wechat'
  appId: string
}

export interface AppleLoginRequest {
  authorizationCode: string
  email: string
  /** JSON text of the parts of the name, "{}" without any. */
  fullName: string
  identityToken: string
  openId: string
  realUserStatus: number
}

export interface BindPhoneRequest {
  phone: string
  smsCode: string
  clientId: string
  /** `openid` of the WeChat or Apple reply. */
  openId?: string
  oauthChannel: 'wechat' | 'apple'
}

export interface LoginResult {
  token: string
  /** Only after a sign-in by phone. */
  refreshToken?: string
  /** 1, as number or text: the user chooses a nickname first. */
  changeNameCount?: number | string
}

/** Without a `token` no phone number is bound yet, and the whole record goes to the phone-binding page. */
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
  /** 200 when there is a chat account. */
  code: number
  info?: IMTokenInfo
}

/**
 * What the code is for: deleting the account, opening the wallet and managing Alipay accounts,
 * changing the bank card, withdrawing, or the password for gifts.
 */
export type SmsCodeType = 'cancel' | 'openWalletSms' | 'chgBankCard' | 'withdraw' | 'wareGitPassword'
