import { usePage } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'

/** Guards a tab that needs an account. Runs `show` whenever a signed-in user sees the tab, and opens the sign-in page for others. */
export function useSignInGate(show: () => void) {
  const page = usePage()
  /** Prevents a loop: a user who returns without signing in goes to the home page instead. */
  let wasSentToSignIn = false
  page.onShow(() => {
    if (isSignedIn()) {
      wasSentToSignIn = false
      return show()
    }
    wasSentToSignIn = !wasSentToSignIn
    void (wasSentToSignIn ? page.open('/pages/login/index') : page.switchTab('/pages/appHome/index'))
  })
}
