import { getStorage, setStorage } from '@/platform/storage'
import type { ChosenPlayer } from '@/serve/card'
import { readJson } from '@/utils/query'
import { joinNames } from '@/utils/text'

// Players that were chosen last. They belong to the phone: whoever signs in finds them.

const place = 'commonPlayers'
const most = 5

export function loadRecentPlayers(): ChosenPlayer[] {
  const kept = readJson<ChosenPlayer[]>(getStorage(place))
  return Array.isArray(kept) ? kept : []
}

/** The last one chosen comes first. */
export function rememberPlayers(chosen: readonly ChosenPlayer[]) {
  const texts = [...[...chosen].reverse(), ...loadRecentPlayers()].map((player) => JSON.stringify(player))
  setStorage(place, [...new Set(texts)].slice(0, most).map((text) => JSON.parse(text)))
}

/** Ids arrive as numbers and as texts; a player typed by hand has none. */
export const isSamePlayer = (a: ChosenPlayer, b: ChosenPlayer) => a.id !== undefined && Number(a.id) === Number(b.id)

export const playerText = ({ cname, name }: ChosenPlayer) => joinNames(cname, name)
