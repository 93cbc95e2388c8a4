import { openPages, parseTarget, type Moves, type OpenArguments, type Page } from '@/platform/pages'
import type { PageTarget } from '@/routes'

/** True when `target` is the page below, with at least these query values. `depth`: how many pages below. */
export function isPageBelow(target: string, query: object = {}, depth = 1): boolean {
  const below = parseTarget(openPages().at(-1 - depth)?.fullPath ?? '')
  return `/${below.path}` === target && Object.entries(query).every(([name, value]) => String(below.query[name]) === String(value))
}

/**
 * Goes back if `target` is the page below, else replaces the current page by `target`, so that no page is open twice. Returns false
 * when the user has already left the current page.
 */
export async function returnTo<T extends PageTarget>(page: Moves, target: T, query: OpenArguments<T>[0] & object): Promise<boolean> {
  return Boolean(await (isPageBelow(target, query) ? page.back() : page.replace(target, ...([query] as never))))
}

/**
 * Goes back and passes the chosen shipping address to the page that asked for it: as an event, and in that page's query, which
 * survives a restart.
 */
export async function backWithAddress(page: Page<unknown, { updateAddress: number }>, addressId: number, depth = 1): Promise<void> {
  page.opener.emit('updateAddress', addressId)
  const below = await page.back(depth)
  below?.keep({ addressId })
}
