import { expect, test } from 'vitest'
import type { Operation } from './operation'
import addresses from './addresses.txt?raw'

const files = import.meta.glob<Record<string, object>>(['./*.ts', '!./*.test.ts'], { eager: true })

const isOperation = (value: unknown): value is Operation<never, unknown> => typeof value === 'function' && 'path' in value

// The sandbox uses the client's own paths, so end-to-end tests can't notice a wrong one. The list is therefore written by hand.
test('every operation has its documented method and path', () => {
  const exported = Object.values(files).flatMap((file) => Object.entries(file))
  const operations = exported.flatMap(([name, value]) =>
    [[name, value] as const, ...Object.entries(value).map(([key, member]) => [`${name}.${key}`, member] as const)].flatMap(
      ([key, member]) => (isOperation(member) ? `${key} ${member.method} ${member.path}` : []),
    ),
  )
  expect(operations.toSorted()).toEqual(addresses.trim().split('\n'))
})
