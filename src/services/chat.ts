import { watch } from 'vue'
import { emit, on } from '@/platform/events'
import { createPushInfo, isByPlatform, kits, renewChat, startChat, stopChat, type IMMessage, type IMSession } from '@/platform/im'
import { reportError } from '@/platform/reports'
import { getStorage, setStorage } from '@/platform/storage'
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
import { introduceVisitor } from './customerService'
import { learnFriends } from './friends'
import { useSessionStore } from '@/store/session'
import { useTeamSessionStore } from '@/store/teamSession'
import { useUserStore } from '@/store/user'

// A burst of events counts the badges twice: at once, and after its last change.
const refreshAtOnce = createThrottle(() => refreshUnreadBadges(), 500)
const refreshAfterwards = createDebounce(() => refreshUnreadBadges(), 500)
function badgesChanged() {
  refreshAtOnce()
  refreshAfterwards()
}

/** Hands the running chats to the stores that remember them. */
export function syncSessionStores(sessions: readonly IMSession[] = []): void {
  if (sessions.length > 0) {
    useSessionStore().setSession(sessions)
    useTeamSessionStore().setSession(sessions)
  }
  refreshAfterwards()
}

const leftTeam = ({ lastMsg }: IMSession) => lastMsg?.type === 'notification' && lastMsg.attach?.type === 'leaveTeam' && isMe(lastMsg.from)

/** The platform's notice that something changed about the user's auctions. */
function isAuctionNews({ id, lastMsg }: IMSession): boolean {
  const attach = lastMsg?.type === 'custom' ? lastMsg.attach : undefined
  return (
    id === 'p2p-10' && attach?.msgType === MessageCode.notice && readJson(attach.data, asRecord({ eventType: asNumber }))?.eventType === 1
  )
}

function takeSession(session: IMSession) {
  if (globalData.$ISClickSESSION) {
    globalData.$ISClickSESSION = false
    // The echo of the user's own tap: the list takes the number away when the chat covers it. News of another chat is none.
    if (session.unread === 0) return
  }
  if (session.scene === 'team' && leftTeam(session)) return
  const store = session.scene === 'team' ? useTeamSessionStore() : useSessionStore()
  store.updateSession(session, false)
  badgesChanged()
  if (isAuctionNews(session)) void refreshAuctionBadge()
}

const takeServiceCount = createDebounce((count: number) => useSessionStore().updateQiUnread(count), 500)

let leave: (() => void)[] = []

/** Keeps stores and badges in step with the running chats. */
export function addNimListen(): void {
  const client = kits.$UIKitNIM
  if (!client) return
  offNimListen()
  const session = useSessionStore()
  kits.$UIKitQiYuKit.addUnreadCountChangeListener({ register: true }, takeServiceCount)
  leave = [
    () => kits.$UIKitQiYuKit.addUnreadCountChangeListener({ register: false }, takeServiceCount),
    client.on('sysMsg', (notice) => {
      session.setApplyList([notice])
      badgesChanged()
    }),
    client.on('myTeamMembers', (members) => {
      useTeamSessionStore().updateBitSeeions(members)
      badgesChanged()
    }),
    client.on('broadcastMsgs', (messages) => session.setBroadcastMsgs(messages)),
    client.on('updateSession', takeSession),
    client.on('msg', (message) => {
      if (message.type !== 'custom' || !isByPlatform(message)) return
      // All members of a group hear of it at once: their questions to the backend come one after the other.
      setTimeout(() => emit('news', message), message.scene === 'team' ? Math.random() * 10_000 : 0)
    }),
    client.on('deleteSession', (gone) => {
      session.delSessionCount(gone)
      useTeamSessionStore().delSession(gone)
      badgesChanged()
    }),
    client.on('msgReceipts', (receipts) => session.updateMSgs(receipts)),
    // What came while the app was away is no event.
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
  for (const stop of leave.splice(0)) stop()
  refreshAfterwards.cancel()
  takeServiceCount.cancel()
}

/** How the chats of an account are made, whoever needs them first. */
export const chatOptions = (account: string) => ({
  account,
  appkey: settings.chatAppKey,
  sendMsgBefore: async (message: IMMessage) => ({ ...message, pushInfo: createPushInfo(message, getMsgSummary(message)) }),
})

/** Whose chats run, or are starting. */
let running = ''

/**
 * Starts chats, calls and customer service for an account; whatever ran before ends.
 * `onWrongToken`: the service no longer takes the token.
 */
export async function initNim(account: string, token: string, onWrongToken?: () => void): Promise<void> {
  offNimListen()
  running = String(account)
  const started = await startChat({ ...chatOptions(running), token, onWrongToken }).catch((error: unknown) => {
    // The next return to the app tries again.
    running = ''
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
  introduceVisitor()
  // First: the connection begins with all that came while the app was closed.
  addNimListen()
  started.client.connect()
  void learnFriends()
}

/** Starts the signed-in user's chats with a kept token, unless they run already. */
export async function initNimIfLoggedIn(account: string, token: string): Promise<void> {
  if (isSignedIn() && isMe(account) && running !== String(account)) await initNim(account, token, () => void fetchImToken())
}

/** Starts the signed-in user's chats with a new token. Resolves with the backend's result code. */
export async function fetchImToken(): Promise<number | undefined> {
  const reply = await userApi.getImToken()
  const info = reply?.resultCode === 200 && reply.data?.code === 200 ? reply.data.info : undefined
  // Meanwhile somebody else may have signed in, or nobody be left.
  if (info && isSignedIn() && (!currentUserId() || isMe(info.accid))) {
    setStorage('IMToken', JSON.stringify(info))
    useUserStore().setIMToken(info)
    // A fresh token that is refused is not asked for again at once: the next return to the app tries again.
    const giveUp = () => void (running = '')
    if (renewChat(String(info.accid), info.token, giveUp)) running = String(info.accid)
    else {
      clearSessions()
      void initNim(info.accid, info.token, giveUp)
    }
  }
  return reply?.resultCode
}

/** Whenever the signed-in user's chats should run: a kept token serves only the person to whom it was given. */
export async function resumeChats(): Promise<void> {
  if (!currentUserId() || isMe(running)) return
  const kept = readJson(getStorage('IMToken'), asTrusted<IMTokenInfo>)
  if (kept && isMe(kept.accid)) await initNimIfLoggedIn(kept.accid, kept.token)
  else await fetchImToken()
}

/** Nothing on screen is left of earlier chats. */
function clearSessions() {
  useSessionStore().clear()
  useTeamSessionStore().clear()
}

/** Ends the chats; what is signed in stays signed in. */
export function logout(): void {
  running = ''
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
  // Whose these chats are may be known only after they have started.
  if (!isMe(running)) return logout()
  syncSessionStores(kits.$UIKitStore?.uiStore.sessionList)
  useSessionStore().setApplyList(kits.$UIKitStore?.uiStore.applyMsgList ?? [])
  void learnFriends()
})
