import { defineStore } from 'pinia'
import type { TeamRecord, UserCard } from '@/platform/im'
import type { PeerInfo } from '@/serve/order'
import { asMarks } from '@/serve/records/user'
import { readJson } from '@/platform/records'
import './persist'

/** A person as the chat service knows them, with their badges. */
type KeptCard = Omit<UserCard, 'ext'> & { ext?: unknown }

/** What chats have learned about people and groups, for pages that open later. The same for all accounts of the device. */
export const useIMStore = defineStore('IMStore', {
  state: () => ({
    /** By account. */
    IMUserInfo: {} as Record<string, KeptCard>,
    /** By team id. */
    IMTeamInfo: {} as Record<string, TeamRecord>,
    /** By account: video calls with that person are not allowed. */
    showRTC: {} as Record<string, boolean>,
    netType: { isConnected: true, networkType: '' },
    /** Of the other side in the chat that was opened last. */
    sysTemInfo: {} as Partial<PeerInfo>,
  }),
  persist: true,
  actions: {
    setIMUserInfo(cards: readonly KeptCard[]) {
      const read = cards.map((card) => [card.account, { ...card, ext: readJson(card.ext, asMarks) }])
      this.IMUserInfo = { ...this.IMUserInfo, ...Object.fromEntries(read) }
    },
    setIMTeamInfo(teams: readonly (TeamRecord | null | undefined)[]) {
      this.IMTeamInfo = { ...this.IMTeamInfo, ...Object.fromEntries(teams.flatMap((team) => (team?.teamId ? [[team.teamId, team]] : []))) }
    },
    setUserRTC(account: string, isForbidden: boolean) {
      this.showRTC[account] = isForbidden
    },
    setNetType(isConnected: boolean, networkType: string) {
      this.netType = { isConnected, networkType }
    },
    setSysTemInfo(info?: Partial<PeerInfo>) {
      if (info) this.sysTemInfo = { ...info }
    },
  },
})
