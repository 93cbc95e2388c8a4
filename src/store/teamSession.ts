import { defineStore } from 'pinia'
import { shallowRef, toRaw } from 'vue'
import type { TeamMember, TeamRecord } from '@/platform/im'
import { ownKey } from '@/utils/account'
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
  /** In the order of the community tab. */
  orderedTeamSessions: asSessions,
  sessionTeamMap: asSessionMap,
}
const asAccount = asRecord(accountFields)
export type AccountTeamSessions = Read<typeof asAccount>
const asKept = asRecord({ ...accountFields, allSession: or(asMapOf(asAccount), {}) })

/** The groups that the user is in; each run learns them anew. */
const teamList = shallowRef<readonly TeamRecord[]>([])

/** Stands for a group in which nobody has written yet. */
const placeholderOf = (team: TeamRecord): KeptSession =>
  keepSession({ ...team, id: `team-${team.teamId}`, scene: 'team', to: team.teamId, unread: 0, isFromTeamList: true })

/** Group chats, for each account that was signed in here. */
export const useTeamSessionStore = defineStore('teamSession', {
  state: () => ({
    /** By user id. */
    allSession: {} as Record<string, AccountTeamSessions>,
    // Of the present account. `sessionTeamMap` is the map of its record.
    sessionTeamMap: {} as SessionMap,
    orderedTeamSessions: [] as KeptSession[],
    /** Ids of the groups that don't disturb whoever is signed in. */
    bitSession: [] as string[],
    unReadCount: { team: 0, p2p: 0 },
  }),
  persist: (state) => Object.assign(state, asKept(state)),
  keeper: keepApart('teamSession'),
  actions: {
    /** The account's record, which the working map is a part of from here on. */
    ownRecord(): AccountTeamSessions | undefined {
      const record = this.allSession[ownKey()]
      if (record) this.sessionTeamMap = record.sessionTeamMap
      return record
    },

    setTeamList(teams: readonly TeamRecord[]) {
      teamList.value = teams
    },
    /** The whole list as the chat delivers it. */
    setSession(list?: readonly KeptSession[]) {
      const known = toRaw(this.ownRecord())
      if (!list) return
      const sessions = list.filter(({ scene }) => scene === 'team').map(keepSession)
      const ids = new Set(sessions.map(({ id }) => id))
      const silent = teamList.value.filter(({ teamId }) => !ids.has(`team-${teamId}`))
      const placeholders = [...silent].sort((a, b) => b.updateTime - a.updateTime).map(placeholderOf)
      this.orderedTeamSessions = [...sessions, ...placeholders]
      this.sessionTeamMap = { ...toRaw(this.sessionTeamMap), ...Object.fromEntries(sessions.map((session) => [session.id, session])) }
      const key = ownKey()
      if (!key) return
      this.allSession[key] = {
        orderedTeamSessions: mergeSessions(toRaw(this.orderedTeamSessions), known?.orderedTeamSessions),
        sessionTeamMap: toRaw(this.sessionTeamMap),
      }
    },
    /** One changed chat. Without `resort` it keeps its place, but rows show its new content. */
    updateSession(session: KeptSession, resort = true) {
      if (session.scene !== 'team') return
      this.ownRecord()
      this.sessionTeamMap[session.id] = keepSession(session)
      if (resort) this.orderedTeamSessions = sortSessions(toRaw(this.sessionTeamMap))
    },
    /** The user has read these chats: in the list, and behind it. */
    markRead(ids: readonly string[]) {
      const record = this.ownRecord()
      markReadIn(this.sessionTeamMap, ids)
      this.orderedTeamSessions = withRead(toRaw(this.orderedTeamSessions), ids)
      if (record) record.orderedTeamSessions = withRead(toRaw(record.orderedTeamSessions), ids)
    },
    /** The user left the group, or dismissed it. */
    delSession({ id }: Pick<KeptSession, 'id'>) {
      const record = this.ownRecord()
      const without = (sessions: KeptSession[]) => toRaw(sessions).filter((session) => session.id !== id)
      delete this.sessionTeamMap[id]
      this.orderedTeamSessions = without(this.orderedTeamSessions)
      if (record) record.orderedTeamSessions = without(record.orderedTeamSessions)
    },

    /** Takes the user's own records in groups, which say where messages don't disturb. */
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

    /** Another sign-in begins. The records of all accounts stay. */
    clear() {
      this.sessionTeamMap = {}
      this.orderedTeamSessions = []
      this.bitSession = []
      teamList.value = []
    },
  },
})
