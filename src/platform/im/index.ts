// The chat service as the app sees it. Another service's client can take the place of this one
// by filling the same handles.
import { shallowReactive, watch } from 'vue'
import { sandbox } from '@/settings'
import { fetchLater } from '../later'
import { createCallKit, type CallKit } from './calls'
import type { ChatClient, ClientOptions } from './client'
import { createServiceKit, type ServiceKit } from './service'
import type * as Kit from './kit'
import type { ChatStore, StoreOptions } from './store'

export type { ChatClient, ChatEvents } from './client'
export type { ConnectState } from './connection'
export { compareSessions, isByPlatform, readExtension, sessionFields, type IMMessage, type IMSession } from './messages'
export { plainName } from './names'
export { AT_ALL_ACCOUNT, createPushInfo } from './pushInfo'
export {
  asTeamNotice,
  ChatError,
  codes as chatCodes,
  isLost,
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
  /** Connection, events, and the calls that go past the store. Absent until the first start. */
  $UIKitNIM?: ChatClient
  /** The account's chats, reactive. Absent until the first start. */
  $UIKitStore?: ChatStore
  readonly $UIKitQiYuKit: ServiceKit
  readonly $UIKitCallKit: CallKit
}

/** An effect that reads a handle runs again when it is filled. */
export const kits: Kits = shallowReactive({ $UIKitQiYuKit: createServiceKit(), $UIKitCallKit: createCallKit() })

/** The app opens pages before it starts the chats. Resolves with true once these are connected; after 5 s nobody waits on. */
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

let starts = 0
/** Those of the handles, until they are stopped. */
let standing: Chats | undefined
let isRunning = false

/**
 * Fills the handles for an account, at once: what is written there goes out when `startChat` has connected them.
 * For pages that bring the chats' code themselves.
 */
export function standChats({ createClient, createStore }: typeof Kit, options: ClientOptions & StoreOptions): Chats {
  if (standing?.client.options.account === options.account) return standing
  // Without any, a start of this account may be under way.
  if (standing) stopChat()
  const client = createClient(options)
  standing = { client, store: createStore(client, options) }
  kits.$UIKitNIM = client
  kits.$UIKitStore = standing.store
  kits.$UIKitQiYuKit.follow(client)
  return standing
}

/**
 * The same, and `kits.$UIKitNIM.connect()` then connects the account. The code comes with the first start.
 * Resolves with nothing when another start, or `stopChat`, came in between.
 */
export async function startChat(options: ClientOptions & StoreOptions): Promise<Chats | undefined> {
  if (standing?.client.options.account !== options.account) stopChat()
  const start = (starts += 1)
  const kit = await fetchLater(() => import('./kit'))
  if (start !== starts) return undefined
  const chats = standChats(kit, options)
  chats.client.renew(options)
  isRunning = true
  return chats
}

/** For a user who does not want to wait for the next attempt. */
export function reconnectChat() {
  if (isRunning) kits.$UIKitNIM?.connect()
}

/**
 * For a token that took the place of another: the account's chats go on with it, those on screen too.
 * False when they don't run, and have to be started.
 */
export function renewChat(account: string, token: string, onWrongToken?: () => void): boolean {
  const client = kits.$UIKitNIM
  if (!isRunning || client?.options.account !== account) return false
  client.renew({ token, onWrongToken })
  client.connect()
  return true
}

/** Nothing goes on running, nothing of the account is left. The stopped handles stay until the next start. */
export function stopChat() {
  starts += 1
  isRunning = false
  standing = undefined
  kits.$UIKitQiYuKit.follow(undefined)
  kits.$UIKitNIM?.disconnect()
  kits.$UIKitStore?.destroy()
}

// Walks, measurements and a developer's console reach the chat through the page.
if (sandbox) Object.assign(globalThis, { kits, startChat, stopChat })
