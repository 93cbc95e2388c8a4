/*
 * Holds the teams, their members and the notices about them, and offers actions that ask the
 * server for changes. `start` applies the complete state after which `saveTeam`, `changeMembers`
 * and `putNotice` apply single changes. A member list may be partial until `getTeamMemberActive`
 * has loaded it; `loadedMemberLists` records which ones are complete. Profiles of members are kept
 * in `people`, which is asked to load those it lacks.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import type { ChatClient } from '../client'
import type { TeamChange, TeamMember, TeamNotice, TeamRecord } from '../protocol'
import { asText } from '../../records'
import { asTeamTexts } from '../reading'
import type { People } from './people'

const noMembers: readonly TeamMember[] = []

/** Members write their own `nickInTeam`, so its type must be checked. */
const readMember = (member: TeamMember): TeamMember => ({ ...member, nickInTeam: asText(member.nickInTeam) ?? '' })

export function createTeams(client: ChatClient, people: People) {
  const { ask } = client
  const me = client.options.account
  /** All loaded teams. `mine` has the ids of the user's own. */
  const teams = shallowReactive(new Map<string, TeamRecord>())
  const mine = shallowReactive(new Set<string>())
  const members = shallowReactive(new Map<string, readonly TeamMember[]>())
  /** Ids of teams whose members are all loaded. */
  const loadedMemberLists = new Set<string>()
  const notices = shallowRef<readonly TeamNotice[]>([])

  function saveTeam(given: TeamRecord) {
    // The checked texts come last, so they replace the raw ones of the same name.
    const team = { ...given, ...asTeamTexts(given) }
    teams.set(team.teamId, team)
    return team
  }

  // Merges changes into the known members, whether or not the whole list was loaded. `gone` is
  // applied before `changed`, both to the list and to `mine`, so an account in both ends up as a
  // member.
  function changeMembers(teamId: string, changed: readonly TeamMember[], gone: readonly string[] = []) {
    const byAccount = new Map((members.get(teamId) ?? noMembers).map((member) => [member.account, member]))
    for (const account of gone) byAccount.delete(account)
    for (const member of changed) byAccount.set(member.account, readMember(member))
    // A new array is set because the map is shallow: changing the old array in place would not
    // update views.
    members.set(teamId, [...byAccount.values()])
    if (gone.includes(me)) mine.delete(teamId)
    if (changed.some(({ account }) => account === me)) mine.add(teamId)
    // Profiles are fetched only for teams whose full list was loaded. The members are already
    // stored by now, so a failure here is ignored.
    if (loadedMemberLists.has(teamId)) people.loadMissingProfiles(changed.map(({ account }) => account)).catch(() => undefined)
  }

  /** Applies the server's complete state. Member lists that were loaded before are loaded again. */
  function start(state: { known: TeamRecord[]; members: TeamMember[]; notices: TeamNotice[] }) {
    for (const team of state.known) saveTeam(team)
    // `mine` is rebuilt from the member records: `changeMembers` adds a team when a record has the
    // user's own account. This must happen before the loop over loaded lists, which relies on
    // `mine`.
    mine.clear()
    for (const member of state.members) changeMembers(member.teamId, [member])
    for (const teamId of loadedMemberLists) {
      if (mine.has(teamId)) getTeamMemberActive(teamId).catch(() => undefined)
      else members.delete(teamId)
    }
    notices.value = [...state.notices].sort((a, b) => b.time - a.time)
  }

  async function getTeamMemberActive(teamId: string) {
    const all = (await ask('getMembers', { teamId: String(teamId) })).map(readMember)
    // Replaces the whole list, unlike `changeMembers`. It is stored before the profiles are
    // loaded, so it remains even if that request fails and the promise rejects.
    members.set(String(teamId), all)
    loadedMemberLists.add(String(teamId))
    await people.loadMissingProfiles(all.map(({ account }) => account))
    return all
  }

  function putNotice(notice: TeamNotice) {
    // A notice with a known `idServer` replaces the earlier one. The sort is stable, so among
    // notices of equal time the new one comes first.
    notices.value = [notice, ...notices.value.filter(({ idServer }) => idServer !== notice.idServer)].sort((a, b) => b.time - a.time)
  }

  const getTeamForceActive = async (teamId: string) => saveTeam(await ask('getTeam', { teamId: String(teamId) }))

  // Builds the four actions for accepting or declining. The local state changes only after the
  // server has taken the answer; if the request fails, the notice stays open and the caller gets
  // the error.
  const answer = (type: 'applyTeam' | 'teamInvite', accept: boolean) => async (notice: { teamId: string; from: string }) => {
    await ask('answerNotice', { teamId: notice.teamId, from: notice.from, type, accept })
    // Matches by content, so several open notices of the same type, team and sender are all
    // settled by one answer. Those already answered keep their state.
    const isMeant = (one: TeamNotice) => one.type === type && one.to === notice.teamId && one.from === notice.from && one.state === 'none'
    notices.value = notices.value.map((one) => (isMeant(one) ? { ...one, state: accept ? 'pass' : 'decline' } : one))
  }

  return {
    teams,
    mine,
    members,
    notices,
    start,
    saveTeam,
    changeMembers,
    putNotice,
    /** The user's teams, newest first. */
    teamList: computed(() =>
      [...mine]
        .map((teamId) => teams.get(teamId))
        .filter((team) => team !== undefined)
        .sort((a, b) => b.createTime - a.createTime),
    ),

    teamStore: {
      teams,
      // Ids are turned into strings because a map treats 7 and '7' as different keys.
      getTeamActive: async (teamId: string) => teams.get(String(teamId)) ?? getTeamForceActive(teamId),
      getTeamForceActive,
      async updateTeamActive({ teamId, ...change }: TeamChange & { teamId: string; tid?: number }) {
        // `tid` is dropped and `teamId` travels separately, so `change` holds only the fields to
        // update.
        const { tid: _tid, ...fields } = change
        return saveTeam(await ask('updateTeam', { teamId, change: fields }))
      },
      muteTeamActive: async ({ teamId, mute }: { teamId: string; mute: boolean }) =>
        saveTeam(await ask('updateTeam', { teamId, change: { mute } })),
      applyTeamActive: (teamId: string) => ask('applyTeam', { teamId: String(teamId) }),
      // Like its neighbours, this only sends the request and leaves the local teams as they are.
      leaveTeamActive: (teamId: string) => ask('leaveTeam', { teamId: String(teamId) }),
      dismissTeamActive: (teamId: string) => ask('dismissTeam', { teamId: String(teamId) }),
      passTeamApplyActive: answer('applyTeam', true),
      rejectTeamApplyActive: answer('applyTeam', false),
      acceptTeamInviteActive: answer('teamInvite', true),
      rejectTeamInviteActive: answer('teamInvite', false),
    },

    teamMemberStore: {
      /** The loaded members of a team, or only those with the given accounts. */
      getTeamMember(teamId: string, accounts?: string[]): readonly TeamMember[] {
        // Gives an empty list for an unknown team; a partial list is returned as it is, without a
        // request.
        const all = members.get(String(teamId)) ?? noMembers
        return accounts ? all.filter(({ account }) => accounts.includes(account)) : all
      },
      /** Loads all members and their profiles. */
      getTeamMemberActive,
      addTeamMemberActive: (invited: { teamId: string; accounts: string[] }) => ask('addMembers', invited),
      removeTeamMemberActive: (removed: { teamId: string; accounts: string[] }) => ask('removeMembers', removed),
      async updateMyMemberInfo({
        teamId,
        nickInTeam,
        bitConfigMask,
      }: {
        teamId: string
        tid?: number
        nickInTeam?: string
        bitConfigMask?: number
      }) {
        const member = await ask('updateMyMember', { teamId, nickInTeam, bitConfigMask })
        // Stores the server's reply rather than the given values, so the list shows what was
        // accepted.
        changeMembers(teamId, [member])
        return member
      },
    },

    sysMsgStore: {
      get applyMsgList() {
        return notices.value
      },
    },

    clear() {
      teams.clear()
      mine.clear()
      members.clear()
      loadedMemberLists.clear()
      notices.value = []
    },
  }
}
