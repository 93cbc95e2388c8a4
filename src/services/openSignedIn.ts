import { usePage, type Moves, type OpenArguments } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import { isSignedIn } from '@/utils/account'

/** Opens the page, or the sign-in page when nobody is signed in. */
export function openSignedIn<T extends PageTarget>(page: Moves, target: T, ...query: OpenArguments<T>) {
  return isSignedIn() ? page.open(target, ...query) : page.open('/pages/login/index')
}

/**
 * For pages that need an account. Replaces the page by the sign-in page when nobody is signed in, also when the user returns from
 * another page after signing out there.
 */
export function requireSignIn() {
  const { onShow, replace } = usePage()
  onShow(() => void (isSignedIn() || replace('/pages/login/index')))
}
