import type { TeamRecord } from '@/platform/im'
import type { Sport } from '@/serve/cabinet'
import type { AttributeOption, CardFilter, ChosenPlayer } from '@/serve/card'
import type { CreateGroupBody, GroupPreferencesUpdate, TeamServerExt } from '@/serve/order'
import { asTeamServerExt } from '@/serve/records/negotiation'
import { readJson } from '@/platform/records'
import { joinNames } from '@/utils/text'

/** A group's preferred cards and its introduction. */
export interface GroupPreference {
  sportList: readonly Sport[]
  playerList: readonly ChosenPlayer[]
  /** Attributes without a preference are missing. */
  cardData: Partial<CardFilter>
  comment: string
}

/** The preferences while they are edited in the `card` store: all attributes are set. */
export type ChosenPreference = GroupPreference & { cardData: CardFilter }

/** Maximum length of the JSON in a group's record. */
const maxJsonLength = 1024

export function readGroupPreference({ serverExt, intro }: Partial<Pick<TeamRecord, 'serverExt' | 'intro'>>): GroupPreference {
  const { sportList = [], playerList = [], cardData = {} } = readJson(serverExt, asTeamServerExt) ?? {}
  return { sportList, playerList, cardData, comment: intro ?? '' }
}

const plainSport = ({ id, name, ename }: Sport) => ({ id, name, ename })
const plainPlayer = ({ id, cname, name }: ChosenPlayer) => ({ id, cname, name })

/** Players entered as text have no id, and are skipped. */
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

/** The last digit of an option's id means: 1 with, 2 without, 3 all. */
const flagOf = ({ id }: AttributeOption) => (id % 10 === 3 ? -1 : id % 10 === 2 ? 0 : 1)

type NewGroup = Pick<CreateGroupBody, 'name' | 'avatar' | 'joinMode'>

/** Returns undefined if the preferences are too long for the group's record. */
export function describeNewGroup(group: NewGroup, preference: ChosenPreference): CreateGroupBody | undefined {
  const { sportList, playerList, cardData, comment } = preference
  const [sportLabels, playerLabels] = [idsOf(sportList), idsOf(playerList)]
  const players = playerList.map(({ cname, name }) => joinNames(cname, name))
  const stored: TeamServerExt = { sportLabels, playerLabels, players, ...describeChoice(preference) }
  const jsonData = JSON.stringify(stored)
  if (jsonData.length > maxJsonLength) return undefined
  return {
    ...group,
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

/** Flattens preferences into separate fields for merging. Missing attributes are taken from `shown`. */
export const toFields = ({ sportList, playerList, comment, cardData }: GroupPreference, shown: CardFilter) => ({
  sportList,
  playerList,
  comment,
  ...shown,
  ...cardData,
})

/** Reverses `toFields`. */
export const fromFields = ({ sportList, playerList, comment, ...cardData }: ReturnType<typeof toFields>): ChosenPreference => ({
  sportList,
  playerList,
  comment,
  cardData,
})
