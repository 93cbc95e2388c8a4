import type { PagePath } from '@/routes'
import { followAddress } from './address'
import { loadPagesBy, type PageLoader } from './load'
import { entryPath, readLink, topOpened } from './stack'

/** Which page comes first. Its code is on its way while the app still prepares itself. */
export function fetchFirstPage(load: PageLoader): PagePath {
  const path = readLink(location.hash.replace(/^#/, ''))?.path ?? entryPath
  void load(path)?.catch(() => undefined)
  return path
}

/** Resolves when the first page stands. */
export function startPages(load: PageLoader): Promise<void> {
  loadPagesBy(load)
  followAddress()
  return topOpened()
}
