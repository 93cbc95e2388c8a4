import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, test } from 'vitest'

test('every picture that the app names is there', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => /(?<!\.test)\.(ts|vue|css)$/.test(name))
  const named = files.flatMap((name) => readFileSync(`src/${name}`, 'utf8').match(/\/static\/[\w/-]+\.(png|gif|jpg)/g) ?? [])
  expect(named.length).toBeGreaterThan(10)
  expect(named.filter((picture) => !existsSync(`public${picture}`))).toEqual([])
})
