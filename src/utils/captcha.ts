import { appMoves, topPage } from '@/platform/pages'

const page = '/pages/captcha/index'

/**
 * Opens the captcha that lifts a rate limit of the backend: the limit on SMS codes when a phone number is given, else the general one.
 * Does nothing while the captcha is already on top.
 */
export function openCaptcha(phone?: string): void {
  const isOpen = phone === undefined ? topPage()?.fullPath === page : topPage()?.route === page.slice(1)
  if (!isOpen) void appMoves.open(page, phone === undefined ? {} : { isLogin: 'true', phone })
}
