import { hideLoading } from '@/platform/dialogs'
import { on } from '@/platform/events'
import type { Moves } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, signInKey } from '@/platform/storage'
import type { LoadOptions } from '@/serve/operation'
import { userApi, type LoginResult } from '@/serve/user'
import { resetAccount, showAccount } from './account'
import { fetchImToken, logout, resumeChats } from './chat'
import { useUserStore } from '@/store/user'
import { claimToken, currentUserId, isSignedIn, signInKeys } from '@/utils/account'
import { openCaptcha } from '@/utils/captcha'
import { createSingleFlight } from '@/utils/timing'

/** The pages that can finish a sign-in. */
export type SignInPage = 'signIn' | 'bindPhone' | 'nickName'

type Step = 'user' | 'chat' | 'labels'
type Captcha = 'rate' | 'sms'

/** Which captcha lifts the backend's limit after a step was asked for too often. */
const captchas: Record<SignInPage, Partial<Record<Step, Captcha>>> = {
  signIn: { user: 'sms', labels: 'sms' },
  bindPhone: { user: 'rate', chat: 'sms', labels: 'rate' },
  nickName: { user: 'sms', chat: 'sms', labels: 'sms' },
}

/** Whatever an earlier sign-in left goes first: its tokens and chats must never act for the new account, nor its user pass for the new one. */
export function startSession({ token, refreshToken }: Pick<LoginResult, 'refreshToken'> & { token: string }) {
  for (const key of signInKeys) removeStorage(key)
  logout()
  setStorage('token', token)
  if (refreshToken) setStorage('refreshToken', refreshToken)
  const user = useUserStore()
  user.updateUserInfo(null)
  user.setUserConfig({})
}

/** Reads who is signed in. */
export async function loadSignedInUser(loadOptions?: LoadOptions): Promise<number | undefined> {
  const asked = getStorage(signInKey)
  const reply = await userApi.getUserInfo(undefined, { ownCaptcha: true, ...loadOptions })
  // An answer about an earlier sign-in would put its id beside the present token.
  if (reply?.resultCode === 200 && reply.data && getStorage(signInKey) === asked) {
    const info = reply.data
    claimToken(info.userId)
    if (String(getStorage('curUserId') ?? '') !== String(info.userId)) {
      resetAccount()
      removeStorage('applyList')
      removeStorage('p2p10MsgList')
      setStorage('curUserId', info.userId)
    }
    setStorage('userInfo', JSON.stringify(info))
    showAccount(info)
  }
  return reply?.resultCode
}

/**
 * Finishes a sign-in that a lost reply, a captcha or the end of the app cut short: then there is a `token`, but no
 * `userId`, or no chats run.
 */
export const resumeSignIn = createSingleFlight(async () => {
  if (isSignedIn() && !currentUserId()) await loadSignedInUser()
  await resumeChats()
})

on('captchaPassed', () => void resumeSignIn())

/** Home at the end of a sign-in: its feed is chosen anew. */
export function enterHome(page: Moves, by: 'switchTab' | 'relaunch' = 'switchTab') {
  useUserStore().updateReloadStatus(true)
  const home = '/pages/appHome/index'
  return by === 'relaunch' ? page.relaunch(home) : page.switchTab(home)
}

interface Finish {
  from: SignInPage
  phone: string
  /** 1: the account still has its first nickname. */
  changeNameCount?: number | string
}

/** What follows every successful sign-in, once `startSession` has stored its token. */
export async function finishSignIn(page: Moves, { from, phone, changeNameCount }: Finish): Promise<void> {
  let captcha: Captcha | undefined
  /** No other page asks for the rest. */
  let isLast = false
  // For HTTP 429 the request client has opened one already.
  const note = (step: Step, code: number | undefined) => {
    if (code === 429) captcha ??= captchas[from][step]
  }
  // A request may end the sign-in by itself; then the request client has already gone back to its start.
  const isOver = () => !getStorage('token')

  /** Everything that follows is about this person: a lost reply is asked for once more. */
  const findUser = async () => (await loadSignedInUser()) ?? (isOver() ? undefined : loadSignedInUser())

  async function findWay(): Promise<(() => Promise<unknown>) | undefined> {
    note('user', await findUser())
    if (isOver()) return undefined
    if (Number(changeNameCount) === 1 && from !== 'nickName') return () => page.open('/pages/login/setNickName', { phone })
    note('chat', await fetchImToken())
    isLast = true
    if (isOver()) return undefined
    const labels = await userApi.getUserLabel(undefined, { ownCaptcha: true })
    note('labels', labels?.resultCode)
    if (isOver()) return undefined
    // People without any preference choose some first; everybody else goes home, also when the preferences can't be read.
    if (labels?.resultCode === 200 && !labels.data?.userLabels) return () => page.replace('/pages/my/myPreference/firstPreferences/index')
    return () => enterHome(page, from === 'signIn' ? 'switchTab' : 'relaunch')
  }

  // The indicator goes first: a captcha may lie over the page, and the way on begins when that is solved.
  const goOn = await findWay().finally(hideLoading)
  const hasGone = await goOn?.()
  // Last, so that it lies over the page where the user goes on and not over one that closes.
  if (hasGone && captcha) openCaptcha(captcha === 'sms' ? phone : undefined)
  else if (hasGone && isLast) void resumeSignIn()
}
