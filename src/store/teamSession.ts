import { defineStore } from 'pinia'
import { shallowRef, toRaw } from 'vue'
import type { TeamMember, TeamRecord } from '@/platform/im'
import { accountKey } from '@/utils/account'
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
  /** In the order of the community tab. */
  orderedTeamSessions: asSessions,
  sessionTeamMap: asSessionMap,
})
export type AccountTeamSessions = Read<typeof asAccount>

const noSessions = (): AccountTeamSessions => ({ orderedTeamSessions: [], sessionTeamMap: {} })

const asKept = asRecord({
  allSession: or(asMapOf(asAccount), {}),
  own: or(asAccount, noSessions()),
  workingOrder: or(asListOf(asText), []),
})

/** The groups that the user is in. Not stored. */
const teamList = shallowRef<readonly TeamRecord[]>([])

/** A list entry for a group without messages. */
const placeholderOf = (team: TeamRecord): KeptSession =>
  keepSession({ ...team, id: `team-${team.teamId}`, scene: 'team', to: team.teamId, unread: 0, isFromTeamList: true })

/** Group chats of every account used on this device. */
export const useTeamSessionStore = defineStore('teamSession', {
  state: () => ({
    /** By user id. */
    allSession: {} as Record<string, AccountTeamSessions>,
    /** The current account's record in `allSession`, the same object. A separate one until the account has a record. */
    own: noSessions(),
    /** Ids of groups as last delivered or sorted. `own.orderedTeamSessions` also lists groups that are no longer delivered. */
    workingOrder: [] as string[],
    /** Ids of the groups that the user has muted. */
    bitSession: [] as string[],
    unReadCount: { team: 0, p2p: 0 },
  }),
  persist(state) {
    const kept = asKept(state)
    // Stored separately, so the two are different objects after a start.
    Object.assign(state, kept, { own: kept?.allSession[accountKey()] ?? kept?.own })
  },
  stateStorage: storeRecordsSeparately('teamSession'),
  getters: {
    sessionTeamMap: ({ own }): SessionMap => own.sessionTeamMap,
    /** Groups without messages are only in `own.orderedTeamSessions`, not in the map. */
    orderedTeamSessions: ({ own, workingOrder }): KeptSession[] =>
      sessionsOf(workingOrder, { ...toMap(own.orderedTeamSessions), ...own.sessionTeamMap }),
  },
  actions: {
    /** Makes the signed-in account's record the current one, and returns it. */
    activateRecord(): AccountTeamSessions | undefined {
      const record = this.allSession[accountKey()]
      if (record) this.own = record
      return record
    },

    setTeamList(teams: readonly TeamRecord[]) {
      teamList.value = teams
    },
    /** Takes the complete list from the chat service. */
    setSession(list?: readonly KeptSession[]) {
      const known = toRaw(this.activateRecord())
      if (!list) return
      const sessions = list.filter(({ scene }) => scene === 'team').map(keepSession)
      const ids = new Set(sessions.map(({ id }) => id))
      const silent = teamList.value.filter(({ teamId }) => !ids.has(`team-${teamId}`))
      const placeholders = [...silent].sort((a, b) => b.updateTime - a.updateTime).map(placeholderOf)
      const delivered = [...sessions, ...placeholders]
      this.own = {
        orderedTeamSessions: mergeSessions(delivered, known?.orderedTeamSessions),
        sessionTeamMap: { ...toRaw(this.own).sessionTeamMap, ...toMap(sessions) },
      }
      this.workingOrder = delivered.map(({ id }) => id)
      const key = accountKey()
      if (key) this.allSession[key] = this.own
    },
    /** Updates one chat. Without `resort` it keeps its place in the list. */
    updateSession(session: KeptSession, resort = true) {
      if (session.scene !== 'team') return
      this.activateRecord()
      this.own.sessionTeamMap[session.id] = keepSession(session)
      if (resort) this.workingOrder = sortSessions(toRaw(this.own.sessionTeamMap)).map(({ id }) => id)
    },
    /** Marks chats as read in the list and the map. */
    markRead(ids: readonly string[]) {
      this.activateRecord()
      markReadIn(this.own.sessionTeamMap, ids)
      this.own.orderedTeamSessions = markSessionsRead(toRaw(this.own.orderedTeamSessions), ids)
    },
    /** Removes a group that the user has left or dismissed. */
    delSession({ id }: Pick<KeptSession, 'id'>) {
      this.activateRecord()
      delete this.own.sessionTeamMap[id]
      this.own.orderedTeamSessions = toRaw(this.own.orderedTeamSessions).filter((session) => session.id !== id)
      this.workingOrder = this.workingOrder.filter((other) => other !== id)
    },

    /** Updates the muted groups from the user's own member records. */
    updateBitSeeions(members: readonly Pick<TeamMember, 'teamId' | 'bitConfigMask'>[]) {
      const muted = new Set(toRaw(this.bitSession))
      for (const { teamId, bitConfigMask } of members) {
        if (bitConfigMask) muted.add(String(teamId))
        else muted.delete(String(teamId))
      }
      this.bitSession = [...muted]
    },
    setSessionUnread(kind: 'team' | 'p2p', count: number) {
      this.unReadCount[kind] = count
    },

    /** Call at each change of account. Keeps the records in `allSession`. */
    clear() {
      this.own = noSessions()
      this.workingOrder = []
      this.bitSession = []
      teamList.value = []
    },
  },
})
