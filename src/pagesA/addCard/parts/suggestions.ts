import { cabinetApi } from '@/serve/cabinet'
import { dataOf } from '@/serve/operation'
import type { CardEntry } from './entryForm'

// Suggestions from the catalogue for typed text, by form field.

export interface Suggestion {
  name: string
  /** The form fields that the suggestion fills in. */
  fields: Partial<CardEntry>
}

const quiet = { hideLoading: true }

export const suggest = {
  setName: async (keywords: string) =>
    (dataOf(await cabinetApi.getSetName({ keywords }, quiet))?.name ?? []).map((name): Suggestion => ({ name, fields: { setName: name } })),
  cardSet: async (keywords: string) =>
    (dataOf(await cabinetApi.getCardSet({ keywords }, quiet))?.name ?? []).map((name): Suggestion => ({ name, fields: { cardSet: name } })),
  player: async (keywords: string) =>
    (dataOf(await cabinetApi.getPlayer({ keywords }))?.players ?? []).map(({ id, name, cname }): Suggestion => ({
      name: cname || name,
      fields: { player: name || cname, playerId: id },
    })),
  team: async (keywords: string) =>
    (dataOf(await cabinetApi.getTeam({ keywords }, quiet))?.teams ?? []).map(({ id, name, cname = '' }): Suggestion => ({
      name: cname || name,
      fields: { team: name || cname, teamId: id },
    })),
}

export type SuggestedName = keyof typeof suggest

/** Form fields for a typed name. It has no id, because it may not be in the catalogue. */
export const typedFields: Record<SuggestedName, (text: string) => Partial<CardEntry>> = {
  setName: (setName) => ({ setName }),
  cardSet: (cardSet) => ({ cardSet }),
  player: (player) => ({ player, playerId: 0 }),
  team: (team) => ({ team, teamId: 0 }),
}
