import { sandbox } from '@/settings'
import { tellAll } from './listeners'
import type { LocalFile } from './localFiles'

// What the phone says to the app. In the sandbox the one that plays it speaks in its place.

/** What the phone, or the app that was asked, answered instead of doing it. */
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
  /** The phone will not ask again; only its settings can change it. */
  refusedForGood: string[]
}

/** The parts of a photo that show a card, by name. "all" is the whole card. Empty when no card was found. */
export type CardCuts = Record<string, LocalFile>

/** In the sandbox these belong to the payment app that its phone plays; a POST there pays. */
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

/** The text with which another app opened this one. In the sandbox `?launch=` in the address stands for that app. */
export function launchArguments(): string {
  if (launchText !== undefined) return launchText
  return sandbox && typeof location !== 'undefined' ? (new URLSearchParams(location.search).get('launch') ?? '') : ''
}

export function clearLaunchArguments() {
  launchText = ''
  if (!sandbox || !new URLSearchParams(location.search).has('launch')) return
  // A reload must not open them again.
  const address = new URL(location.href)
  address.searchParams.delete('launch')
  history.replaceState(history.state, '', address)
}

export function setLaunchArguments(text: string) {
  launchText = text
}
