import { sandbox } from '@/settings'
import { createId } from './id'
import type { LocalFile } from './localFiles'
import { PhoneError, type AppleIdentity, type CardCuts, type PermissionAnswer } from './phoneAnswers'
import { flushStorage, getStorage, setStorage } from './storage'
import { systemInfo } from './system'

// Features of a native app that browsers lack. In the sandbox a simulated phone lets the tester allow, refuse or fail
// each request. Elsewhere each feature reports that it is missing.

export {
  clearLaunchArguments,
  launchArguments,
  onPushClick,
  PhoneError,
  type AppleIdentity,
  type PermissionAnswer,
  type PushMessage,
} from './phoneAnswers'

/** Checks a build constant, so that production builds don't contain the simulated phone. */
export const loadSimulatedPhone = () =>
  typeof __SANDBOX__ === 'undefined' || __SANDBOX__
    ? import('./simulatedPhone')
    : Promise.reject(new Error('Only the sandbox plays a phone'))

/** Error code: the phone lacks the app or service. */
const notSupported = -1

// Sign-in with other apps

/** Resolves with WeChat's authorisation code. Rejects with a PhoneError when refused. */
export async function wechatSignIn(): Promise<string> {
  if (!sandbox) throw new PhoneError(notSupported)
  return (await loadSimulatedPhone()).signInByWechat()
}

/**
 * Rejects with a PhoneError that has Apple's code: 1000 unknown, 1001 cancelled, 1002 invalid response, 1003 not
 * handled, 1004 failed.
 */
export async function appleSignIn(): Promise<AppleIdentity> {
  if (!sandbox) throw new PhoneError(notSupported)
  return (await loadSimulatedPhone()).signInByApple()
}

/** Ends Apple's current authorisation, so that the next sign-in starts over. Resolves with false where unsupported. */
export const appleSignOut = (): Promise<boolean> => Promise.resolve(sandbox)

type OtherApp = 'weixin' | 'alipay'

/** In the sandbox, `?apps=` in the address lists the installed apps. An empty value means none. */
export function hasApp(name: OtherApp): boolean {
  if (!sandbox || typeof location === 'undefined') return false
  const apps = new URLSearchParams(location.search).get('apps') ?? 'weixin,alipay'
  return apps.split(',').includes(name)
}

// Identity

/** Device data that a face check requires. */
export function faceCheckInfo(): string {
  const { deviceBrand, deviceModel, osVersion, platform, appVersion } = systemInfo()
  return JSON.stringify({ deviceBrand, deviceModel, osVersion, platform, appVersion })
}

/**
 * Runs the face check that the backend has opened. Resolves when it has ended; only the backend receives the result.
 * Rejects with a PhoneError when the phone doesn't support it.
 */
export async function checkFace(checkId: string): Promise<void> {
  if (!sandbox) throw new PhoneError(notSupported)
  await (await loadSimulatedPhone()).checkFace(checkId)
}

// Push messages

/** Resolves with nothing when the phone doesn't support push messages. */
export async function pushClientId(): Promise<string | undefined> {
  if (!sandbox) return undefined
  const id = getStorage<string>('pushClientId') ?? createId()
  setStorage('pushClientId', id)
  return id
}

/**
 * Events for the simulated phone, from walks or the console:
 * `dispatchEvent(new CustomEvent('sandbox:push', { detail: { text: '你好', payload: { sessionType: 'p2p' } } }))`
 * `dispatchEvent(new CustomEvent('sandbox:launch', { detail: { auctionItemId: 5 } }))`
 */
if (sandbox && typeof window !== 'undefined') {
  window.addEventListener(
    'sandbox:push',
    (event) => void loadSimulatedPhone().then(({ receivePush }) => receivePush((event as CustomEvent).detail)),
  )
  window.addEventListener(
    'sandbox:launch',
    (event) => void loadSimulatedPhone().then(({ openApp }) => openApp((event as CustomEvent).detail)),
  )
}

// Permissions

/** Always true in a browser, which asks by itself when the camera or microphone is used. */
export const hasPermission = (name: string): boolean =>
  !sandbox || getStorage<Record<string, string>>('phonePermissions')?.[name] === 'granted'

/** `explanation` is shown above the phone's own question. */
export async function requestPermission(
  names: string | string[],
  explanation?: { title: string; content: string },
): Promise<PermissionAnswer> {
  const asked = [names].flat()
  if (!sandbox) return { granted: asked, refused: [], refusedForGood: [] }
  return (await loadSimulatedPhone()).askPermissions(asked, explanation)
}

/** Opens the app's page in the phone's settings. Resolves with false where unsupported. */
export async function openAppSettings(): Promise<boolean> {
  if (!sandbox) return false
  await (await loadSimulatedPhone()).openSettings()
  return true
}

// Places

/** True when the user can pick a place on a map. */
export const hasMap = sandbox

/** Lets the user pick a place on a map. Resolves with its address, or with nothing when cancelled. */
export async function choosePlace(): Promise<string | undefined> {
  return sandbox ? (await loadSimulatedPhone()).pickPlace() : undefined
}

// Cards in photos

/** True when the phone can detect cards in photos. */
export const canFindCards = sandbox

/** Opens the phone's crop screen. Resolves with nothing when the user cancelled. */
export async function findCard(photo: LocalFile, { parts = false } = {}): Promise<CardCuts | undefined> {
  if (!canFindCards) return {}
  return (await loadSimulatedPhone()).cutCard(photo, parts)
}

/** Crops a photo to the card without asking the user. Resolves with nothing when no card was found. */
export async function cutOutCard(photo: LocalFile): Promise<LocalFile | undefined> {
  return canFindCards ? (await loadSimulatedPhone()).cutMiddle(photo) : undefined
}

/** True when the phone can read the numbers on labels of graded cards. */
export const canReadLabels = sandbox

/** Reads a label number with the camera. Resolves with nothing when none was found. */
export async function readLabel(): Promise<string | undefined> {
  return canReadLabels ? (await loadSimulatedPhone()).readLabel() : undefined
}

// The app itself

/** The number last set. Setting it again would take 2 ms after each message. */
let iconBadge: number | undefined

/** Sets the number on the app's icon; 0 removes it. Only installed apps have one. */
export function showIconBadge(count: number) {
  if (count === iconBadge || typeof navigator === 'undefined' || !navigator.setAppBadge) return
  iconBadge = count
  void (count > 0 ? navigator.setAppBadge(count) : navigator.clearAppBadge()).catch(() => undefined)
}

/** True when the app can install its own updates. Browsers load the newest files anyway. */
export const canInstall = sandbox

/** Installs a downloaded package. Resolves with false when it was not installed. */
export async function installApp(file: LocalFile): Promise<boolean> {
  if (!sandbox) return false
  return (await loadSimulatedPhone()).installPackage(file.name)
}

/** Reloads the app at the entry page. */
export async function restartApp(): Promise<void> {
  await flushStorage()
  history.replaceState(null, '', location.pathname + location.search)
  location.reload()
}
