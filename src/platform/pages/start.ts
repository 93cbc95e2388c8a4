import type { Component } from 'vue'
import { routes, type PagePath } from '@/routes'
import { followAddress } from './address'
import { configurePages, topOpened } from './stack'

const entryPath: PagePath = 'pages/appHome/index'

/** `load` brings a page's component, or nothing for a page that is not built. Resolves when the first page stands. */
export function startPages(load: (path: PagePath) => Promise<Component> | undefined): Promise<void> {
  configurePages({ routes, entryPath, load })
  followAddress(entryPath)
  return topOpened()
}
