import { sandbox } from '@/settings'
import { MissingCode } from './codeFiles'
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

/** True where the browser itself goes back on a swipe from the left edge: iPhone browsers and home screen apps, but not web views. */
export function hasBackSwipe(): boolean {
  const { userAgent } = navigator
  return /iPhone|iPad/.test(userAgent) && (userAgent.includes('Safari/') || ('standalone' in navigator && navigator.standalone === true))
}

/** In the sandbox, `?phone=ios` or `?phone=android` in the address simulates such a phone. */
const simulatedPhones: Record<string, Partial<SystemInfo>> = {
  ios: { deviceBrand: 'apple', deviceModel: 'iPhone', osVersion: '17.5', platform: 'ios' },
  android: { deviceBrand: 'google', deviceModel: 'Pixel 8', osVersion: '14', platform: 'android' },
}

function readDevice(): Partial<SystemInfo> {
  if (typeof navigator === 'undefined') return {}
  const simulated = sandbox && simulatedPhones[new URLSearchParams(location.search).get('phone') ?? '']
  if (simulated) return simulated
  const apple = /(iPhone|iPad).*? OS ([\d_]+)/.exec(navigator.userAgent)
  if (apple) return { deviceBrand: 'apple', deviceModel: apple[1], osVersion: apple[2]?.replaceAll('_', '.'), platform: 'ios' }
  const android = /Android ([\d.]+)(?:; ([^;)]+))?/.exec(navigator.userAgent)
  if (!android) return {}
  const model = android[2]?.replace(/ Build\/.*/, '').trim()
  // Browsers that hide the model report "K".
  return { deviceModel: model === 'K' ? undefined : model, osVersion: android[1], platform: 'android' }
}

/** On a desktop the app is a column of at most 480 px. */
const readWidth = () => (typeof window === 'undefined' ? 0 : Math.min(window.innerWidth, 480))

/** Size of the window and of the safe areas at top and bottom, in px. */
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

/** Cached until the window is resized, because every request reads it. */
export function systemInfo(): SystemInfo {
  if (known) return known
  if (typeof window !== 'undefined') window.addEventListener('resize', () => (known = undefined), { once: true })
  return (known = { ...readDevice(), appVersion: __APP_VERSION__, windowWidth: readWidth() })
}

/** Resolves when the browser is idle. */
export const whenIdle = () =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 })
    else setTimeout(resolve, 300)
  })

/** True when the user prefers reduced motion: animations then don't start by themselves. */
export const prefersReducedMotion = () => typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches

export const isOnline = () => typeof navigator === 'undefined' || navigator.onLine !== false

/** "wifi", "cellular" and the like, "none" when offline, empty when unknown. */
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

// The app is in the foreground while its tab is visible and no simulated app covers it.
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

/** Called when the app returns to the foreground, not at its start. */
export const onAppShow = (shown: () => void) => onFront((isInFront) => isInFront && shown())
export const onAppHide = (hidden: () => void) => onFront((isInFront) => isInFront || hidden())

/** Sandbox only: another simulated app, such as a payment app, covers this one or closes. */
export function setAppCovered(isCovered: boolean) {
  covered = isCovered
  updateFront()
}

/** Calls `heard` with uncaught errors. Returns a function that stops it. */
export function onUncaughtError(heard: (error: unknown) => void): () => void {
  const onError = (event: ErrorEvent) => {
    // A harmless warning: the observed change is handled in the next frame.
    if (!event.message.startsWith('ResizeObserver loop')) heard(event.error ?? event.message)
  }
  const onRejection = (event: PromiseRejectionEvent) => {
    // Keeps the browser from logging the error.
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
