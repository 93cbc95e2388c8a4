import { followAddress } from './address'
import { setPageLoader, type PageLoader } from './load'
import { topOpened } from './stack'

/** Resolves when the first page is rendered or has failed. */
export function startPages(load: PageLoader): Promise<void> {
  setPageLoader(load)
  followAddress()
  return topOpened()
}
