/*
 * Answers the requests for signing in and out, refreshing tokens, reading or deleting the account,
 * and captchas. Phone, WeChat, Apple and refresh requests end in `signIn`, which issues a token,
 * and `requireUser` later turns the token of a request back into its account. A WeChat or Apple
 * identity without an account gets its `openid` back instead, and the client has to pass it to
 * `bindPhone` before that identity can sign in. Captcha ids are kept in `challenges` from issue
 * until a correct answer.
 */
import { captchaApi, type CaptchaAnswer } from '@/serve/captcha'
import { verified } from '@/serve/records/user'
import { userApi, userLogout } from '@/serve/user'
import {
  accountOfPhone,
  accounts,
  captchaText,
  createToken,
  endToken,
  nickNameOf,
  requireUser,
  smsCode,
  userOfToken,
  type Account,
} from '../accounts'
import { answer, fail, refuse, succeed, state } from '../answer'
import { hasGiftPassword } from '../gifts'
import { bankCards } from '../payouts'

// Sign-in with phone, WeChat and Apple, tokens, and captchas.

interface PhoneForm {
  phone: string
  smsCode: string
}

function signIn(account: Account) {
  const token = createToken(account)
  // One token serves both purposes, so `refreshToken` below resolves it with the same
  // `userOfToken`.
  return { token, refreshToken: token, changeNameCount: account.changeNameCount }
}

/**
 * The code is checked before the number, so a wrong code hides whether the number is accepted.
 */
function checkPhone({ phone, smsCode: code }: PhoneForm): Account {
  if (code !== smsCode) fail(500, '验证码错误')
  return accountOfPhone(phone) ?? fail(500, '本地环境只接受 138 开头的手机号')
}

answer(userApi.getSmsCode, () => succeed('验证码已发送'))
answer(userApi.login, ({ data }) => signIn(checkPhone(data)))

/** User ids by WeChat or Apple identity. */
const userIdByIdentity = state(() => new Map<string, number>())

function signInBy(openid: string) {
  // An unknown identity is looked up as user id 0, so no account may ever use that id.
  const account = accounts.get(userIdByIdentity.get(openid) ?? 0)
  return account ? signIn(account) : { openid }
}

answer(userApi.oauthLogin, ({ data }) => signInBy(`wechat-${data.code}`))
answer(userApi.oauthAppleLogin, ({ data }) => signInBy(`apple-${data.openId}`))
answer(userApi.bindPhone, ({ data }) => {
  const account = checkPhone(data)
  // The key must be the `openid` from `signInBy` with its prefix, such as `wechat-abc`, or the
  // next sign-in won't find it. `checkPhone` has already passed here, so a wrong code links
  // nothing.
  if (data.openId) userIdByIdentity.set(data.openId, account.userId)
  return signIn(account)
})

answer(userApi.refreshToken, ({ data: { token } }) => signIn(accounts.get(userOfToken(token)) ?? refuse(403)))

answer(userApi.getUserInfo, (request) => {
  const account = requireUser(request)
  const { userId, phone, avatar, introduction, identityVerified } = account
  // Without a bound card, `accountNo` is an empty string and the other bank fields are undefined.
  const card = bankCards.get(userId)
  return {
    userId,
    nickName: nickNameOf(account),
    avatarOss: avatar,
    introduceSign: introduction,
    loginName: phone,
    certifyStatus: identityVerified ? verified : 0,
    isSettingGiftPwd: hasGiftPassword(userId),
    accountNo: card?.accountNo ?? '',
    bankName: card?.bankName,
    bankAccountType: card?.bankCardType,
  }
})

answer(userApi.getImToken, (request) => {
  const { userId } = requireUser(request)
  return { code: 200, info: { accid: String(userId), token: request.token } }
})

answer(userApi.getLogonSmsCode, (request) => {
  requireUser(request)
  return succeed('验证码已发送')
})
answer(userApi.cancelUser, (request) => {
  const account = requireUser(request)
  if (request.data.smsCode !== smsCode) fail(500, '验证码错误')
  accounts.delete(account.userId)
  endToken(request.token)
  return succeed('账号已注销')
})

answer(userLogout, (request) => {
  requireUser(request)
  endToken(request.token)
  return succeed('已退出登录')
})

// Every captcha has the same text, `captchaText`.

const challenges = state(() => new Set<string>())

/**
 * Built once and shared by every challenge. The SVG has to be encoded because a bare `#`, as in
 * its colours, would end the data URL. Letters are 20 units apart and alternate in height and
 * tilt: the second is at x 34, y 33, turned by 12 degrees.
 */
const captchaPicture = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" width="120" height="44" viewBox="0 0 120 44"><rect width="120" height="44" fill="#E8F7F7"/>
<path d="M0 30q30-24 60-4t60-10" fill="none" stroke="#45C5C6" stroke-width="2"/>
${[...captchaText].map((letter, i) => `<text x="${14 + i * 20}" y="${i % 2 ? 33 : 28}" font-family="monospace" font-size="24" font-weight="700" fill="#06797A" transform="rotate(${i % 2 ? 12 : -10} ${20 + i * 20} 24)">${letter}</text>`).join('')}</svg>`,
)}`

function challenge() {
  const captchaId = crypto.randomUUID()
  challenges.add(captchaId)
  return { captcha: captchaPicture, captchaId }
}

function checkCaptcha({ captchaId, captchaValue }: CaptchaAnswer) {
  // The text is compared first, so a wrong answer leaves the id valid for another try. A right one
  // deletes the id, and `delete` returns false for an id that is unknown or already used.
  if (captchaValue !== captchaText || !challenges.delete(captchaId)) fail(500, '验证码错误')
}

answer(captchaApi.getRateLimitCaptcha, challenge)
answer(captchaApi.getSmsLimitCaptcha, challenge)
answer(captchaApi.verificationCode, ({ data }) => checkCaptcha(data))
answer(captchaApi.verifySmsLimit, ({ data }) => checkCaptcha(data))
