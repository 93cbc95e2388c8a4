import { openPages, parseTarget, type Moves, type OpenArguments, type Page } from '@/platform/pages'
import type { PageTarget } from '@/routes'

/** True when `target` is the page below, with at least these query values. `depth`: how many pages below. */
export function isPageBelow(target: string, query: object = {}, depth = 1): boolean {
  const below = parseTarget(openPages().at(-1 - depth)?.fullPath ?? '')
  return `/${below.path}` === target && Object.entries(query).every(([name, value]) => String(below.query[name]) === String(value))
}

/**
 * Goes back if `target` is the page below, else replaces the present page by it. So the page is never open twice. Returns false
 * when the user has already left.
 */
export async function returnTo<T extends PageTarget>(page: Moves, target: T, query: OpenArguments<T>[0] & object): Promise<boolean> {
  return Boolean(await (isPageBelow(target, query) ? page.back() : page.replace(target, ...([query] as never))))
}

/**
 * Returns the chosen address to the page that asked for it. Also written into that page's query, because after a restart it
 * receives no events.
 */
export async function backWithAddress(page: Page<unknown, { updateAddress: number }>, addressId: number, depth = 1): Promise<void> {
  page.opener.emit('updateAddress', addressId)
  const below = await page.back(depth)
  below?.keep({ addressId })
}
