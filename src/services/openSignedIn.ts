import { usePage, type Moves, type OpenWith } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import { isSignedIn } from '@/utils/account'

/** Whoever is signed out comes to the sign-in page instead. */
export function openSignedIn<T extends PageTarget>(page: Moves, target: T, ...query: OpenWith<T>) {
  return isSignedIn() ? page.open(target, ...query) : page.open('/pages/login/index')
}

/** For a page that is about the user's own: without an account the sign-in page takes its place, also after a sign-out on a page above. */
export function requireSignIn() {
  const { onShow, replace } = usePage()
  onShow(() => void (isSignedIn() || replace('/pages/login/index')))
}
