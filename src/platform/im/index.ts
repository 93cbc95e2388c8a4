// The app's interface to the chat service. Another service can replace this one by providing the same objects.
import { shallowReactive, watch } from 'vue'
import { sandbox } from '@/settings'
import { fetchLater } from '../lazyCode'
import { createCallKit, type CallKit } from './calls'
import type { ChatClient, ClientOptions } from './client'
import { createServiceKit, type ServiceKit } from './service'
import type * as Kit from './kit'
import type { ChatStore, StoreOptions } from './store'

export type { ChatClient, ChatEvents } from './client'
export type { ConnectState } from './connection'
export { compareSessions, isByPlatform, readExtension, sessionFields, type IMMessage, type IMSession } from './messages'
export { briefName, plainName } from './names'
export { AT_ALL_ACCOUNT, createPushInfo } from './pushInfo'
export {
  asTeamNotice,
  ChatError,
  codes as chatCodes,
  hasNoResponse,
  parseSessionId,
  type BroadcastMessage,
  type MessageAttach,
  type MessageType,
  type PushInfo,
  type ReadReceipt,
  type Scene,
  type ServiceProduct,
  type TeamMember,
  type TeamNotice,
  type TeamRecord,
  type UserCard,
} from './protocol'
export type { ChatStore, StoreOptions } from './store'

interface Kits {
  /** Connection, events, and calls that bypass the store. Undefined until the first start. */
  $UIKitNIM?: ChatClient
  /** The account's chats, reactive. Undefined until the first start. */
  $UIKitStore?: ChatStore
  readonly $UIKitQiYuKit: ServiceKit
  readonly $UIKitCallKit: CallKit
}

/** Reactive, so that effects run again when a kit becomes available. */
export const kits: Kits = shallowReactive({ $UIKitQiYuKit: createServiceKit(), $UIKitCallKit: createCallKit() })

/** Waits until the chats are connected, at most 5 s. Resolves with true when they are. */
export function whenConnected(): Promise<boolean> {
  const isConnected = () => kits.$UIKitNIM?.connectState.value === 'connected'
  if (kits.$UIKitNIM?.connectState.value === 'disconnected') reconnectChat()
  return new Promise((resolve) => {
    const stop = watch(isConnected, (connected) => connected && end())
    const timer = setTimeout(end, 5000)
    function end() {
      stop()
      clearTimeout(timer)
      resolve(isConnected())
    }
    if (isConnected()) end()
  })
}

interface Chats {
  client: ChatClient
  store: ChatStore
}

let startCount = 0
/** The objects in `kits`, until `stopChat`. */
let currentChats: Chats | undefined
let isRunning = false

/**
 * Creates an account's chats in `kits` without connecting them. Messages written before `startChat` are sent after it
 * connects. For pages that load the chat code themselves.
 */
export function prepareChats({ createClient, createStore }: typeof Kit, options: ClientOptions & StoreOptions): Chats {
  if (currentChats?.client.options.account === options.account) return currentChats
  // Only stops existing chats: without any, `startChat` may be loading code for this account.
  if (currentChats) stopChat()
  const client = createClient(options)
  currentChats = { client, store: createStore(client, options) }
  kits.$UIKitNIM = client
  kits.$UIKitStore = currentChats.store
  kits.$UIKitQiYuKit.setClient(client)
  return currentChats
}

/**
 * Loads the chat code and creates the account's chats in `kits`. The caller then runs `kits.$UIKitNIM.connect()`.
 * Resolves with nothing when `stopChat` or another start came in between.
 */
export async function startChat(options: ClientOptions & StoreOptions): Promise<Chats | undefined> {
  if (currentChats?.client.options.account !== options.account) stopChat()
  const start = (startCount += 1)
  const kit = await fetchLater(() => import('./kit'))
  if (start !== startCount) return undefined
  const chats = prepareChats(kit, options)
  chats.client.updateToken(options)
  isRunning = true
  return chats
}

/** Connects at once instead of waiting for the next attempt. */
export function reconnectChat() {
  if (isRunning) kits.$UIKitNIM?.connect()
}

/** Continues the account's chats with a renewed token. Returns false when the chats aren't running and have to be started. */
export function renewChat(account: string, token: string, onWrongToken?: () => void): boolean {
  const client = kits.$UIKitNIM
  if (!isRunning || client?.options.account !== account) return false
  client.updateToken({ token, onWrongToken })
  client.connect()
  return true
}

/** Disconnects the chats and clears the account's data. The objects in `kits` stay until the next start. */
export function stopChat() {
  startCount += 1
  isRunning = false
  currentChats = undefined
  kits.$UIKitQiYuKit.setClient(undefined)
  kits.$UIKitNIM?.disconnect()
  kits.$UIKitStore?.destroy()
}

// For walks, benchmarks and the developer console.
if (sandbox) Object.assign(globalThis, { kits, startChat, stopChat })
