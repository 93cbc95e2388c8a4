import { hideLoading } from '@/platform/dialogs'
import { on } from '@/platform/events'
import type { Moves } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, signInKey } from '@/platform/storage'
import type { LoadOptions } from '@/serve/operation'
import { userApi, type LoginResult } from '@/serve/user'
import { resetAccount, showAccount } from './account'
import { fetchImToken, logout, resumeChats } from './chat'
import { useUserStore } from '@/store/user'
import { storeTokenOwner, currentUserId, isSignedIn, signInKeys } from '@/utils/account'
import { openCaptcha } from '@/utils/captcha'
import { createSingleFlight } from '@/utils/timing'

/** Pages on which a sign-in can be completed. */
export type SignInPage = 'signIn' | 'bindPhone' | 'nickName'

type Step = 'user' | 'chat' | 'labels'
type Captcha = 'rate' | 'sms'

/** The captcha to open when a step exceeds the backend's rate limit. */
const captchas: Record<SignInPage, Partial<Record<Step, Captcha>>> = {
  signIn: { user: 'sms', labels: 'sms' },
  bindPhone: { user: 'rate', chat: 'sms', labels: 'rate' },
  nickName: { user: 'sms', chat: 'sms', labels: 'sms' },
}

/** Starts a sign-in. First removes the previous account's tokens, chats and user record. */
export function startSession({ token, refreshToken }: Pick<LoginResult, 'refreshToken'> & { token: string }) {
  for (const key of signInKeys) removeStorage(key)
  logout()
  setStorage('token', token)
  if (refreshToken) setStorage('refreshToken', refreshToken)
  const user = useUserStore()
  user.updateUserInfo(null)
  user.setUserConfig({})
}

/** Loads the signed-in user's record. Returns the backend's result code. */
export async function loadSignedInUser(loadOptions?: LoadOptions): Promise<number | undefined> {
  const signInAtStart = getStorage(signInKey)
  const reply = await userApi.getUserInfo(undefined, { ownCaptcha: true, ...loadOptions })
  // Ignore a response that belongs to an earlier sign-in: its id doesn't match the present token.
  if (reply?.resultCode === 200 && reply.data && getStorage(signInKey) === signInAtStart) {
    const info = reply.data
    storeTokenOwner(info.userId)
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
 * Completes a sign-in that was interrupted by a lost response, by a captcha or by closing the app. Such a sign-in has a `token` but
 * no `userId`, or its chats aren't running.
 */
export const resumeSignIn = createSingleFlight(async () => {
  if (isSignedIn() && !currentUserId()) await loadSignedInUser()
  await resumeChats()
})

on('captchaPassed', () => void resumeSignIn())

/** Opens the home page after a sign-in and reloads its feed. */
export function enterHome(page: Moves, by: 'switchTab' | 'relaunch' = 'switchTab') {
  useUserStore().updateReloadStatus(true)
  const home = '/pages/appHome/index'
  return by === 'relaunch' ? page.relaunch(home) : page.switchTab(home)
}

interface Finish {
  from: SignInPage
  phone: string
  /** 1: the user hasn't chosen a nickname yet. */
  changeNameCount?: number | string
}

/** Completes every successful sign-in, after `startSession` has stored the token. */
export async function finishSignIn(page: Moves, { from, phone, changeNameCount }: Finish): Promise<void> {
  let captcha: Captcha | undefined
  /** True when no further sign-in page follows. */
  let isLast = false
  // Only for the result code 429. For HTTP status 429, the request client has already opened a captcha.
  const noteRateLimit = (step: Step, code: number | undefined) => {
    if (code === 429) captcha ??= captchas[from][step]
  }
  // A rejected token ends the sign-in. Then the request client has already opened the sign-in page.
  const hasEnded = () => !getStorage('token')

  /** Tries twice, because all further steps need the user's id. */
  const findUser = async () => (await loadSignedInUser()) ?? (hasEnded() ? undefined : loadSignedInUser())

  async function findNextPage(): Promise<(() => Promise<unknown>) | undefined> {
    noteRateLimit('user', await findUser())
    if (hasEnded()) return undefined
    if (Number(changeNameCount) === 1 && from !== 'nickName') return () => page.open('/pages/login/setNickName', { phone })
    noteRateLimit('chat', await fetchImToken())
    isLast = true
    if (hasEnded()) return undefined
    const labels = await userApi.getUserLabel(undefined, { ownCaptcha: true })
    noteRateLimit('labels', labels?.resultCode)
    if (hasEnded()) return undefined
    // Users without preferences choose some first. If the preferences can't be loaded, the home page opens.
    if (labels?.resultCode === 200 && !labels.data?.userLabels) return () => page.replace('/pages/my/myPreference/firstPreferences/index')
    return () => enterHome(page, from === 'signIn' ? 'switchTab' : 'relaunch')
  }

  // Hide the loading indicator before navigating: navigation may wait until a captcha is solved.
  const openNextPage = await findNextPage().finally(hideLoading)
  const hasOpened = await openNextPage?.()
  // Opened last, so that the captcha covers the new page and not one that is closing.
  if (hasOpened && captcha) openCaptcha(captcha === 'sms' ? phone : undefined)
  else if (hasOpened && isLast) void resumeSignIn()
}
