import { hideLoading, showLoading } from './dialogs'
import { keepLeftPages, saveAddress } from './pages/address'
import { readWebAddress } from './webAddress'

/**
 * Opens a web page that refuses to run in a frame, such as a bank's checkout, in the app's own window. "Back" and
 * `public/static/pay-result.html` lead back to the app, which then restarts and restores its pages. Resolves with
 * false for any address but http and https.
 */
export async function openInPlace(address: string): Promise<boolean> {
  const url = readWebAddress(address)
  if (!url) return false
  showLoading('加载中...', { mask: true })
  await saveAddress()
  keepLeftPages()
  location.assign(url)
  // Some phones open the page beside the app, or it never loads: then the app continues.
  await new Promise((resolve) => {
    addEventListener('pagehide', resolve, { once: true })
    document.addEventListener('visibilitychange', resolve, { once: true })
    setTimeout(resolve, 10_000)
  })
  hideLoading()
  return true
}
