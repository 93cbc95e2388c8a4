import type { Moves, OpenWith } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import { isSignedIn } from '@/utils/account'

/** Whoever is signed out comes to the sign-in page instead. */
export function openSignedIn<T extends PageTarget>(page: Moves, target: T, ...query: OpenWith<T>) {
  return isSignedIn() ? page.open(target, ...query) : page.open('/pages/login/index')
}
