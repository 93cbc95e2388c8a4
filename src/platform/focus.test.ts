/*
 * Focuses a field in the first section, then checks whether `focusPage` moves the focus to the
 * second section's heading.
 */
import { expect, test } from 'vitest'
import { focusPage } from './focus'

test.each([
  ['a focused field of the top page keeps the focus', undefined, 'input'],
  ['a focused field keeps the focus in browsers without `inert`', 'false', 'input'],
  ['a field of a covered page loses the focus', '', 'h1'],
])('%s', (_, inert, focused) => {
  document.body.innerHTML = '<section><input></section><section><h1>设置昵称</h1></section>'
  const [front, opened] = document.querySelectorAll('section')
  front?.querySelector('input')?.focus()
  // An empty `inert` marks the section as covered, "false" doesn't.
  if (inert !== undefined) front?.setAttribute('inert', inert)
  if (opened) focusPage(opened)
  expect(document.activeElement?.localName).toBe(focused)
})
