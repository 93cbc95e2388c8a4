import { expect, test } from 'vitest'

const components = import.meta.glob<string>('./**/*.vue', { query: '?raw', import: 'default', eager: true })

/** The component's template. */
const templateOf = (source: string) => /^<template>(.*)^<\/template>/ms.exec(source)?.[1] ?? ''

// A ref itself is always true in a condition, and no tool reports that. If a record has a field `value`, use destructuring:
// `v-for="{ value, label } of choices"`.
test('no template reads `.value`; composables return reactive objects, read as `list.state`', () => {
  const readings = Object.entries(components).flatMap(([path, source]) =>
    [...templateOf(source).matchAll(/\S*\.value\b/g)].map(([reading]) => `${path}: ${reading}`),
  )
  expect(readings).toEqual([])
  expect(templateOf(components['./App.vue'] ?? ''), 'templates are found').toContain('<')
})

test('every RecordView has a skeleton', () => {
  const views = Object.entries(components).flatMap(([path, source]) =>
    [...templateOf(source).matchAll(/<RecordView.*?<\/RecordView>/gs)].map(([view]) => ({ path, view })),
  )
  expect(views.filter(({ view }) => !view.includes('#skeleton')).map(({ path }) => path)).toEqual([])
})

// Screen readers jump to the main element, so there must be only one, whatever page is in front.
test('the app has one main element', () => {
  expect(Object.keys(components).filter((path) => templateOf(components[path] ?? '').includes('<main'))).toEqual([
    './platform/pages/PageHost.vue',
  ])
})

// A directive that isn't imported does nothing, and the built app doesn't report that.
test('every template with v-hold-taps imports the directive', () => {
  const missing = Object.entries(components).filter(
    ([, source]) => templateOf(source).includes('v-hold-taps') && !/import .*\bvHoldTaps\b/.test(source),
  )
  expect(missing.map(([path]) => path)).toEqual([])
})
