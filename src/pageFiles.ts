import type { Component } from 'vue'
import type { PagePath } from './routes'

// The names of all pages' files weigh as much as a page: the home page does without them.
const files = import.meta.glob<{ default: Component }>(['./pages/**/index.vue', './pagesA/**/index.vue', '!./pages/appHome/index.vue'])

/** Nothing for a page that is not built. */
export const loadPage = async (path: PagePath) => (await files[`./${path.replace(/\/index$/, '')}/index.vue`]?.())?.default
