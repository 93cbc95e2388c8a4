import { defineStore } from 'pinia'
import { markRaw, toRaw } from 'vue'
import { asTeamNotice, type BroadcastMessage, type ReadReceipt, type TeamNotice } from '@/platform/im'
import { tabBar } from '@/platform/pages'
import type { AuctionUnreadCounts } from '@/serve/auction'
import { currentUserId, accountKey } from '@/utils/account'
import { asListOf, asMapOf, asRecord, asText, or, type Read } from '@/platform/records'
import { storeRecordsSeparately } from './recordStorage'
import './persist'
import {
  asSessionMap,
  asSessions,
  keepSession,
  markReadIn,
  mergeSessions,
  sessionsOf,
  sortSessions,
  toMap,
  markSessionsRead,
  type KeptSession,
  type SessionMap,
} from './sessionOrder'

const asAccount = asRecord({
  /** In the order of the message tab. */
  orderedP2PSessions: asSessions,
  orderedSessionsFriends: asSessions,
  sessionP2PMap: asSessionMap,
  sysMsgList: asSessionMap,
  contractMsgList: asSessionMap,
  subPushMsgList: asSessionMap,
})
export type AccountSessions = Read<typeof asAccount>

const noSessions = (): AccountSessions => ({
  orderedP2PSessions: [],
  orderedSessionsFriends: [],
  sessionP2PMap: {},
  sysMsgList: {},
  contractMsgList: {},
  subPushMsgList: {},
})

/** Validates the fields that contain data from other people. The app itself writes the others. */
const asKept = asRecord({
  allSession: or(asMapOf(asAccount), {}),
  own: or(asAccount, noSessions()),
  workingOrder: or(asListOf(asText), []),
  sessionTeamMap: asSessionMap,
  orderedTeamSessions: asSessions,
  applyList: or(asMapOf(asMapOf(asTeamNotice)), {}),
})

export interface SeenAuctionCounts {
  endAuctionTotalCount: number
  onlineAuctionTotalCount: number
}

interface Friend {
  userId: number | string
}

/** Chats with platform accounts, which have their own lists. */
const platformLists = { 'p2p-10': 'sysMsgList', 'p2p-12': 'contractMsgList', 'p2p-11': 'subPushMsgList' } as const
const platformListOf = (id: string) => (Object.hasOwn(platformLists, id) ? platformLists[id as keyof typeof platformLists] : undefined)
/** A chat with a platform account that is never shown. */
const hiddenSession = 'p2p-7'
export const isPlatformChat = (id: string) => id === hiddenSession || platformListOf(id) !== undefined

const onlyFriends = (sessions: KeptSession[], friends: Record<string, Friend>) =>
  markRaw(sessions.filter(({ to }) => Object.hasOwn(friends, to)))

const noCounts = (): SeenAuctionCounts => ({ endAuctionTotalCount: 0, onlineAuctionTotalCount: 0 })

/** True for a pending application or invitation. */
export const isOpenNotice = ({ type, state }: TeamNotice) => state === 'none' && (type === 'applyTeam' || type === 'teamInvite')

/** Identifies an application or invitation when it is repeated or answered. */
export const isSameNotice = (known: TeamNotice, { type, from, to }: TeamNotice) =>
  known.type === type && known.from === from && known.to === to

export const showTabBadge = (index: number, count: number) =>
  tabBar.setBadge(index, count > 99 ? '99+' : count > 0 ? String(count) : undefined)

/** One-to-one chats of every account used on this device, and the counts for the badges. */
export const useSessionStore = defineStore('session', {
  state: () => ({
    /** By user id. */
    allSession: {} as Record<string, AccountSessions>,
    /** The current account's record in `allSession`, the same object. A separate one until the account has a record. */
    own: noSessions(),
    /** Ids of one-to-one chats as last delivered or sorted. `own.orderedP2PSessions` also lists chats that are no longer delivered. */
    workingOrder: [] as string[],
    sessionTeamMap: {} as SessionMap,
    orderedTeamSessions: [] as KeptSession[],

    /** Favourite contacts of the signed-in user, by their user id. */
    IMFriendsList: {} as Record<string, Friend>,
    /** By the signed-in user's id, then by time. */
    applyList: {} as Record<string, Record<string, TeamNotice>>,
    /** Newest first. */
    broadcastMsgs: [] as BroadcastMessage[],
    showBroadcastMsgsId: '',
    /** Read receipts of the other side, by session id. */
    msgsStatus: {} as Record<string, ReadReceipt>,

    unReadCount: { p2p: 0, team: 0, auction: {} as AuctionUnreadCounts },
    /** Unread messages from customer service. */
    qiUnread: 0,
    localAuction: noCounts(),
    /** By user id: numbers of consignments that the user has already seen. */
    localAuctionWithUser: {} as Record<string, SeenAuctionCounts>,
    /** By user id: the auctions' share of the badge of "我的". */
    tabMyAuctionUnreadWithUser: {} as Record<string, number>,
  }),
  persist(state) {
    const kept = asKept(state)
    // Stored separately, so the two are different objects after a start.
    Object.assign(state, kept, { own: kept?.allSession[accountKey()] ?? kept?.own })
  },
  stateStorage: storeRecordsSeparately('session'),
  getters: {
    sessionP2PMap: ({ own }): SessionMap => own.sessionP2PMap,
    sysMsgList: ({ own }): SessionMap => own.sysMsgList,
    contractMsgList: ({ own }): SessionMap => own.contractMsgList,
    subPushMsgList: ({ own }): SessionMap => own.subPushMsgList,
    orderedP2PSessions: ({ own, workingOrder }): KeptSession[] => sessionsOf(workingOrder, own.sessionP2PMap),
    orderedSessionsFriends(state): KeptSession[] {
      return onlyFriends(this.orderedP2PSessions, state.IMFriendsList)
    },
  },
  actions: {
    /** Makes the signed-in account's record the current one, and returns it. */
    activateRecord(): AccountSessions | undefined {
      const record = this.allSession[accountKey()]
      if (record) this.own = record
      return record
    },

    /** Takes the complete list from the chat service. */
    setSession(list?: readonly KeptSession[]) {
      const known = toRaw(this.activateRecord())
      if (!list?.length) return
      const p2p: KeptSession[] = []
      const teams: KeptSession[] = []
      const platform: Partial<Record<(typeof platformLists)[keyof typeof platformLists], SessionMap>> = {}
      for (const session of list.map(keepSession)) {
        const platformList = platformListOf(session.id)
        if (platformList) platform[platformList] = { [session.id]: session }
        else if (session.scene === 'team') teams.push(session)
        else if (session.id !== hiddenSession) p2p.push(session)
      }
      this.sessionTeamMap = { ...toRaw(this.sessionTeamMap), ...toMap(teams) }
      this.orderedTeamSessions = teams

      const ordered = mergeSessions(p2p, known?.orderedP2PSessions)
      const own = toRaw(this.own)
      this.own = {
        ...own,
        ...platform,
        orderedP2PSessions: ordered,
        orderedSessionsFriends: onlyFriends(ordered, toRaw(this.IMFriendsList)),
        sessionP2PMap: { ...own.sessionP2PMap, ...toMap(p2p) },
      }
      this.workingOrder = markRaw(p2p.map(({ id }) => id))
      const key = accountKey()
      if (key) this.allSession[key] = this.own
    },

    /** Updates one chat. Without `resort` it keeps its place in the list. */
    updateSession(changed: KeptSession, resort = true) {
      const session = keepSession(changed)
      this.activateRecord()
      const platformList = platformListOf(session.id)
      if (platformList) this.own[platformList] = { [session.id]: session }
      else if (session.scene === 'team') {
        this.sessionTeamMap[session.id] = session
        if (resort) this.orderedTeamSessions = sortSessions(toRaw(this.sessionTeamMap))
      } else if (session.id !== hiddenSession) {
        this.own.sessionP2PMap[session.id] = session
        if (resort) this.sortChats()
      }
    },
    sortChats() {
      this.workingOrder = sortSessions(toRaw(this.own.sessionP2PMap), accountKey()).map(({ id }) => id)
    },

    /** Marks chats as read in every list and map. */
    markRead(ids: readonly string[]) {
      this.activateRecord()
      const { own } = this
      for (const map of [own.sessionP2PMap, own.sysMsgList, own.contractMsgList, own.subPushMsgList]) markReadIn(map, ids)
      own.orderedP2PSessions = markSessionsRead(toRaw(own.orderedP2PSessions), ids)
      own.orderedSessionsFriends = markSessionsRead(toRaw(own.orderedSessionsFriends), ids)
    },

    /** Removes a one-to-one chat that the user has deleted. */
    delSessionCount({ id }: Pick<KeptSession, 'id'>) {
      this.activateRecord()
      const { own } = this
      delete own.sessionP2PMap[id]
      own.orderedP2PSessions = toRaw(own.orderedP2PSessions).filter((session) => session.id !== id)
      own.orderedSessionsFriends = onlyFriends(toRaw(own.orderedP2PSessions), this.IMFriendsList)
      this.workingOrder = this.workingOrder.filter((other) => other !== id)
    },
    /** Removes a chat from the working lists only. The account's record keeps it. */
    delSession({ id, scene }: Pick<KeptSession, 'id' | 'scene'>) {
      if (scene === 'team') {
        delete this.sessionTeamMap[id]
        this.orderedTeamSessions = sortSessions(toRaw(this.sessionTeamMap))
      } else {
        const own = toRaw(this.own)
        const { [id]: _gone, ...rest } = own.sessionP2PMap
        this.own = { ...own, sessionP2PMap: rest }
        this.sortChats()
      }
    },

    setFriendsList(friends: Friend[]) {
      for (const friend of friends) this.IMFriendsList[friend.userId] = friend
      this.activateRecord()
      const listed = onlyFriends(toRaw(this.own.orderedP2PSessions), this.IMFriendsList)
      if (listed.length > 0) this.own.orderedSessionsFriends = listed
    },
    deleteFriendsList(friends: Friend[]) {
      for (const { userId } of friends) delete this.IMFriendsList[userId]
      this.activateRecord()
      this.own.orderedSessionsFriends = onlyFriends(toRaw(this.own.orderedP2PSessions), this.IMFriendsList)
    },

    setApplyList(notices: readonly TeamNotice[]) {
      for (const notice of notices) this.updateApplyList(notice)
    },
    updateApplyList(notice: TeamNotice) {
      const key = accountKey()
      if (!key) return
      const known = Object.entries(this.applyList[key] ?? {})
      // Notices arrive in any order. Only the latest one about the same application or invitation counts.
      if (known.some(([, one]) => isSameNotice(one, notice) && one.time > notice.time)) return
      this.applyList[key] = { ...Object.fromEntries(known.filter(([, one]) => !isSameNotice(one, notice))), [notice.time]: notice }
    },

    setBroadcastMsgs(messages: readonly BroadcastMessage[]) {
      const ids = new Set(messages.map(({ id }) => id))
      const known = toRaw(this.broadcastMsgs).filter(({ id }) => !ids.has(id))
      this.broadcastMsgs = [...messages, ...known]
    },
    setBroadcastMsgsId(id: string) {
      this.showBroadcastMsgsId = id
    },

    updateMSgs(receipts: readonly ReadReceipt[]) {
      for (const receipt of receipts) {
        const known = Number(this.msgsStatus[receipt.sessionId]?.msgReceiptTime) || 0
        if (!known || Number(receipt.msgReceiptTime) > known) this.msgsStatus[receipt.sessionId] = receipt
      }
    },

    setSessionUnread<Kind extends 'p2p' | 'team' | 'auction'>(kind: Kind, count: Kind extends 'auction' ? AuctionUnreadCounts : number) {
      Object.assign(this.unReadCount, { [kind]: count })
    },
    /** Updates the badge of "我的": unread messages from customer service plus news about auctions. */
    updateQiUnread(count: number | string = 0) {
      if (!(Number(count) >= 0)) return
      this.qiUnread = Number(count)
      showTabBadge(3, this.qiUnread + Math.max(0, this.tabMyAuctionUnreadWithUser[currentUserId()] ?? 0))
    },
    setTabMyAuctionUnreadWithUser(count: number) {
      const key = accountKey()
      if (key) this.tabMyAuctionUnreadWithUser[key] = count
    },
    /** Marks all current consignments of one kind as seen. Does nothing before their number is loaded. */
    setLocalAuction(kind: keyof SeenAuctionCounts) {
      const count = this.unReadCount.auction[kind]
      if (count === undefined) return
      this.localAuction[kind] = count
      const key = accountKey()
      if (key) this.localAuctionWithUser[key] = { ...this.localAuction }
    },
    clearLocalAuction() {
      this.localAuction = noCounts()
    },

    /** Call at each change of account. Keeps the records in `allSession`. */
    clear() {
      this.own = noSessions()
      this.workingOrder = []
      this.sessionTeamMap = {}
      this.orderedTeamSessions = []
      this.msgsStatus = {}
      this.IMFriendsList = {}
    },
  },
})
