import { sandbox } from '@/settings'
import { MissingCode } from './files'
import { tellAll } from './listeners'

interface SystemInfo {
  deviceBrand?: string
  deviceModel?: string
  osVersion?: string
  platform?: 'android' | 'ios'
  appVersion: string
  appVersionCode?: number
  windowWidth: number
}

/** Browsers of iPhones go back by a swipe from the left edge themselves, also from the home screen. A web view leaves it to the app. */
export function hasBackSwipe(): boolean {
  const { userAgent } = navigator
  return /iPhone|iPad/.test(userAgent) && (userAgent.includes('Safari/') || ('standalone' in navigator && navigator.standalone === true))
}

/** In the sandbox `?phone=ios` or `?phone=android` in the address makes any browser pass for such a phone. */
const playedPhones: Record<string, Partial<SystemInfo>> = {
  ios: { deviceBrand: 'apple', deviceModel: 'iPhone', osVersion: '17.5', platform: 'ios' },
  android: { deviceBrand: 'google', deviceModel: 'Pixel 8', osVersion: '14', platform: 'android' },
}

function readDevice(): Partial<SystemInfo> {
  if (typeof navigator === 'undefined') return {}
  const played = sandbox && playedPhones[new URLSearchParams(location.search).get('phone') ?? '']
  if (played) return played
  const apple = /(iPhone|iPad).*? OS ([\d_]+)/.exec(navigator.userAgent)
  if (apple) return { deviceBrand: 'apple', deviceModel: apple[1], osVersion: apple[2]?.replaceAll('_', '.'), platform: 'ios' }
  const android = /Android ([\d.]+)(?:; ([^;)]+))?/.exec(navigator.userAgent)
  if (!android) return {}
  const model = android[2]?.replace(/ Build\/.*/, '').trim()
  // Browsers that keep the model to themselves say "K".
  return { deviceModel: model === 'K' ? undefined : model, osVersion: android[1], platform: 'android' }
}

/** On a desktop the app stands in a phone-wide column. */
const readWidth = () => (typeof window === 'undefined' ? 0 : Math.min(window.innerWidth, 480))

/** The window, and the heights that a notch and the home bar take. */
export function readWindow() {
  if (typeof window === 'undefined') return { windowWidth: 0, windowHeight: 0, statusBarHeight: 0, safeBottom: 0 }
  const probe = document.createElement('div')
  probe.style.cssText = 'position:fixed;visibility:hidden;padding:env(safe-area-inset-top,0) 0 env(safe-area-inset-bottom,0)'
  document.documentElement.append(probe)
  const { paddingTop, paddingBottom } = getComputedStyle(probe)
  probe.remove()
  return {
    windowWidth: readWidth(),
    windowHeight: window.innerHeight,
    statusBarHeight: Number.parseFloat(paddingTop) || 0,
    safeBottom: Number.parseFloat(paddingBottom) || 0,
  }
}

let known: SystemInfo | undefined

/** Kept until the window changes its size: every request and every picture asks. */
export function systemInfo(): SystemInfo {
  if (known) return known
  if (typeof window !== 'undefined') window.addEventListener('resize', () => (known = undefined), { once: true })
  return (known = { ...readDevice(), appVersion: __APP_VERSION__, windowWidth: readWidth() })
}

/** Resolves when the app has a moment to spare. */
export const whenIdle = () =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 })
    else setTimeout(resolve, 300)
  })

/** What moves by itself rests for this user. */
export const wantsStillness = () => typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches

export const isOnline = () => typeof navigator === 'undefined' || navigator.onLine !== false

/** "wifi", "cellular" and the like; "none" offline, empty where the browser doesn't say. */
export function networkType(): string {
  if (!isOnline()) return 'none'
  return (navigator as { connection?: { type?: string } }).connection?.type ?? ''
}

export function onNetworkChange(changed: (online: boolean) => void): () => void {
  if (typeof window === 'undefined') return () => undefined
  const listener = () => changed(isOnline())
  window.addEventListener('online', listener)
  window.addEventListener('offline', listener)
  return () => {
    window.removeEventListener('online', listener)
    window.removeEventListener('offline', listener)
  }
}

// The app is in front while its tab is seen and no other app of the played phone covers it.
const frontListeners = new Set<(inFront: boolean) => void>()
let covered = false
let inFront: boolean | undefined

const isSeen = () => document.visibilityState !== 'hidden' && !covered

function updateFront() {
  const isInFront = isSeen()
  if (inFront === undefined || isInFront === inFront) return
  inFront = isInFront
  tellAll(frontListeners, isInFront)
}

function onFront(listener: (inFront: boolean) => void): () => void {
  if (typeof document === 'undefined') return () => undefined
  if (inFront === undefined) {
    inFront = isSeen()
    document.addEventListener('visibilitychange', updateFront)
  }
  frontListeners.add(listener)
  return () => void frontListeners.delete(listener)
}

export const isAppInFront = () => typeof document === 'undefined' || isSeen()

/** Called when the app returns to the front, not at its start. */
export const onAppShow = (shown: () => void) => onFront((isInFront) => isInFront && shown())
export const onAppHide = (hidden: () => void) => onFront((isInFront) => isInFront || hidden())

/** Another app of the sandbox's phone, such as a payment app, goes over this one or leaves. */
export function coverApp(isCovered: boolean) {
  covered = isCovered
  updateFront()
}

/** Hears what the app's code leaves uncaught. */
export function onStrayError(heard: (error: unknown) => void): () => void {
  const onError = (event: ErrorEvent) => {
    // No fault: what a change of sizes leads to is only seen in the next frame.
    if (!event.message.startsWith('ResizeObserver loop')) heard(event.error ?? event.message)
  }
  const onRejection = (event: PromiseRejectionEvent) => {
    // The browser would log it by itself.
    if (event.reason instanceof MissingCode) event.preventDefault()
    else heard(event.reason)
  }
  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  return () => {
    window.removeEventListener('error', onError)
    window.removeEventListener('unhandledrejection', onRejection)
  }
}
