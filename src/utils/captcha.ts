import { appMoves, topPage } from '@/platform/pages'

const page = '/pages/captcha/index'

/**
 * The captcha that lifts a limit of the backend: the general one, or with a phone number that on its SMS codes.
 * Does nothing while it is on top already.
 */
export function openCaptcha(phone?: string): void {
  const isOpen = phone === undefined ? topPage()?.fullPath === page : topPage()?.route === page.slice(1)
  if (!isOpen) void appMoves.open(page, phone === undefined ? {} : { isLogin: 'true', phone })
}
