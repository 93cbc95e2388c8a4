import { open } from '@/platform/pages'
import { isSignedIn } from '@/utils/account'

/** Whoever is signed out comes to the sign-in page instead. */
export const openSignedIn: typeof open = (...target) => (isSignedIn() ? open(...target) : open('/pages/login/index'))
