import type { Component } from 'vue'
import type { PagePath } from './routes'

// The names of all pages' files weigh as much as a page: the home page does without them.
const files = import.meta.glob<{ default: Component }>(['./pages/**/index.vue', './pagesA/**/index.vue', '!./pages/appHome/index.vue'])

export async function loadPage(path: PagePath): Promise<Component> {
  const load = files[`./${path.replace(/\/index$/, '')}/index.vue`]
  if (!load) throw new Error(`${path} has no component`)
  return (await load()).default
}
