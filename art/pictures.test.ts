/*
 * Checks that picture addresses used by the client point to files under `public`. One test scans
 * the source text for literal addresses; the other calls the functions that compute addresses and
 * tries a range of inputs, since a text search can't find those names. Both expect an empty list
 * of missing files, so a failure shows the addresses concerned.
 */
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { gridLook, decorationOf, templatesOf } from '@/components/auction/poster/poster'
import { marksOf } from '@/components/person/marks'
import { getDefaultAvatar } from '@/components/person/useDefaultAvatar'

const missing = (addresses: readonly string[]) => addresses.filter((address) => !existsSync(`public${address}`))

test('every picture in the source code exists', () => {
  // Test files are skipped, so addresses that occur only in tests aren't checked.
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => /(?<!\.test)\.(ts|vue|css)$/.test(name))
  const named = files.flatMap((name) => readFileSync(`src/${name}`, 'utf8').match(/\/static\/[\w/-]+\.(png|gif|jpg)/g) ?? [])
  // Without this, a pattern that no longer matches anything would let the test pass.
  expect(named.length).toBeGreaterThan(10)
  expect(missing(named)).toEqual([])
})

test('pictures with computed names exist', () => {
  const levels = [1, 2, 3, 4, 5].flatMap((agentLevel) => [...marksOf({ agentLevel }, 'level'), ...marksOf({ agentLevel }, 'hiddenLevel')])
  const posters = [1, 2, 3, 4, 5].map((count) => ({
    shareItems: Array.from({ length: count }, () => ({ auctionItemId: 1, img: '', title: '', price: 1 })),
    posterBacs: [],
    posterMultiBacsInfo: [],
  }))
  const grids = [0, 1, 2, 3].map((index) => gridLook({ posterMultiBacsInfo: [] }, index))
  expect(
    missing([
      ...levels.map(({ picture }) => `/static/image/${picture}.png`),
      ...levels.map((_, userId) => getDefaultAvatar(userId)),
      ...posters.flatMap(templatesOf),
      ...posters.slice(0, 4).map(decorationOf),
      ...grids.flatMap(({ top = '', bottom = '' }) => [top, bottom]),
    ]),
  ).toEqual([])
})
