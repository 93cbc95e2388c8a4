import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import { asTeamNotice, type BroadcastMessage, type ReadReceipt, type TeamNotice } from '@/platform/im'
import { tabBar } from '@/platform/pages'
import type { AuctionUnreadCounts } from '@/serve/auction'
import { currentUserId, ownKey } from '@/utils/account'
import { asMapOf, asRecord, or, type Read } from '@/platform/records'
import { keepApart } from './keepApart'
import './persist'
import {
  asSessionMap,
  asSessions,
  keepSession,
  markReadIn,
  mergeSessions,
  sortSessions,
  withRead,
  type KeptSession,
  type SessionMap,
} from './sessionOrder'

const accountFields = {
  /** In the order of the message tab. */
  orderedP2PSessions: asSessions,
  orderedSessionsFriends: asSessions,
  sessionP2PMap: asSessionMap,
  sysMsgList: asSessionMap,
  contractMsgList: asSessionMap,
  subPushMsgList: asSessionMap,
}
const asAccount = asRecord(accountFields)
export type AccountSessions = Read<typeof asAccount>

/** What people have written. The rest is the app's own. */
const asKept = asRecord({
  ...accountFields,
  allSession: or(asMapOf(asAccount), {}),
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

/** Accounts of the platform whose messages have lists of their own. */
const platformLists = { 'p2p-10': 'sysMsgList', 'p2p-12': 'contractMsgList', 'p2p-11': 'subPushMsgList' } as const
const listOf = (id: string) => (Object.hasOwn(platformLists, id) ? platformLists[id as keyof typeof platformLists] : undefined)
/** Another one, which is never shown. */
const hiddenSession = 'p2p-7'
export const isPlatformChat = (id: string) => id === hiddenSession || listOf(id) !== undefined

const noCounts = (): SeenAuctionCounts => ({ endAuctionTotalCount: 0, onlineAuctionTotalCount: 0 })

/** An application or invitation that waits for an answer. */
export const isOpenNotice = ({ type, state }: TeamNotice) => state === 'none' && (type === 'applyTeam' || type === 'teamInvite')

/** An application or invitation that is made again, or answered, is still one. */
export const isSameNotice = (known: TeamNotice, { type, from, to }: TeamNotice) =>
  known.type === type && known.from === from && known.to === to

export const showTabBadge = (index: number, count: number) =>
  tabBar.setBadge(index, count > 99 ? '99+' : count > 0 ? String(count) : undefined)

/** One-to-one chats, for each account that was signed in here, and the counts behind the badges. */
export const useSessionStore = defineStore('session', {
  state: () => ({
    /** By account. */
    allSession: {} as Record<string, AccountSessions>,
    // Of the present account. `sessionP2PMap` is the map of its record.
    sessionP2PMap: {} as SessionMap,
    orderedP2PSessions: [] as KeptSession[],
    orderedSessionsFriends: [] as KeptSession[],
    sessionTeamMap: {} as SessionMap,
    orderedTeamSessions: [] as KeptSession[],
    sysMsgList: {} as SessionMap,
    contractMsgList: {} as SessionMap,
    subPushMsgList: {} as SessionMap,

    /** By user id: the favourite contacts of whoever is signed in. */
    IMFriendsList: {} as Record<string, Friend>,
    /** By account, then by time. */
    applyList: {} as Record<string, Record<string, TeamNotice>>,
    /** Newest first. */
    broadcastMsgs: [] as BroadcastMessage[],
    showBroadcastMsgsId: '',
    /** By session: how far the other side has read. */
    msgsStatus: {} as Record<string, ReadReceipt>,

    unReadCount: { p2p: 0, team: 0, auction: {} as AuctionUnreadCounts },
    /** Of customer service. */
    qiUnread: 0,
    localAuction: noCounts(),
    /** By user id: the consignments that the user has seen. */
    localAuctionWithUser: {} as Record<string, SeenAuctionCounts>,
    /** By user id: what auctions add to the badge of "我的". */
    tabMyAuctionUnreadWithUser: {} as Record<string, number>,
  }),
  persist: (state) => Object.assign(state, asKept(state)),
  keeper: keepApart('session'),
  actions: {
    /** The account's record, which the working map is a part of from here on. */
    ownRecord(): AccountSessions | undefined {
      const record = this.allSession[ownKey()]
      if (record) this.sessionP2PMap = record.sessionP2PMap
      return record
    },
    onlyFriends(sessions: KeptSession[]) {
      return sessions.filter(({ to }) => Object.hasOwn(this.IMFriendsList, to))
    },

    /** The whole list as the chat delivers it. */
    setSession(list?: readonly KeptSession[]) {
      const known = toRaw(this.ownRecord())
      if (!list?.length) return
      const p2p: KeptSession[] = []
      const teams: KeptSession[] = []
      const platform: Partial<Record<(typeof platformLists)[keyof typeof platformLists], SessionMap>> = {}
      for (const session of list.map(keepSession)) {
        const own = listOf(session.id)
        if (own) platform[own] = { [session.id]: session }
        else if (session.scene === 'team') teams.push(session)
        else if (session.id !== hiddenSession) p2p.push(session)
      }
      const byId = (sessions: KeptSession[]) => Object.fromEntries(sessions.map((session) => [session.id, session]))
      Object.assign(this, platform)
      this.sessionP2PMap = { ...toRaw(this.sessionP2PMap), ...byId(p2p) }
      this.sessionTeamMap = { ...toRaw(this.sessionTeamMap), ...byId(teams) }
      this.orderedP2PSessions = p2p
      this.orderedTeamSessions = teams

      const key = ownKey()
      if (!key) return
      const ordered = mergeSessions(p2p, known?.orderedP2PSessions)
      this.orderedSessionsFriends = this.onlyFriends(ordered)
      const { orderedSessionsFriends, sessionP2PMap, sysMsgList, contractMsgList, subPushMsgList } = toRaw(this.$state)
      this.allSession[key] = {
        orderedP2PSessions: ordered,
        orderedSessionsFriends,
        sessionP2PMap,
        sysMsgList,
        contractMsgList,
        subPushMsgList,
      }
    },

    /** One changed chat. Without `resort` it keeps its place, but rows show its new content. */
    updateSession(changed: KeptSession, resort = true) {
      const session = keepSession(changed)
      const record = this.ownRecord()
      const own = listOf(session.id)
      if (own) {
        this[own] = { [session.id]: session }
        if (record) record[own] = this[own]
      } else if (session.scene === 'team') {
        this.sessionTeamMap[session.id] = session
        if (resort) this.orderedTeamSessions = sortSessions(toRaw(this.sessionTeamMap))
      } else if (session.id !== hiddenSession) {
        this.sessionP2PMap[session.id] = session
        if (resort) this.sortOwn()
      }
    },
    sortOwn() {
      this.orderedP2PSessions = sortSessions(toRaw(this.sessionP2PMap), ownKey())
      this.orderedSessionsFriends = this.onlyFriends(toRaw(this.orderedP2PSessions))
    },

    /** The user has read these chats: in every list, and behind it. */
    markRead(ids: readonly string[]) {
      const record = this.ownRecord()
      for (const map of [this.sessionP2PMap, this.sysMsgList, this.contractMsgList, this.subPushMsgList]) markReadIn(map, ids)
      for (const lists of [this, record]) {
        if (!lists) continue
        lists.orderedP2PSessions = withRead(toRaw(lists.orderedP2PSessions), ids)
        lists.orderedSessionsFriends = withRead(toRaw(lists.orderedSessionsFriends), ids)
      }
    },

    /** The user deleted a one-to-one chat. */
    delSessionCount({ id }: Pick<KeptSession, 'id'>) {
      const record = this.ownRecord()
      const without = (sessions: KeptSession[]) => toRaw(sessions).filter((session) => session.id !== id)
      delete this.sessionP2PMap[id]
      this.orderedP2PSessions = without(this.orderedP2PSessions)
      this.orderedSessionsFriends = without(this.orderedSessionsFriends)
      if (!record) return
      record.orderedP2PSessions = without(record.orderedP2PSessions)
      record.orderedSessionsFriends = this.onlyFriends(toRaw(record.orderedP2PSessions))
    },
    /** Takes a chat out of the working lists only. */
    delSession({ id, scene }: Pick<KeptSession, 'id' | 'scene'>) {
      if (scene === 'team') {
        delete this.sessionTeamMap[id]
        this.orderedTeamSessions = sortSessions(toRaw(this.sessionTeamMap))
      } else {
        const { [id]: _gone, ...rest } = toRaw(this.sessionP2PMap)
        this.sessionP2PMap = rest
        this.sortOwn()
      }
    },

    setFriendsList(friends: Friend[]) {
      for (const friend of friends) this.IMFriendsList[friend.userId] = friend
      this.orderedSessionsFriends = this.onlyFriends(toRaw(this.orderedP2PSessions))
      const record = this.ownRecord()
      const listed = this.onlyFriends(toRaw(record?.orderedP2PSessions) ?? [])
      if (record && listed.length > 0) record.orderedSessionsFriends = listed
    },
    deleteFriendsList(friends: Friend[]) {
      for (const { userId } of friends) delete this.IMFriendsList[userId]
      this.orderedSessionsFriends = this.onlyFriends(toRaw(this.orderedP2PSessions))
      const record = this.ownRecord()
      if (record) record.orderedSessionsFriends = this.onlyFriends(toRaw(record.orderedP2PSessions))
    },

    setApplyList(notices: readonly TeamNotice[]) {
      for (const notice of notices) this.updateApplyList(notice)
    },
    updateApplyList(notice: TeamNotice) {
      const key = ownKey()
      if (!key) return
      const known = Object.entries(this.applyList[key] ?? {})
      // They come in any order: the latest says how it stands.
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
    /** Shows the unread messages of customer service and the news of auctions at "我的". */
    updateQiUnread(count: number | string = 0) {
      if (!(Number(count) >= 0)) return
      this.qiUnread = Number(count)
      showTabBadge(3, this.qiUnread + Math.max(0, this.tabMyAuctionUnreadWithUser[currentUserId()] ?? 0))
    },
    setTabMyAuctionUnreadWithUser(count: number) {
      const key = ownKey()
      if (key) this.tabMyAuctionUnreadWithUser[key] = count
    },
    /** The user has seen the present consignments of one kind, as far as they have come. */
    setLocalAuction(kind: keyof SeenAuctionCounts) {
      const count = this.unReadCount.auction[kind]
      if (count === undefined) return
      this.localAuction[kind] = count
      const key = ownKey()
      if (key) this.localAuctionWithUser[key] = { ...this.localAuction }
    },
    clearLocalAuction() {
      this.localAuction = noCounts()
    },

    /** Another sign-in begins. The records of all accounts stay. */
    clear() {
      this.sessionP2PMap = {}
      this.sessionTeamMap = {}
      this.orderedP2PSessions = []
      this.orderedSessionsFriends = []
      this.orderedTeamSessions = []
      this.sysMsgList = {}
      this.contractMsgList = {}
      this.subPushMsgList = {}
      this.msgsStatus = {}
      this.IMFriendsList = {}
    },
  },
})
