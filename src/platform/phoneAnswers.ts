import { sandbox } from '@/settings'
import { tellAll } from './listeners'
import type { LocalFile } from './localFiles'

// Responses and events from the phone to the app. In the sandbox they come from the simulated phone.

/** The phone or another app has refused or failed a request. */
export class PhoneError extends Error {
  readonly code: number

  constructor(code: number, message = '') {
    super(message)
    this.code = code
  }
}

export interface AppleIdentity {
  authorizationCode?: string
  email?: string
  fullName?: Record<string, string>
  identityToken?: string
  openId?: string
  realUserStatus?: number
}

export interface PermissionAnswer {
  granted: string[]
  refused: string[]
  /** Can only be changed in the phone's settings. */
  refusedForGood: string[]
}

/** Cropped parts of a card photo by name; "all" is the whole card. Empty when no card was found. */
export type CardCuts = Record<string, LocalFile>

/** True for payment links of the simulated payment app. A POST to the link pays. */
export const isPayAddress = (url: string) => sandbox && url.includes('/sandbox/pay')

// Push messages and launch arguments

export interface PushMessage {
  payload?: { sessionType?: string; sessionId?: string }
}

const pushClicks = new Set<(message: PushMessage) => void>()

export function onPushClick(clicked: (message: PushMessage) => void): () => void {
  pushClicks.add(clicked)
  return () => void pushClicks.delete(clicked)
}

export const tapPush = (message: PushMessage) => tellAll(pushClicks, message)

let launchText: string | undefined

/** The text that another app passed when it opened this one. In the sandbox `?launch=` in the address replaces it. */
export function launchArguments(): string {
  if (launchText !== undefined) return launchText
  return sandbox && typeof location !== 'undefined' ? (new URLSearchParams(location.search).get('launch') ?? '') : ''
}

export function clearLaunchArguments() {
  launchText = ''
  if (!sandbox || !new URLSearchParams(location.search).has('launch')) return
  // A reload must not use the arguments again.
  const address = new URL(location.href)
  address.searchParams.delete('launch')
  history.replaceState(history.state, '', address)
}

export function setLaunchArguments(text: string) {
  launchText = text
}
