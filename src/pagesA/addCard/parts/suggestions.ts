import { cabinetApi } from '@/serve/cabinet'
import { dataOf } from '@/serve/operation'
import type { CardEntry } from './entryForm'

// What the catalogue knows of a text that is typed, by its field.

export interface Suggestion {
  name: string
  /** What it fills in. */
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

/** A name that was typed is nobody's that the catalogue knows. */
export const typed: Record<SuggestedName, (text: string) => Partial<CardEntry>> = {
  setName: (setName) => ({ setName }),
  cardSet: (cardSet) => ({ cardSet }),
  player: (player) => ({ player, playerId: 0 }),
  team: (team) => ({ team, teamId: 0 }),
}
