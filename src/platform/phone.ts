import { sandbox } from '@/settings'
import { createId } from './id'
import type { LocalFile } from './localFiles'
import { PhoneError, type AppleIdentity, type CardCuts, type PermissionAnswer } from './phoneAnswers'
import { flushStorage, getStorage, setStorage } from './storage'
import { systemInfo } from './system'

// What a phone gives an app and a browser lacks. In the sandbox a sheet plays it (allow, refuse, fail);
// elsewhere each facility answers as a phone without it would.

export {
  clearLaunchArguments,
  launchArguments,
  onPushClick,
  PhoneError,
  type AppleIdentity,
  type PermissionAnswer,
  type PushMessage,
} from './phoneAnswers'

/** Asks the build's own constant, so that a build for users has no such file. */
export const playPhone = () =>
  typeof __SANDBOX__ === 'undefined' || __SANDBOX__ ? import('./playedPhone') : Promise.reject(new Error('Only the sandbox plays a phone'))

/** The phone has no such app or service. */
const missing = -1

// Sign-in by other apps

/** The authorisation code that WeChat hands over. Fails with a PhoneError when it is refused. */
export async function wechatSignIn(): Promise<string> {
  if (!sandbox) throw new PhoneError(missing)
  return (await playPhone()).signInByWechat()
}

/** Fails with a PhoneError whose code is Apple's: 1000 unknown, 1001 cancelled, 1002 invalid answer, 1003 not handled, 1004 refused. */
export async function appleSignIn(): Promise<AppleIdentity> {
  if (!sandbox) throw new PhoneError(missing)
  return (await playPhone()).signInByApple()
}

/** Lets go of Apple's present authorisation, so that the next sign-in starts anew. False where there is none. */
export const appleSignOut = (): Promise<boolean> => Promise.resolve(sandbox)

type OtherApp = 'weixin' | 'alipay'

/** In the sandbox `?apps=` in the address names the apps that its phone has; nothing after it: none. */
export function hasApp(name: OtherApp): boolean {
  if (!sandbox || typeof location === 'undefined') return false
  const apps = new URLSearchParams(location.search).get('apps') ?? 'weixin,alipay'
  return apps.split(',').includes(name)
}

// Identity

/** What a face check wants to know about the phone before it begins. */
export function faceCheckInfo(): string {
  const { deviceBrand, deviceModel, osVersion, platform, appVersion } = systemInfo()
  return JSON.stringify({ deviceBrand, deviceModel, osVersion, platform, appVersion })
}

/**
 * Looks whether the face before the phone is that of the person for whom the backend has opened this check. Resolves
 * when that is over; how it went, only the backend hears. Fails with a PhoneError where the phone can't do it.
 */
export async function checkFace(checkId: string): Promise<void> {
  if (!sandbox) throw new PhoneError(missing)
  await (await playPhone()).checkFace(checkId)
}

// Push messages

/** Nothing where the phone takes no pushes. */
export async function pushClientId(): Promise<string | undefined> {
  if (!sandbox) return undefined
  const id = getStorage<string>('pushClientId') ?? createId()
  setStorage('pushClientId', id)
  return id
}

/**
 * What reaches the sandbox's phone from outside, for walks and for the console:
 * `dispatchEvent(new CustomEvent('sandbox:push', { detail: { text: '你好', payload: { sessionType: 'p2p' } } }))`
 * `dispatchEvent(new CustomEvent('sandbox:launch', { detail: { auctionItemId: 5 } }))`
 */
if (sandbox && typeof window !== 'undefined') {
  window.addEventListener('sandbox:push', (event) => void playPhone().then(({ receivePush }) => receivePush((event as CustomEvent).detail)))
  window.addEventListener('sandbox:launch', (event) => void playPhone().then(({ openApp }) => openApp((event as CustomEvent).detail)))
}

// Permissions

/** A browser asks by itself when a camera or microphone is used. */
export const hasPermission = (name: string): boolean =>
  !sandbox || getStorage<Record<string, string>>('phonePermissions')?.[name] === 'granted'

/** `explanation` stands above the phone's question for as long as that is open. */
export async function requestPermission(
  names: string | string[],
  explanation?: { title: string; content: string },
): Promise<PermissionAnswer> {
  const asked = [names].flat()
  if (!sandbox) return { granted: asked, refused: [], refusedForGood: [] }
  return (await playPhone()).askPermissions(asked, explanation)
}

/** The app's page in the phone's settings. False where an app cannot open it. */
export async function openAppSettings(): Promise<boolean> {
  if (!sandbox) return false
  await (await playPhone()).openSettings()
  return true
}

// Places

/** Whether a map can be opened to pick a place. A browser has none. */
export const hasMap = sandbox

/** The address of a place that the user picks on a map; nothing when they went back. */
export async function choosePlace(): Promise<string | undefined> {
  return sandbox ? (await playPhone()).pickPlace() : undefined
}

// Cards in photos

/** Whether the phone has a model that finds them. */
export const canFindCards = sandbox

/** Opens the phone's own crop screen. Nothing when the user left it. */
export async function findCard(photo: LocalFile, { parts = false } = {}): Promise<CardCuts | undefined> {
  if (!canFindCards) return {}
  return (await playPhone()).cutCard(photo, parts)
}

/** Cuts the card out by itself, without a screen of the phone's own. Nothing when it found none. */
export async function cutOutCard(photo: LocalFile): Promise<LocalFile | undefined> {
  return canFindCards ? (await playPhone()).cutMiddle(photo) : undefined
}

/** Whether the phone reads numbers off the labels of graded cards. */
export const canReadLabels = sandbox

/** Opens the phone's camera for that. Nothing when it read none. */
export async function readLabel(): Promise<string | undefined> {
  return canReadLabels ? (await playPhone()).readLabel() : undefined
}

// The app itself

/** The number at the app's icon; 0 takes it away. Only an installed app has one. */
export function showIconBadge(count: number) {
  if (typeof navigator === 'undefined' || !navigator.setAppBadge) return
  void (count > 0 ? navigator.setAppBadge(count) : navigator.clearAppBadge()).catch(() => undefined)
}

/** Whether packages can be installed from inside the app. A browser loads the newest files by itself. */
export const canInstall = sandbox

/** Hands a downloaded package to the phone. False when it was not installed. */
export async function installApp(file: LocalFile): Promise<boolean> {
  if (!sandbox) return false
  return (await playPhone()).installPackage(file.name)
}

/** Starts again at the entry page. */
export async function restartApp(): Promise<void> {
  await flushStorage()
  history.replaceState(null, '', location.pathname + location.search)
  location.reload()
}
