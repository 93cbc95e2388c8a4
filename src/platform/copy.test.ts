/*
 * Clones an object that refers to itself and holds nested collections. It calls `deepClone`
 * directly, because `copy` tries `structuredClone` first, which loses the class.
 */
import { expect, test } from 'vitest'
import { deepClone } from './copy'

test('a copy keeps cycles and classes, and shares nothing with its source', () => {
  class Message {
    self: unknown = this
    readonly parts = [new Map([['at', new Date(5)]]), new Set([/a/i])]
  }
  const source = new Message()
  const copy = deepClone(source)
  expect(copy).toEqual(source)
  expect(copy).toBeInstanceOf(Message)
  expect([copy.self === copy, copy.parts[0] === source.parts[0]]).toEqual([true, false])
})
