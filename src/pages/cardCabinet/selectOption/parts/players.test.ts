/*
 * Checks the list of recent players through real calls to storage, and the comparison of two
 * players.
 */
import { expect, test } from 'vitest'
import { removeStorage, setStorage } from '@/platform/storage'
import { isSamePlayer, loadRecentPlayers, rememberPlayers } from './players'

const player = (id: number) => ({ id, cname: `球员${id}` })
const ids = () => loadRecentPlayers().map(({ id }) => id)

test('remembers the last five players, the latest first and without duplicates', () => {
  // Players stored earlier would otherwise appear in the first result.
  removeStorage('commonPlayers')
  rememberPlayers([1, 2, 3].map(player))
  expect(ids()).toEqual([3, 2, 1])
  rememberPlayers([1, 4, 5, 6].map(player))
  // Reversed, the new players are 6, 5, 4, 1, followed by the stored 3, 2, 1. The second 1 is a
  // duplicate, and the limit of five drops 2.
  expect(ids()).toEqual([6, 5, 4, 1, 3])
  setStorage('commonPlayers', 'no list')
  expect(ids()).toEqual([])
})

test('players are compared by id, as number or text; typed players without an id never match', () => {
  expect(isSamePlayer(player(1), { ...player(2), id: '1' as unknown as number })).toBe(true)
  expect(isSamePlayer({ cname: '甲' }, { cname: '乙' })).toBe(false)
})
