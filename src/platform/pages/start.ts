import { followAddress } from './address'
import { loadPagesBy, topOpened, type PageLoader } from './stack'

/** Resolves when the first page stands. */
export function startPages(load: PageLoader): Promise<void> {
  loadPagesBy(load)
  followAddress()
  return topOpened()
}
