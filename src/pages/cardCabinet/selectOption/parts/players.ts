import { getStorage, setStorage } from '@/platform/storage'
import type { ChosenPlayer } from '@/serve/card'
import { asTrusted, asListOf, readJson } from '@/platform/records'
import { joinNames } from '@/utils/text'

// Recently chosen players, stored on the phone for all accounts.

const storageKey = 'commonPlayers'
const maxPlayers = 5

export const loadRecentPlayers = (): ChosenPlayer[] => readJson(getStorage(storageKey), asListOf(asTrusted<ChosenPlayer>)) ?? []

/** The player chosen last comes first. */
export function rememberPlayers(chosen: readonly ChosenPlayer[]) {
  const all = [...[...chosen].reverse(), ...loadRecentPlayers()]
  setStorage(storageKey, [...new Map(all.map((player) => [JSON.stringify(player), player])).values()].slice(0, maxPlayers))
}

/** Ids arrive as numbers and as texts; a player typed by hand has none. */
export const isSamePlayer = (a: ChosenPlayer, b: ChosenPlayer) => a.id !== undefined && Number(a.id) === Number(b.id)

export const playerText = ({ cname, name }: ChosenPlayer) => joinNames(cname, name)
