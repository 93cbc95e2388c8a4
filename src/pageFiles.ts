import type { Component } from 'vue'
import type { PagePath } from './routes'

// In a file of its own: the list of all pages' files is as large as a page, and the home page doesn't need it.
const files = import.meta.glob<{ default: Component }>(['./pages/**/index.vue', './pagesA/**/index.vue', '!./pages/appHome/index.vue'])

export async function loadPage(path: PagePath): Promise<Component> {
  const load = files[`./${path.replace(/\/index$/, '')}/index.vue`]
  if (!load) throw new Error(`${path} has no component`)
  return (await load()).default
}
