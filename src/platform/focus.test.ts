import { expect, test } from 'vitest'
import { focusPage } from './focus'

test.each([
  ['a field of the page in front keeps the focus that it took', undefined, 'input'],
  ['so it does where the browser does not know `inert`', 'false', 'input'],
  ['what lies beneath another page gives it up', '', 'h1'],
])('%s', (_, inert, focused) => {
  document.body.innerHTML = '<section><input></section><section><h1>设置昵称</h1></section>'
  const [front, opened] = document.querySelectorAll('section')
  front?.querySelector('input')?.focus()
  if (inert !== undefined) front?.setAttribute('inert', inert)
  if (opened) focusPage(opened)
  expect(document.activeElement?.localName).toBe(focused)
})
