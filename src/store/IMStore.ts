import { defineStore } from 'pinia'
import type { TeamRecord, UserCard } from '@/platform/im'
import type { PeerInfo } from '@/serve/order'
import { asBadges } from '@/serve/records/user'
import { readJson } from '@/platform/records'
import './persist'

/** A person's record from the chat service. `ext` holds their badges. */
type KeptCard = Omit<UserCard, 'ext'> & { ext?: unknown }

/**
 * Cached records of people and groups from the chat service, so that pages can show them at once. Shared by all accounts on the
 * device.
 */
export const useIMStore = defineStore('IMStore', {
  state: () => ({
    /** By chat account. */
    IMUserInfo: {} as Record<string, KeptCard>,
    /** By team id. */
    IMTeamInfo: {} as Record<string, TeamRecord>,
    /** By chat account: true when video calls with that person are not allowed. */
    showRTC: {} as Record<string, boolean>,
    netType: { isConnected: true, networkType: '' },
    /** In the chat that was opened last: the other user's app version, and whether video calls with them are allowed. */
    sysTemInfo: {} as Partial<PeerInfo>,
  }),
  persist: true,
  actions: {
    setIMUserInfo(cards: readonly KeptCard[]) {
      const read = cards.map((card) => [card.account, { ...card, ext: readJson(card.ext, asBadges) }])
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
