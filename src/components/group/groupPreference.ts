import type { TeamRecord } from '@/platform/im'
import type { Sport } from '@/serve/cabinet'
import type { AttributeOption, CardFilter, ChosenPlayer } from '@/serve/card'
import type { CreateGroupBody, GroupPreferencesUpdate, TeamServerExt } from '@/serve/order'
import { asTeamServerExt } from '@/serve/records/negotiation'
import { readJson } from '@/platform/records'
import { joinNames } from '@/utils/text'

/** Which cards a group collects, and what it says of itself. */
export interface GroupPreference {
  sportList: readonly Sport[]
  playerList: readonly ChosenPlayer[]
  /** What it says nothing of is missing. */
  cardData: Partial<CardFilter>
  comment: string
}

/** While it is chosen, as the `card` store holds it. */
export type ChosenPreference = GroupPreference & { cardData: CardFilter }

/** A record has room for so many characters. */
const mostStored = 1024

export function readGroupPreference({ serverExt, intro }: Partial<Pick<TeamRecord, 'serverExt' | 'intro'>>): GroupPreference {
  const { sportList = [], playerList = [], cardData = {} } = readJson(serverExt, asTeamServerExt) ?? {}
  return { sportList, playerList, cardData, comment: intro ?? '' }
}

const plainSport = ({ id, name, ename }: Sport) => ({ id, name, ename })
const plainPlayer = ({ id, cname, name }: ChosenPlayer) => ({ id, cname, name })

/** Typed players without an id are nobody whom the backend knows. */
const idsOf = (list: readonly { id?: number }[]) => list.flatMap(({ id }) => (id ? String(id) : []))

const describeChoice = ({ sportList, playerList, cardData, comment }: ChosenPreference) => ({
  rookie: cardData.rc.id,
  garded: cardData.psa.id,
  auto: cardData.auto.id,
  memorabilia: cardData.patch.id,
  comment,
  cardData,
  sportList: sportList.map(plainSport),
  playerList: playerList.map(plainPlayer),
})

/** Codes end in 1 for those with it, in 2 for those without, and in 3 for all. */
const flagOf = ({ id }: AttributeOption) => (id % 10 === 3 ? -1 : id % 10 === 2 ? 0 : 1)

type Founded = Pick<CreateGroupBody, 'name' | 'avatar' | 'joinMode'>

/** Nothing when the preferences are more than a group's record can hold. */
export function describeNewGroup(founded: Founded, preference: ChosenPreference): CreateGroupBody | undefined {
  const { sportList, playerList, cardData, comment } = preference
  const [sportLabels, playerLabels] = [idsOf(sportList), idsOf(playerList)]
  const players = playerList.map(({ cname, name }) => joinNames(cname, name))
  const stored: TeamServerExt = { sportLabels, playerLabels, players, ...describeChoice(preference) }
  const jsonData = JSON.stringify(stored)
  if (jsonData.length > mostStored) return undefined
  return {
    ...founded,
    beInviteMode: '1',
    intro: comment,
    jsonData,
    sportId: sportLabels.join(','),
    playerIds: playerLabels.join(','),
    player: players.join(','),
    rc: flagOf(cardData.rc),
    auto: flagOf(cardData.auto),
    patch: flagOf(cardData.patch),
    type: 0,
  }
}

export function describeChange(tid: number, preference: ChosenPreference): GroupPreferencesUpdate {
  const stored: TeamServerExt = { sportLabels: [], playerLabels: [], players: [], ...describeChoice(preference) }
  return {
    tid,
    intro: preference.comment,
    sportId: idsOf(preference.sportList).join(','),
    playerList: idsOf(preference.playerList).join(','),
    rookie: 1,
    garded: 1,
    auto: 1,
    memorabilia: 1,
    jsonData: JSON.stringify(stored),
  }
}

/** What of it is changed by itself. Where a group says nothing, it is as `shown`. */
export const toFields = ({ sportList, playerList, comment, cardData }: GroupPreference, shown: CardFilter) => ({
  sportList,
  playerList,
  comment,
  ...shown,
  ...cardData,
})

export const ofFields = ({ sportList, playerList, comment, ...cardData }: ReturnType<typeof toFields>): ChosenPreference => ({
  sportList,
  playerList,
  comment,
  cardData,
})
