export interface SystemInfo {
  deviceBrand?: string
  deviceModel?: string
  osVersion?: string
  platform?: string
  appVersion: string
  appVersionCode?: number
  windowWidth: number
  windowHeight: number
  statusBarHeight: number
  safeBottom: number
}

let known: SystemInfo | undefined

function readSystem(): SystemInfo {
  const agent = typeof navigator === 'undefined' ? '' : navigator.userAgent
  const android = /Android ([\d.]+)(?:; ([^;)]+))?/.exec(agent)
  const apple = /(iPhone|iPad).*? OS ([\d_]+)/.exec(agent)
  const size = typeof window === 'undefined' ? { innerWidth: 0, innerHeight: 0 } : window
  return {
    deviceBrand: apple ? 'apple' : undefined,
    deviceModel: apple?.[1] ?? android?.[2]?.trim(),
    osVersion: apple?.[2]?.replaceAll('_', '.') ?? android?.[1],
    platform: apple ? 'ios' : android ? 'android' : undefined,
    appVersion: '1.9.1',
    windowWidth: Math.min(size.innerWidth, 480),
    windowHeight: size.innerHeight,
    statusBarHeight: 0,
    safeBottom: 0,
  }
}

/** Read once a run. */
export const systemInfo = (): SystemInfo => (known ??= readSystem())

export const isOnline = () => typeof navigator === 'undefined' || navigator.onLine

function listen(target: EventTarget | undefined, names: string[], listener: () => void): () => void {
  for (const name of names) target?.addEventListener(name, listener)
  return () => {
    for (const name of names) target?.removeEventListener(name, listener)
  }
}

const windowTarget = () => (typeof window === 'undefined' ? undefined : window)
const documentTarget = () => (typeof document === 'undefined' ? undefined : document)

export const onNetworkChange = (changed: (online: boolean) => void) => listen(windowTarget(), ['online', 'offline'], () => changed(isOnline()))

export const onAppShow = (shown: () => void) =>
  listen(documentTarget(), ['visibilitychange'], () => {
    if (document.visibilityState === 'visible') shown()
  })

export const onAppHide = (hidden: () => void) =>
  listen(documentTarget(), ['visibilitychange'], () => {
    if (document.visibilityState === 'hidden') hidden()
  })

/** Rejections that their sender has dealt with need no report. */
export function catchStrayErrors(isDealtWith: (reason: unknown) => boolean) {
  addEventListener('unhandledrejection', (event) => {
    if (isDealtWith(event.reason)) event.preventDefault()
  })
}
