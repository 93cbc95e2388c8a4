/*
 * Checks which declarations of a style attribute survive the list of allowed properties and
 * values.
 */
import { expect, test } from 'vitest'
import { keepAllowedStyles } from './markup'

// Sanitizing whole markup needs a browser, so a walk tests it.

test.each([
  ['color:rgb(6, 121, 122);font-weight:600;text-align:center', 'color:rgb(6, 121, 122);font-weight:600;text-align:center'],
  ['position:fixed;inset:0;opacity:0;pointer-events:none;Color:Red', 'Color:Red'],
  ['color:url(https://example.com/seen);background-color:re\\64;color:var(--ground)', ''],
  ['font-size:900px;font-size: 18px;font-size:5em', 'font-size: 18px'],
  ['constructor:red;color:red:blue;color', ''],
])('the style "%s" is reduced to "%s"', (style, kept) => {
  // Values are tested trimmed but joined untrimmed, so `font-size: 18px` keeps its space.
  expect(keepAllowedStyles(style)).toBe(kept)
})
