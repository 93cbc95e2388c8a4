import { watch } from 'vue'
import { emit, on } from '@/platform/events'
import { createPushInfo, isByPlatform, kits, renewChat, startChat, stopChat, type IMMessage, type IMSession } from '@/platform/im'
import { reportError } from '@/platform/reports'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { silentOptions, type LoadOptions } from '@/serve/request'
import { userApi, type IMTokenInfo } from '@/serve/user'
import { settings } from '@/settings'
import { currentUserId, isMe, isSignedIn } from '@/utils/account'
import { MessageCode } from '@/utils/cardData'
import { isIosApp } from '@/utils/device'
import { globalData } from '@/utils/globalData'
import { getMsgSummary } from '@/utils/messageText'
import { asTrusted, asNumber, asRecord, readJson } from '@/platform/records'
import { createDebounce, createThrottle } from '@/utils/timing'
import { refreshAuctionBadge, refreshUnreadBadges } from './badges'
import { identifyUser } from './customerService'
import { loadFriends } from './friends'
import { useSessionStore } from '@/store/session'
import { useTeamSessionStore } from '@/store/teamSession'
import { useUserStore } from '@/store/user'

// In a burst of events, the badges are counted at once and after the last event.
const refreshAtOnce = createThrottle(() => refreshUnreadBadges(), 500)
const refreshAfterwards = createDebounce(() => refreshUnreadBadges(), 500)
function badgesChanged() {
  refreshAtOnce()
  refreshAfterwards()
}

/** Copies the chat client's sessions to the stores. */
export function syncSessionStores(sessions: readonly IMSession[] = []): void {
  if (sessions.length > 0) {
    useSessionStore().setSession(sessions)
    useTeamSessionStore().setSession(sessions)
  }
  refreshAfterwards()
}

const leftTeam = ({ lastMsg }: IMSession) => lastMsg?.type === 'notification' && lastMsg.attach?.type === 'leaveTeam' && isMe(lastMsg.from)

/** True when the last message is the platform's notice that one of the user's auctions has changed. */
function isAuctionNotice({ id, lastMsg }: IMSession): boolean {
  const attach = lastMsg?.type === 'custom' ? lastMsg.attach : undefined
  return (
    id === 'p2p-10' && attach?.msgType === MessageCode.notice && readJson(attach.data, asRecord({ eventType: asNumber }))?.eventType === 1
  )
}

function handleSession(session: IMSession) {
  if (globalData.$ISClickSESSION) {
    globalData.$ISClickSESSION = false
    // The user has just opened this chat. The chat list clears the unread count later, once the chat's page covers the list.
    if (session.unread === 0) return
  }
  if (session.scene === 'team' && leftTeam(session)) return
  const store = session.scene === 'team' ? useTeamSessionStore() : useSessionStore()
  store.updateSession(session, false)
  badgesChanged()
  if (isAuctionNotice(session)) void refreshAuctionBadge()
}

const showServiceCount = createDebounce((count: number) => useSessionStore().updateQiUnread(count), 500)

let unsubscribers: (() => void)[] = []

/** Updates stores and badges after each event of the chat client. */
export function addNimListen(): void {
  const client = kits.$UIKitNIM
  if (!client) return
  offNimListen()
  const session = useSessionStore()
  kits.$UIKitQiYuKit.addUnreadCountChangeListener({ register: true }, showServiceCount)
  unsubscribers = [
    () => kits.$UIKitQiYuKit.addUnreadCountChangeListener({ register: false }, showServiceCount),
    client.on('sysMsg', (notice) => {
      session.setApplyList([notice])
      badgesChanged()
    }),
    client.on('myTeamMembers', (members) => {
      useTeamSessionStore().updateBitSeeions(members)
      badgesChanged()
    }),
    client.on('broadcastMsgs', (messages) => session.setBroadcastMsgs(messages)),
    client.on('updateSession', handleSession),
    client.on('msg', (message) => {
      if (message.type !== 'custom' || !isByPlatform(message)) return
      // All members of a group get the message at once. The delay spreads their requests to the backend.
      setTimeout(() => emit('news', message), message.scene === 'team' ? Math.random() * 10_000 : 0)
    }),
    client.on('deleteSession', (gone) => {
      session.delSessionCount(gone)
      useTeamSessionStore().delSession(gone)
      badgesChanged()
    }),
    client.on('msgReceipts', (receipts) => session.updateMSgs(receipts)),
    // Messages that arrived while the app was in the background cause no events.
    watch(
      client.connectState,
      (state) => {
        if (state !== 'connected') return
        syncSessionStores(kits.$UIKitStore?.uiStore.sessionList)
        emit('news')
      },
      { immediate: true },
    ),
  ]
}

export function offNimListen(): void {
  for (const stop of unsubscribers.splice(0)) stop()
  refreshAfterwards.cancel()
  showServiceCount.cancel()
}

/** Options for creating the chat client of an account. */
export const chatOptions = (account: string) => ({
  account,
  appkey: settings.chatAppKey,
  sendMsgBefore: async (message: IMMessage) => ({ ...message, pushInfo: createPushInfo(message, getMsgSummary(message)) }),
})

/** The account whose chat client is running or starting. */
let runningAccount = ''

const retryDelayMs = 15_000
let retry: ReturnType<typeof setTimeout> | undefined

/** Starts the chats again after a delay, or earlier when the app or the network is back. */
function resumeLater() {
  runningAccount = ''
  clearTimeout(retry)
  // Silent, because a refusal would otherwise show a message or a captcha each time.
  retry = setTimeout(() => void resumeChats(silentOptions), retryDelayMs)
}

/**
 * Starts chats, calls and customer service for an account, and stops those of the previous one.
 * `onWrongToken` is called when the chat service rejects the token.
 */
export async function initNim(account: string, token: string, onWrongToken?: () => void): Promise<void> {
  offNimListen()
  runningAccount = String(account)
  const started = await startChat({ ...chatOptions(runningAccount), token, onWrongToken }).catch((error: unknown) => {
    // Lets `resumeChats` try again the next time the app is opened.
    runningAccount = ''
    throw error
  })
  if (!started) return
  const { $UIKitCallKit: calls, $UIKitQiYuKit: service } = kits
  const authConfig = readJson(settings.pushCertificates, asTrusted<{ apnsCertificateName?: string }>) ?? {}
  const { apnsCertificateName } = authConfig
  started.client.getNIM().offlinePush.setOfflinePushConfig({ authConfig })
  const callOptions = { appKey: settings.chatAppKey, account, token, apnsCername: apnsCertificateName, pkCername: '' }
  calls.initConfig(callOptions, ({ code }) => code === 200 && calls.login({ account, token }))
  service.initSdk({ appKey: settings.serviceAppKey, appName: 'Tessaro', ...(isIosApp && { pkCername: apnsCertificateName }) })
  useSessionStore().updateQiUnread(service.allUnreadCount())
  identifyUser()
  // Before connecting: the first events deliver everything that arrived while the app was closed.
  addNimListen()
  started.client.connect()
  void loadFriends()
}

/** Starts the signed-in user's chats with a stored token, unless they are already running. */
export async function initNimIfLoggedIn(account: string, token: string, loadOptions?: LoadOptions): Promise<void> {
  if (isSignedIn() && isMe(account) && runningAccount !== String(account))
    await initNim(account, token, () => void fetchImToken(loadOptions))
}

/** Starts the signed-in user's chats with a new token. Returns the backend's result code. */
export async function fetchImToken(loadOptions?: LoadOptions): Promise<number | undefined> {
  const userId = currentUserId()
  let info: IMTokenInfo | undefined
  let reply: Awaited<ReturnType<typeof userApi.getImToken>>
  try {
    reply = await userApi.getImToken(undefined, loadOptions)
    if (reply?.resultCode === 200 && reply.data?.code === 200) info = reply.data.info
  } finally {
    if (!info && currentUserId() === userId) {
      // A stored token would be the one that the chat service has rejected.
      removeStorage('IMToken')
      resumeLater()
    }
  }
  // The account may have changed during the request.
  if (info && isSignedIn() && (!currentUserId() || isMe(info.accid))) {
    setStorage('IMToken', JSON.stringify(info))
    useUserStore().setIMToken(info)
    // If the new token is rejected too, the next attempt waits.
    if (renewChat(String(info.accid), info.token, resumeLater)) runningAccount = String(info.accid)
    else {
      clearSessions()
      void initNim(info.accid, info.token, resumeLater)
    }
  }
  return reply?.resultCode
}

/** Starts the signed-in user's chats if they aren't running. A stored token is used only for the account it was issued to. */
export async function resumeChats(loadOptions?: LoadOptions): Promise<void> {
  if (!currentUserId() || isMe(runningAccount)) return
  const kept = readJson(getStorage('IMToken'), asTrusted<IMTokenInfo>)
  if (kept && isMe(kept.accid)) await initNimIfLoggedIn(kept.accid, kept.token, loadOptions)
  else await fetchImToken(loadOptions)
}

/** Removes the previous account's chats from the screen. */
function clearSessions() {
  useSessionStore().clear()
  useTeamSessionStore().clear()
}

/** Stops chats, calls and customer service. The user stays signed in to the app. */
export function logout(): void {
  runningAccount = ''
  offNimListen()
  for (const kit of [kits.$UIKitCallKit, kits.$UIKitQiYuKit]) {
    try {
      kit.logout()
    } catch (error) {
      reportError(error)
    }
  }
  stopChat()
  clearSessions()
  const session = useSessionStore()
  session.setSessionUnread('auction', {})
  session.clearLocalAuction()
  session.updateQiUnread(0)
  refreshUnreadBadges()
}

on('accountReset', () => {
  // The chats may have started before the user's id was known.
  if (!isMe(runningAccount)) return logout()
  syncSessionStores(kits.$UIKitStore?.uiStore.sessionList)
  useSessionStore().setApplyList(kits.$UIKitStore?.uiStore.applyMsgList ?? [])
  void loadFriends()
})
