import { openPages, parseTarget, type Moves, type OpenWith, type Page } from '@/platform/pages'
import type { PageTarget } from '@/routes'

/** Whether the user came from that page, with at least these values. `depth`: so many pages ago. */
export function liesBeneath(target: string, query: object = {}, depth = 1): boolean {
  const below = parseTarget(openPages().at(-1 - depth)?.fullPath ?? '')
  return `/${below.path}` === target && Object.entries(query).every(([name, value]) => String(below.query[name]) === String(value))
}

/** Back to the page from which the user came, or that page in place of this one: never twice over itself. False when they had left already. */
export async function returnTo<T extends PageTarget>(page: Moves, target: T, query: OpenWith<T>[0] & object): Promise<boolean> {
  return Boolean(await (liesBeneath(target, query) ? page.back() : page.replace(target, ...([query] as never))))
}

/** Back to the page that waits for an address. Its query tells it too: after a new start of the app it hears nothing from here. */
export async function backWithAddress(page: Page<unknown, { updateAddress: number }>, addressId: number, depth = 1): Promise<void> {
  page.opener.emit('updateAddress', addressId)
  const below = await page.back(depth)
  below?.keep({ addressId })
}
