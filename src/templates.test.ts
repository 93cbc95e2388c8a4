import { expect, test } from 'vitest'

const components = import.meta.glob<string>('./**/*.vue', { query: '?raw', import: 'default', eager: true })

/** What stands between the outermost template tags. */
const templateOf = (source: string) => /^<template>(.*)^<\/template>/ms.exec(source)?.[1] ?? ''

// A forgotten ref is always true in a condition, and no tool says so. Where a record has a `value` of its own, take it
// out: `v-for="{ value, label } of choices"`.
test('no template reads `.value`: what composables return reads like `list.state`', () => {
  const readings = Object.entries(components).flatMap(([path, source]) =>
    [...templateOf(source).matchAll(/\S*\.value\b/g)].map(([reading]) => `${path}: ${reading}`),
  )
  expect(readings).toEqual([])
  expect(templateOf(components['./App.vue'] ?? ''), 'templates are found').toContain('<')
})

test('every record that is loaded has the shape of what comes', () => {
  const views = Object.entries(components).flatMap(([path, source]) =>
    [...templateOf(source).matchAll(/<RecordView.*?<\/RecordView>/gs)].map(([view]) => ({ path, view })),
  )
  expect(views.filter(({ view }) => !view.includes('#skeleton')).map(({ path }) => path)).toEqual([])
})

// Those who hear the app jump to it: it holds whatever page is in front.
test('the app has one main part', () => {
  expect(Object.keys(components).filter((path) => templateOf(components[path] ?? '').includes('<main'))).toEqual([
    './platform/pages/PageHost.vue',
  ])
})

// What nobody imports does nothing, without a word in the built app.
test('directives of our own are there', () => {
  const missing = Object.entries(components).filter(
    ([, source]) => templateOf(source).includes('v-hold-taps') && !/import .*\bvHoldTaps\b/.test(source),
  )
  expect(missing.map(([path]) => path)).toEqual([])
})
