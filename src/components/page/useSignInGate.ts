import { usePage } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'

/** For a tab that needs an account. `show` runs whenever somebody who has one sees it. */
export function useSignInGate(show: () => void) {
  const page = usePage()
  /** Whoever comes back from there without signing in would be sent there again, for ever. */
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
