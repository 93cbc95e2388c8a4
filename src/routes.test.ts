/*
 * Compares the folders that contain an `index.vue` with the paths in `routes`, after removing
 * `/index` from both.
 */
import { expect, test } from 'vitest'
import { routes } from './routes'

test('every route has a page, and every page a route', () => {
  const folders = Object.keys(import.meta.glob(['./pages/**/index.vue', './pagesA/**/index.vue'])).map((file) =>
    file.slice(2, -'/index.vue'.length),
  )
  expect(folders.sort()).toEqual(
    Object.keys(routes)
      .map((path) => path.replace(/\/index$/, ''))
      .sort(),
  )
})
