/*
 * Signs the user in through WeChat or Apple: each way gets a credential from the phone, exchanges
 * it at the backend and passes a successful result to `continueSignIn`. A result with a token
 * starts the session and finishes the sign-in; one without a token opens the page for binding a
 * phone, which receives the result.
 */
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { appleSignIn, appleSignOut, PhoneError, wechatSignIn, type AppleIdentity } from '@/platform/phone'
import { userApi, type AppleLoginRequest, type OauthResult } from '@/serve/user'
import { settings } from '@/settings'
import { finishSignIn, startSession } from '@/services/signIn'
import { createSingleFlight } from '@/utils/timing'

const appleErrors: Record<number, string> = { 1000: '未知错误', 1001: '取消授权', 1002: '返回值无效', 1003: '请求未处理', 1004: '授权失败' }

/**
 * Missing values are replaced, so the request has each field filled; `fullName` travels as JSON
 * text and becomes '{}' without a name.
 */
const toAppleRequest = ({
  authorizationCode,
  email,
  fullName,
  identityToken,
  openId,
  realUserStatus,
}: AppleIdentity): AppleLoginRequest => ({
  authorizationCode: authorizationCode ?? '',
  email: email ?? '',
  fullName: JSON.stringify(fullName ?? {}),
  identityToken: identityToken ?? '',
  openId: openId ?? '',
  realUserStatus: realUserStatus ?? 0,
})

/** Sign-in with a WeChat or Apple account. `phone` returns the text in the phone field. */
export function useOtherSignIn(page: Moves, phone: () => string) {
  async function continueSignIn(data: OauthResult, type?: 'apple') {
    const { token } = data
    if (token) {
      startSession({ token })
      return finishSignIn(page, { from: 'signIn', phone: phone(), changeNameCount: data.changeNameCount })
    }
    // The callers' `finally` runs only after `page.open` has settled, so the loading mask is
    // removed here before the page opens.
    hideLoading()
    await page.open('/pages/login/bindPhone/index', type ? { data, type } : { data })
  }

  const signInByWechat = createSingleFlight(async () => {
    showLoading('加载中', { mask: true })
    try {
      const code = await wechatSignIn()
      const reply = await userApi.oauthLogin({ code, channel: 'wechat', appId: settings.wechatAppId })
      if (reply?.resultCode === 200 && reply.data) await continueSignIn(reply.data)
      else if (!reply || reply.resultCode === 200) toast('请求失败！')
    } catch (error) {
      // The user has refused in WeChat, and needs no message.
      if (!(error instanceof PhoneError)) throw error
    } finally {
      hideLoading()
    }
  })

  // Calls `appleSignIn` each time, so a second exchange doesn't reuse the first identity.
  const exchangeApple = async () => userApi.oauthAppleLogin(toAppleRequest(await appleSignIn()))

  const signInByApple = createSingleFlight(async () => {
    showLoading('加载中', { mask: true })
    try {
      let reply = await exchangeApple()
      // Apple may have returned an outdated authorisation: retries with a new one.
      if (reply?.resultCode !== 200 && (await appleSignOut().catch(() => false))) reply = await exchangeApple()
      // Judges the reply of the retry if there was one. A failed sign-out counts as false and
      // leaves the first reply in place.
      if (reply?.resultCode === 200 && reply.data) await continueSignIn(reply.data, 'apple')
      else if (!reply || reply.resultCode === 200) toast('请求失败！')
    } catch (error) {
      if (!(error instanceof PhoneError)) throw error
      // Unlike with WeChat, cancelling is reported too: code 1001 shows 取消授权, and a code outside
      // the table shows the general text.
      toast(appleErrors[error.code] ?? '登录授权失败')
    } finally {
      hideLoading()
    }
  })

  return { signInByWechat, signInByApple }
}
