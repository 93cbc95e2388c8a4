import { openPages, parseTarget, type Moves, type OpenWith } from '@/platform/pages'
import type { PageTarget } from '@/routes'

/** Whether the user came from that page, with at least these values. `depth`: so many pages ago. */
export function liesBeneath(target: string, query: object = {}, depth = 1): boolean {
  const below = parseTarget(openPages().at(-1 - depth)?.fullPath ?? '')
  return `/${below.path}` === target && Object.entries(query).every(([name, value]) => String(below.query[name]) === String(value))
}

/** Back to the page from which the user came, or that page in place of this one: never twice over itself. */
export async function returnTo<T extends PageTarget>(page: Moves, target: T, query: OpenWith<T>[0] & object): Promise<void> {
  if (liesBeneath(target, query)) await page.back()
  else await page.replace(target, ...([query] as never))
}
